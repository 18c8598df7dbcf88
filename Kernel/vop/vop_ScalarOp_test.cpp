#include "vop_ScalarOp.h"

#include "ebs_testing.h"
#include "vop_lib.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;
using vop_ScalarOpTest = Library<vop_initLib>;

TEST_F( vop_ScalarOpTest, MapsScores )
{
    const struct
    {
        const char* text;
        std::vector<std::pair<float, float>> values;
    } rows[] = { { "vop_LogitSclOp 1.00", { { 0, 0.5f }, { 100, 1 }, { -100, 0 } } },
                 { "vop_LogitSclOp 1.00 min out = 1 max out = 3", { { 0, 2 }, { 1, 2.462117f } } },
                 { "vop_LinInterpSclOp 1.00 { 0 --> 10 1 --> 20 }",
                   { { -5, 10 }, { 0, 10 }, { 0.25f, 12.5f }, { 1, 20 }, { 7, 20 } } },
                 { "vop_LinInterpSclOp 1.00 { 1 --> 0 1 --> 5 2 --> 9 }", { { 1, 5 }, { 1.5f, 7 }, { 0, 0 } } },
                 { "vop_LinInterpSclOp 1.00 { }", { { 3, 0 } } } };
    for( const auto& row : rows )
    {
        const ebs_ObjectRef ref = objectOf( row.text );
        for( const auto& [value, result] : row.values )
            EXPECT_NEAR( ref.object<ets_ScalarOperator>().map( value ), result, 1e-6 ) << row.text << " " << value;
    }
    EXPECT_THAT( raised( [] { vop_LinInterpSclOp().fromString( "vop_LinInterpSclOp 1.00 { 2 --> 0 1 --> 1 }" ); } ),
                 HasSubstr( "keys must be sorted in ascending manner" ) );
}

TEST_F( vop_ScalarOpTest, Decides )
{
    const struct
    {
        const char *text, *answers; // to -0.5, 0, 0.6, 1 and NaN
    } rows[] = { { "vop_RangeFlagOp 1.00 inside 0 - 1", "01100" },
                 { "vop_RangeFlagOp 1.00 outside 0 - 1", "10011" },
                 { "vop_ThrFlagOp 1.00 { thr = 0.6 }", "00010" },
                 { "vop_ThrFlagOp 1.00 below 0.6", "11101" } };
    for( const auto& row : rows )
    {
        const ebs_ObjectRef ref = objectOf( row.text );
        std::string answers;
        for( const float value : { -0.5f, 0.0f, 0.6f, 1.0f, NAN } )
            answers += ref.object<ets_FlagOperator>().map( value ) ? '1' : '0';
        EXPECT_EQ( answers, row.answers ) << row.text;
    }
}

TEST_F( vop_ScalarOpTest, WeighsVectors )
{
    vop_SclMapSclOpChnSclMap map;
    map.fromString(
        "vop_SclMapSclOpChnSclMap 1.00 { scl map = vop_LinSclMap 1.00 { vec = ets_FloatVec size = 2 ( 1, 2 ) "
        "offs = -3 } scl op = vop_LogitSclOp 1.00 }" );
    ets_FloatVec vec;
    vec.size( 2 );
    vec[0] = vec[1] = 1;
    EXPECT_EQ( map.map( vec ), 0.5f );
    vec.size( 1 );
    EXPECT_THAT( raised( [&] { map.map( vec ); } ),
                 HasSubstr( "input vector size (1) deviates from expected size (2)" ) );
}
