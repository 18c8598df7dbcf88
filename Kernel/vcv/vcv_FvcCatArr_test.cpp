#include "vcv_FvcCatArr.h"

#include "vcv_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using vcv_FvcCatArrTest = Library<exb_initLib>;

TEST_F( vcv_FvcCatArrTest, JoinsFeatureVectors )
{
    vcv_FvcCatArr creator;
    ets_FloatVec vec = arrOf<ets_FloatVec>( { 9 } );
    EXPECT_EQ( creator.process( eim_ByteImage(), egp_SpatialGraph(), vec ), 0 );
    EXPECT_EQ( vec.size(), 0 );

    const std::string two = "vcv_FvcCatArr 1.00 arr = ebs_ObjectArr size = 2 exb_Vector value = 3 ";
    creator.fromString( ( two + "exb_Vector value = 4 vec map = ets_Normalizer 1.00" ).c_str() );
    EXPECT_EQ( creator.process( eim_ByteImage(), egp_SpatialGraph(), vec ), 3.5f );
    ASSERT_EQ( vec.size(), 2 );
    EXPECT_FLOAT_EQ( vec[0], 0.6f );
    EXPECT_FLOAT_EQ( vec[1], 0.8f );
    EXPECT_THAT( raised( [&] { creator.fromString( ( two + "exb_Half" ).c_str() ); } ),
                 HasSubstr( "checkConsistency() const:\ninvalid fvc object 'exb_Half' in arrE[ 1 ]\n" ) );
    EXPECT_THAT( raised( [&] { creator.fromString( ( two + "exb_Vector value = 4 vec map = exb_Half" ).c_str() ); } ),
                 HasSubstr( "invalid vecMapE 'exb_Half'" ) );
}
