/*
 * Draws a film of a patterned face whose place is known for each frame, and checks that the flow's
 * landmarks keep to it. The pattern is computed in face coordinates, so picture() and landmarks()
 * agree through place(). The flows are read from text in both versions of the format, and
 * unsuitable images and reference distances must raise errors.
 */
#include "vtr_GaborFlow.h"

#include "ebs_testing.h"
#include "eim_SegmLCByteImage.h"
#include "vde_landmarkTesting.h"
#include "vtr_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;
using vde_testing::error;
using vtr = Library<vtr_initLib>;

namespace
{

const egp_SpatialGraph& face()
{
    // The centroid is the origin, so the vector of place() is where the centre of the face lies.
    static const egp_SpatialGraph graph =
        egp_testing::graphAt( { { -20, -15, 0 }, { 20, -15, 0 }, { 0, 5, 0 }, { 0, 25, 0 } } );
    return graph;
}

// Where the face is in a picture of the film: it moves, grows and turns.
ets_Float2DAlt place( int32 frameA )
{
    ets_Float2DAlt alt;
    // By frame 19 the face has turned by 0.38 radians and grown by 19 percent.
    alt.mat.setRotation( 0.02 * frameA ) *= 1 + 0.01f * float( frameA );
    alt.vec = { 80 + 2 * float( frameA ), 70 - 1.5f * float( frameA ) };
    return alt;
}

eim_ByteImage picture( int32 frameA )
{
    // Going from each pixel back to the face leaves no gaps when the face grows.
    const ets_Float2DAlt toFace = place( frameA ).invert();
    eim_ByteImage image( 200, 160 );
    for( int32 y = 0; y < image.height(); ++y )
        for( int32 x = 0; x < image.width(); ++x )
        {
            const ets_Float2DVec at = toFace.apply( { float( x ), float( y ) } );
            // The amplitudes 40, 30, 25 and 25 add up to 120, so the values stay between 8 and
            // 248.
            image.row( y )[x] =
                uint8( 128 + 40 * std::sin( 0.21 * at.x + 0.08 * at.y ) + 30 * std::cos( 0.11 * at.x - 0.26 * at.y ) +
                       25 * std::sin( 0.4 * at.y ) + 25 * std::cos( 0.05 * at.x * at.y / 10 + 0.3 * at.x ) );
        }
    return image;
}

egp_SpatialGraph landmarks( int32 frameA )
{
    egp_SpatialGraph graph = face();
    graph.transform( ets_Float3DAlt( place( frameA ) ) );
    return graph;
}

vtr_GaborFlow flowOf( const std::string& refDistanceA, const std::string& pointsA, const std::string& endA )
{
    vtr_GaborFlow flow;
    // An empty endA selects version 1.00, which has no track type and takes the reference distance
    // as a bare number.
    read( flow, "vtr_GaborFlow 1.0" + std::string( endA.empty() ? "0" : "1" ) +
                    " gabor param = egc_GaborParam 1.00 levels = 4 directions = 8 maximum = 1.5708 factor = 0.70711 "
                    "sigma = 6.2832 precision = 2 ref graph = " +
                    written( face() ) + " ref distance = " + refDistanceA +
                    " work width = 64 y offs = 0 init cluster = ege_Cluster2D 1.00 " + pointsA +
                    " disp iterations = 5 sim thr = 0.7 conf offset = -0.5 " + endA );
    return flow;
}

// Nodes 0 and 1 are 40 apart and are shown at 24, a scale of 0.6. The points lie around ( 32, 32
// ), the middle of the work image.
const std::string distance = "vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 24",
                  points = "size = 9 ( 18, 18 ) ( 32, 18 ) ( 46, 18 ) ( 18, 32 ) ( 32, 32 ) ( 46, 32 ) ( 18, 46 ) "
                           "( 32, 46 ) ( 46, 46 )";

} // namespace

TEST_F( vtr, FlowFollowsAFace )
{
    for( const vtr_GaborFlow& flow :
         { flowOf( distance, points, "track type = ets_RIGID" ), flowOf( "24", points, "" ) } )
    {
        egp_SpatialGraph graph;
        EXPECT_EQ( flow.process( picture( 0 ), graph ), 0 ) << "there is no face yet";
        flow.init( picture( 0 ), landmarks( 0 ) );
        // The same picture again gives similarity 1, less the offset of 0.5.
        EXPECT_NEAR( flow.process( picture( 0 ), graph ), 0.5, 0.001 );
        EXPECT_LT( error( graph, landmarks( 0 ) ), 0.01 );
        for( int32 frame = 1; frame < 20; ++frame )
        {
            const eim_ByteImage grey = picture( frame );
            const eim_SegmLCByteImage planes( grey );
            // Odd frames come as a grey image, even ones as planes. The cast gives both branches a
            // common type. Above 0.4 means a mean similarity above 0.9.
            EXPECT_GT( flow.process( frame % 2 ? static_cast<const eim_Image&>( grey ) : planes, graph ), 0.4 );
            EXPECT_LT( error( graph, landmarks( frame ) ), 1.5 ) << frame;
        }
        eim_ByteImage black( 200, 160 );
        std::fill( black.begin(), black.end(), uint8( 0 ) );
        // Black has nothing similar to the jets, so only the offset is left.
        EXPECT_EQ( flow.process( black, graph ), -0.5 );
    }
}

TEST_F( vtr, FlowRefusesWhatItCannotFollow )
{
    const auto refusal = []( const vtr_GaborFlow& flowA, const eim_Image& imageA )
    { return raised( [&] { flowA.init( imageA, face() ); } ); };
    // The reference distance is valid here, so init() gets as far as the image, whose type it
    // refuses.
    EXPECT_THAT( refusal( flowOf( distance, points, "track type = ets_RIGID" ), eim_FloatImage() ),
                 HasSubstr( "eim_ByteImage or eim_SegmLCByteImage required" ) );
    // These fail earlier, when the work graph is built, though the picture is fine.
    for( const char* const text : { "0", "-1" } )
        EXPECT_THAT( refusal( flowOf( text, points, "" ), picture( 0 ) ), HasSubstr( "invalid reference graph" ) );
}
