/*
 * Checks the departures of phases on an image whose waves are known, on a drawn face and its
 * mirror image, and at the limits of the settings. The first test has values that can be worked
 * out by hand. The second needs none, as mirrored nodes on a mirrored face must give the vector of
 * the plain face. The last one covers settings that give empty or zero vectors and those that are
 * refused.
 */
#include "vfr_faceTesting.h"

using namespace ebs_testing;
using namespace vfr_testing;
using testing::HasSubstr;

namespace
{

class vfr_GradPhaseFeatureVectorCreatorTest : public Library<vfr_initLib>
{
protected:
    // The mirror bit is 4.
    static std::string creator( const egp_SpatialGraph& refGraphA, const std::string& waveletsA, float radiusA,
                                const std::string& displacementsA )
    {
        // displacementsA holds the number and also the triangles field that must follow it in the
        // text.
        return "vfr_GradPhaseFeatureVectorCreator 1.02 gabor param = egc_GaborParam 1.00 " + waveletsA +
               " sigma = 4 precision = 2 ref graph = " + written( refGraphA ) +
               " filter bit = -1 mirror bit = 4 eye distance = 20 work width = 96 background suppression = false hist "
               "equalization = false radius = " +
               std::to_string( radiusA ) + " displacements = " + displacementsA + " vector map = NULL";
    }
    egp_SpatialGraph face = faceAt( 48, 48, 20 );
};

} // namespace

// Upright waves of 0.9 radians a pixel, seen by wavelets of 1 and 0.9: over 3 pixels the first ones depart by 0.3.
TEST_F( vfr_GradPhaseFeatureVectorCreatorTest, TellsHowPhasesDepartFromPlainWaves )
{
    const eim_ByteImage image =
        eim_testing::picture( 96, 96, []( int32 xA, int32 ) { return 128 + 100 * std::cos( xA * 0.9 ); } );
    // Node 1 is mirrored, yet the same values are expected of it: its circle starts on the left,
    // where the departure is 0.3, and the sign change for direction 0 makes this -0.3.
    face.node( 1 ).groupBits.flag( 4, true );
    const std::string wavelets = "levels = 2 directions = 1 maximum = 1 factor = 0.9";
    // In wavelengths, so the first level, with 6.28 pixels a wave, gets a circle of 3 pixels. The
    // second gets 3.33 pixels, but its wavelets match the image and depart by 0.
    const float radius = float( 3 / ( 2 * M_PI ) );
    // To the right, down, to the left and up: from the landmark, and from the point before.
    const Values alone = { -0.3f, 0, 0.3f, 0, 0, 0, 0, 0 };
    // Values alternate between the two kinds. From the top to the right point is 3 pixels
    // rightwards and gives -0.3; from there down is 3 pixels leftwards and gives 0.3.
    const Values triangles = { -0.3f, -0.3f, 0, 0.3f, 0.3f, 0.3f, 0, -0.3f, 0, 0, 0, 0, 0, 0, 0, 0 };
    for( const Values& node : { alone, triangles } )
    {
        Values expected;
        for( int32 i = 0; i < 3; ++i )
            expected.insert( expected.end(), node.begin(), node.end() );
        const std::string displacements = node == alone ? "4 triangles = false" : "4 triangles = true";
        EXPECT_THAT( features( creator( face, wavelets, radius, displacements ), image, face ),
                     testing::Pointwise( testing::FloatNear( 0.05f ), expected ) );
    }
}

TEST_F( vfr_GradPhaseFeatureVectorCreatorTest, MirroredNodesAreThoseOfAMirroredFace )
{
    const std::string wavelets = "levels = 2 directions = 8 maximum = 1.5 factor = 0.7";
    const Values expected = features( creator( face, wavelets, 0.6f, "3 triangles = true" ), drawnFace(), face );
    egp_SpatialGraph mirrored = mirroredFace( face );
    for( int32 i = 0; i < 3; ++i )
        mirrored.node( i ).groupBits.flag( 4, true );
    // 3 nodes, 16 wavelets and 3 points, each compared with the landmark and with its neighbour,
    // make 288.
    EXPECT_EQ( expected.size(), 3 * 16 * 3 * 2 );
    EXPECT_THAT( features( creator( mirrored, wavelets, 0.6f, "3 triangles = true" ), drawnFace( true ), mirrored ),
                 testing::Pointwise( testing::FloatNear( 0.02f ), expected ) );
}

TEST_F( vfr_GradPhaseFeatureVectorCreatorTest, KnowsItsLimits )
{
    const std::string wavelets = "levels = 2 directions = 2 maximum = 1 factor = 0.9";
    EXPECT_EQ( features( creator( face, wavelets, 1, "0 triangles = true" ), drawnFace(), face ), Values() );
    // With radius 0 the points all fall on the landmark, so each departure is 0: 3 nodes, 4
    // wavelets, 2 points and 2 comparisons make 48.
    EXPECT_EQ( features( creator( face, wavelets, 0, "2 triangles = true" ), drawnFace(), face ), Values( 48 ) );
    // Reading alone must refuse this; no face is processed.
    EXPECT_THAT( raised( [&] { objectOf( creator( face, wavelets, 1, "5000000 triangles = true" ) ); } ),
                 HasSubstr( "the number of displacements" ) );
    // 160000 wavelets at a work width of 96 ask for about 1.5 billion bytes in the second
    // allowance, although the number of displacements is fine.
    const std::string many = "levels = 20000 directions = 8 maximum = 1 factor = 0.9";
    EXPECT_THAT( raised( [&] { objectOf( creator( face, many, 1, "2 triangles = true" ) ); } ), HasSubstr( "memory" ) );
    const std::string listed = withListedWavelets( creator( face, wavelets, 1, "2 triangles = true" ) );
    EXPECT_THAT( raised( [&] { features( listed, drawnFace(), face ); } ),
                 HasSubstr( "gabor parameters must be specified in compact form (levels, directions, ...)" ) );
}
