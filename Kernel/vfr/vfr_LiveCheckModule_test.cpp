#include "ebs_ObjectList.h"
#include "vfr_converterTesting.h"

using namespace ebs_testing;
using namespace vfr_testing;
using testing::HasSubstr;

namespace
{

class vfr_LiveCheckModuleTest : public Converters
{
protected:
    std::string module( const std::string& analyzerA, int32 bufSizeA ) const
    {
        return "vfr_LiveCheckModule epi_Module version = 2.01 module id = 0 process approved only = true 1.01 ref "
               "graph = " +
               written( face ) +
               " scale factor = 1 work width = 96 hist equalization = false gabor param = " + wavelets +
               " analyzer ref = " + analyzerA + " buf size = " + std::to_string( bufSizeA ) + " fermi factor = 10";
    }
    float score( epi_Module& moduleA, bool isMirroredA )
    {
        show( drawnFace( isMirroredA ), face );
        epi_CommonDCR result;
        carrier >> moduleA >> result;
        return result.confidence();
    }
    // The magnitudes that the module looks at.
    Values magnitudes( bool isMirroredA ) const
    {
        return features( "vfr_GaborFeatureVectorCreator 1.00 gabor param = " + wavelets +
                             " ref graph = " + written( face ) +
                             " eye distance = 20 work width = 96 hist equalization = false normalize vector = true "
                             "vector map = NULL",
                         drawnFace( isMirroredA ), face );
    }

    const egp_SpatialGraph face = faceAt( 48, 48, 20 );
    const std::string wavelets = "egc_GaborParam 1.00 levels = 2 directions = 4 maximum = 1.5 factor = 0.7 sigma = 4 "
                                 "precision = 2";
    // One map sees everything, the other one nothing.
    const std::string analyzer =
        "ebs_ObjectSet id = 0 vfs_IdentityMap 1.00 id = 1 vfs_SubVecMap 1.00 offset = 0 size = 0 "
        "end_of_list";
};

} // namespace

TEST_F( vfr_LiveCheckModuleTest, ScoresHowMuchAFaceChanges )
{
    ebs_ObjectRef ref = objectOf( module( analyzer, 3 ) );
    auto& check = ref.object<epi_Module>();
    const Values first = magnitudes( false ), second = magnitudes( true );
    double squares = 0; // the distance of the two pictures
    for( size_t i = 0; i < first.size(); ++i )
        squares += std::pow( first[i] - second[i], 2 );
    // Where one of three pictures differs, it is 2/3 away from the mean, and the others 1/3.
    const double variation = ( 4.0 / 9 + 1.0 / 9 + 1.0 / 9 ) * squares / 2;
    const auto live = float( 1 / ( std::exp( -variation * 10 ) + 1 ) );
    ASSERT_GT( live, 0.6f );
    ASSERT_LT( live, 0.99f );

    const std::pair<bool, float> pictures[] = { { true, 0 },     { false, 0 },    { false, live }, { true, live },
                                                { false, live }, { false, live }, { false, 0.5f } };
    for( const auto& [isMirrored, expected] : pictures )
        EXPECT_NEAR( score( check, isMirrored ), expected, 1e-3f );

    EXPECT_TRUE( check.isCommand( "reset" ) );
    EXPECT_EQ( check.execute( "reset", nullptr ), nullptr );
    EXPECT_EQ( score( check, false ), 0 );
    EXPECT_EQ( score( check, false ), 0 );
    EXPECT_FALSE( check.execute( "reset", ebs_ObjectList() ) );
    EXPECT_EQ( score( check, false ), 0 );
    EXPECT_EQ( score( check, false ), 0 );
    EXPECT_NEAR( score( check, false ), 0.5f, 1e-3f );
    read( check, written( check ) );
    EXPECT_EQ( score( check, false ), 0 );
    EXPECT_THAT( raised( [&] { check.execute( "set", nullptr ); } ), HasSubstr( "no function matches" ) );
}

TEST_F( vfr_LiveCheckModuleTest, NeedsItsMapsAndSomePictures )
{
    ebs_ObjectRef blind = objectOf( module( "NULL", 2 ) );
    for( int32 i = 0; i < 3; ++i )
        EXPECT_EQ( score( blind.object<epi_Module>(), i % 2 ), 0 );
    ebs_ObjectRef halfBlind = objectOf( module( "ebs_ObjectSet id = 0 vfs_IdentityMap 1.00 end_of_list", 2 ) );
    EXPECT_THAT( raised( [&] { score( halfBlind.object<epi_Module>(), false ); } ),
                 HasSubstr( "id '1' is not contained" ) );
    EXPECT_THAT( raised( [&] { objectOf( module( analyzer, 1 ) ); } ), HasSubstr( "two pictures" ) );
    for( const int32 bufSize : { 2000000, 2000000000 } )
        EXPECT_THAT( raised( [&] { objectOf( module( analyzer, bufSize ) ); } ), HasSubstr( "memory" ) ) << bufSize;
}
