#include "vfr_faceTesting.h"

using namespace ebs_testing;
using namespace vfr_testing;
using testing::HasSubstr;

namespace
{

// So many waves from top to bottom of each patch.
eim_ByteImage waves( float countA )
{
    eim_ByteImage image( 128, 128 );
    for( int32 y = 0; y < 128; ++y )
        std::fill_n( image.row( y ), 128, uint8( 128 + 100 * std::sin( y * countA * 2 * M_PI / 32 ) ) );
    return image;
}

class vfr_HighResFeatureVectorCreatorTest : public Library<vfr_initLib>
{
protected:
    vfr_HighResFeatureVectorCreatorTest()
    {
        egp_SpatialNode& nose = face.addNode();
        nose.id = 3;
        nose.position = face.centroid();
        nose.groupBits.flag( 12, true );
    }
    std::string creator( int32 widthA, int32 bitA, bool warpA, const Values& profileA ) const
    {
        return "vfr_HighResFeatureVectorCreator 1.02 ref graph = " + written( face ) +
               " eye distance = 40 patch width = " + std::to_string( widthA ) +
               " patch bit = " + std::to_string( bitA ) + " warp image = " + ( warpA ? "true" : "false" ) +
               " f min = 0.5 f max = 1.5 normalize vector = true vector map = NULL frq profile vec = " +
               vfs_testing::text( profileA ) + " conf fermi factor = 2";
    }

    egp_SpatialGraph face = faceAt( 60, 60, 40 );
};

} // namespace

TEST_F( vfr_HighResFeatureVectorCreatorTest, TellsTheFrequenciesAroundLandmarks )
{
    // The ring has radii of 2.546 to 7.639 around ( 16, 16 ). Where waves lie in it, row by row:
    const auto placeOf = []( int32 wavesA )
    {
        int32 place = 0;
        for( int32 y = 0; y < 16; ++y )
            for( int32 x = 0; x < 32; ++x )
            {
                const double radius = std::hypot( 16 - x, 16 - y );
                if( y == 16 - wavesA && x == 16 )
                    return place;
                place += radius >= 2.546 && radius < 7.639;
            }
        return -1;
    };
    for( const bool isWarped : { true, false } )
        for( const int32 count : { 4, 6 } )
        {
            const Values one = features( creator( 32, 12, isWarped, {} ), waves( float( count ) ), face );
            const Values all = features( creator( 32, -1, isWarped, {} ), waves( float( count ) ), face );
            EXPECT_EQ( all.size(), 4 * one.size() );
            EXPECT_EQ( std::max_element( one.begin(), one.end() ) - one.begin(), placeOf( count ) );
        }
}

// With a profile that expects high frequencies alone, 0.88 is the most.
TEST_F( vfr_HighResFeatureVectorCreatorTest, KnowsSharpPictures )
{
    const struct
    {
        float waves;
        Values profile;
        float least, most;
    } rows[] = {
        { 10, {}, 1, 1 }, { 10, { 0, 0 }, 0.5f, 0.5f }, { 10, { 0, 3 }, 0.8f, 0.881f }, { 1, { 0, 3 }, 0.5f, 0.52f } };
    for( const auto& row : rows )
    {
        float confidence = -1;
        features( creator( 32, 12, true, row.profile ), waves( row.waves ), face, &confidence );
        EXPECT_GE( confidence, row.least ) << row.waves;
        EXPECT_LE( confidence, row.most ) << row.waves;
    }
}

TEST_F( vfr_HighResFeatureVectorCreatorTest, RefusesPatchesWithoutSpectra )
{
    EXPECT_THAT( raised( [&] { features( creator( 20, -1, true, {} ), waves( 1 ), face ); } ),
                 HasSubstr( "egc_FFT2D" ) );
    EXPECT_THAT( raised( [&] { features( creator( 1 << 30, -1, true, {} ), waves( 1 ), face ); } ),
                 HasSubstr( "> 32768" ) );
}
