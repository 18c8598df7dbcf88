/*
 * Runs the creator on drawn faces and checks the layout of magnitudes and phases, the choice of
 * landmarks by a bit, and the mirroring of jets. The creators are read from text, into which the
 * reference graph is written with the bits it has at that moment. No stored numbers are needed:
 * layouts are compared with one another, and mirrored jets with those of the other face.
 */
#include "vfr_faceTesting.h"

using namespace ebs_testing;
using namespace vfr_testing;
using testing::HasSubstr;

namespace
{

constexpr int32 levels = 2, directions = 8, wavelets = levels * directions;

class vfr_GaborFeatureVectorCreatorTest : public Library<vfr_initLib>
{
protected:
    static std::string creator( const egp_SpatialGraph& refGraphA, int32 filterBitA, int32 mirrorBitA,
                                const std::string& typeA )
    {
        // Normalizing is off and there is no vector map, so the values of different layouts can be
        // compared one by one.
        return "vfr_GaborFeatureVectorCreator 1.04 gabor param = egc_GaborParam 1.00 levels = 2 directions = 8 maximum "
               "= 1.5 factor = 0.7 sigma = 4 precision = 2 ref graph = " +
               written( refGraphA ) + " filter bit = " + std::to_string( filterBitA ) +
               " mirror bit = " + std::to_string( mirrorBitA ) +
               " eye distance = 20 work width = 96 background suppression = false hist equalization = false cmpl vec "
               "data type = " +
               typeA + " normalize vector = false vector map = NULL";
    }
    egp_SpatialGraph face = faceAt( 48, 48, 20 );
};

} // namespace

TEST_F( vfr_GaborFeatureVectorCreatorTest, LaysOutMagnitudesAndPhases )
{
    const eim_ByteImage image = drawnFace();
    const Values magnitudes = features( creator( face, -1, -1, "vfr_ABS_ONLY" ), image, face );
    const Values phases = features( creator( face, -1, -1, "vfr_PHS_ONLY" ), image, face );
    // Three landmarks with 16 wavelets each give 48 values.
    ASSERT_EQ( magnitudes.size(), 3 * wavelets );
    ASSERT_EQ( phases.size(), 3 * wavelets );
    for( const float phase : phases )
        EXPECT_LE( std::abs( phase ), 3.1416f );
    // The mixed layouts are put together from the two plain ones and must match exactly, each with
    // 96 values.
    Values concatenated = magnitudes, interlaced;
    concatenated.insert( concatenated.end(), phases.begin(), phases.end() );
    for( size_t i = 0; i < phases.size(); ++i )
        interlaced.insert( interlaced.end(), { magnitudes[i], phases[i] } );
    EXPECT_EQ( features( creator( face, -1, -1, "vfr_ABS_PHS_CONCAT" ), image, face ), concatenated );
    EXPECT_EQ( features( creator( face, -1, -1, "vfr_ABS_PHS_INTERL" ), image, face ), interlaced );

    // Only node 1 gets the filter bit, so of the 48 magnitudes those from 16 to 31 remain.
    face.node( 1 ).groupBits.flag( 3, true );
    EXPECT_EQ( features( creator( face, 3, -1, "vfr_ABS_ONLY" ), image, face ),
               Values( magnitudes.begin() + wavelets, magnitudes.begin() + 2 * wavelets ) );
}

TEST_F( vfr_GaborFeatureVectorCreatorTest, MirroredJetsAreThoseOfAMirroredFace )
{
    // Nodes 0 and 2 are used, but only node 2 gets the mirror bit, so the first jet shows what
    // happens without mirroring.
    face.node( 0 ).groupBits.flag( 3, true );
    face.node( 2 ).groupBits.flag( 3, true );
    egp_SpatialGraph mirrored = mirroredFace( face );
    mirrored.node( 2 ).groupBits.flag( 4, true );

    const Values expected = features( creator( face, 3, -1, "vfr_ABS_PHS_INTERL" ), drawnFace(), face );
    const Values found = features( creator( mirrored, 3, 4, "vfr_ABS_PHS_INTERL" ), drawnFace( true ), mirrored );
    ASSERT_EQ( found.size(), expected.size() );
    // Interlaced, a jet takes 32 values, so the comparison starts with the jet of node 2.
    const size_t jetSize = 2 * wavelets;
    EXPECT_THAT(
        Values( found.begin() + jetSize, found.end() ),
        testing::Pointwise( testing::FloatNear( 0.02f ), Values( expected.begin() + jetSize, expected.end() ) ) );
    // Index 2 holds the magnitude of wavelet 1, which mirroring would have exchanged with that of
    // wavelet 7.
    EXPECT_GT( std::abs( found[2] - expected[2] ), 0.02f ); // the eye is not mirrored
}

TEST_F( vfr_GaborFeatureVectorCreatorTest, CountsItsWaveletsAndMirrorsOnlyGeneratedOnes )
{
    const std::string good = creator( face, -1, 4, "vfr_ABS_ONLY" );
    // Counts the wavelets of one jet, 2 levels of 8 directions, whatever the number of landmarks.
    EXPECT_EQ( objectOf( good ).object<vfr_FeatureVectorCreator>().kernelCount(), wavelets );
    EXPECT_THAT( raised( [&] { features( withListedWavelets( good ), drawnFace(), face ); } ),
                 HasSubstr( "if cue mirroring is enabled, gabor param need to be compact" ) );
}
