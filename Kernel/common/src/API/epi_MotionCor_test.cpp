#include "epi_MotionCor.h"

#include "egp_testing.h"
#include "eim_ImageInfo.h"
#include "epi_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphAt;
using testing::HasSubstr;

namespace
{

using Positions = std::vector<ets_Float3DVec>;

class epi_MotionCorTest : public Library<exa_initLib>
{
protected:
    epi_MotionCorTest() { carrier.setApproved( true ); }

    // What the tracker of a module gets when the landmarks come in at a place, and then moves on.
    ets_Float3DVec tracked( epi_MotionCor& moduleA, const Positions& positionsA, const ets_Float3DVec& motionA,
                            double timeA = 0 )
    {
        ets_Float3DVec start;
        exa_Hook::in = [&]( epi_CommonDCR& carrierA )
        {
            auto& graph = carrierA.change<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
            start = graph.node( 0 ).position;
            for( int32 i = 0; i < graph.nodeCount(); ++i )
                graph.node( i ).position = ets_float3DVecSum( positionsA[i], motionA );
            carrierA.setApproved( true );
        };
        carrier.set( epi_MAIN_SPATIAL_GRAPH, graphAt( positionsA ) );
        carrier.acquisitionTime( timeA );
        carrier.setApproved( true );
        carrier >> moduleA >> carrier;
        exa_Hook::in = nullptr;
        return start;
    }

    static epi_MotionCor motionCor( const char* settingsA )
    {
        epi_MotionCor module;
        module.fromString(
            ebs_String( "epi_MotionCor epi_Module version = 2.01 module id = 0 process approved only = 1 "
                        "epi_MotionCor version = 2.03 in image info id = epi_MAIN_IMAGE_INFO out image "
                        "info id = epi_MAIN_IMAGE_INFO in graph id = epi_MAIN_SPATIAL_GRAPH out graph id = " ) +
            settingsA );
        return module;
    }

    epi_CommonDCR carrier;
};

} // namespace

TEST_F( epi_MotionCorTest, ExpectsLandmarksToMoveOn )
{
    const Positions face = { { 10, 10, 0 }, { 20, 10, 0 }, { 10, 30, 0 } };
    const struct
    {
        const char* settings;
        Positions positions;
        float x; // where the tracker begins on the third picture
    } rows[] = {
        { "epi_MAIN_SPATIAL_GRAPH select group mask = 0xFFFFFFFF factor = 0.9 use time stamps = 0 estimate collective "
          "motion = 0 process module = exa_Hook",
          face, 19 },
        { "epi_MAIN_SPATIAL_GRAPH select group mask = 0xFFFFFFFF factor = 0.9 use time stamps = 1 estimate collective "
          "motion = 1 process module = exa_Hook",
          face, 28 }, // twice as long after the last one
        { "epi_MAIN_SPATIAL_GRAPH select group mask = 0xFFFFFFFF factor = 0.5 use time stamps = 0 estimate collective "
          "motion = 1 process module = exa_Hook",
          { { 10, 10, 0 }, { 20, 10, 0 } }, // on a line
          15 },
        { "epi_MAIN_SPATIAL_GRAPH select group mask = 2 factor = 0.9 use time stamps = 0 estimate collective motion = "
          "0 "
          "process module = exa_Hook",
          face, 10 } };
    for( const auto& row : rows )
    {
        epi_MotionCor module = motionCor( row.settings );
        EXPECT_EQ( tracked( module, row.positions, { 10, 0, 0 }, 0 ).x, 10 );
        EXPECT_EQ( tracked( module, row.positions, { 10, 0, 0 }, 1 ).x, 10 );
        EXPECT_NEAR( tracked( module, row.positions, { 10, 0, 0 }, 3 ).x, row.x, 1e-4 );
        EXPECT_EQ( carrier.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox.vecMin.x, 20 );
        EXPECT_EQ( tracked( module, { { 10, 0, 0 } }, { 10, 0, 0 }, 4 ).x, 10 ); // other landmarks
    }

    epi_MotionCor none;
    EXPECT_THAT( raised( [&] { tracked( none, face, {} ); } ), HasSubstr( "no tracking module accessible " ) );
    epi_MotionCor other = motionCor( "epi_USER1 select group mask = 0 factor = 0.9 use time stamps = 0 estimate "
                                     "collective motion = 0 process module = exa_Hook" );
    EXPECT_THAT( raised( [&] { tracked( other, face, {} ); } ),
                 HasSubstr( "cannot write result to graph object of type 'epi_USER1'" ) );
}
