#include "vde_LandmarkerModule.h"

#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "vde_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;
using vde_LandmarkerModuleTest = exb_ModuleTest;

TEST_F( vde_LandmarkerModuleTest, MovesTheLandmarksAndTellsTheRest )
{
    carrier.set( epi_MAIN_SPATIAL_GRAPH, exb_Detector::landmarks );
    const std::string head =
        "vde_LandmarkerModule epi_Module version = 2.01 module id = 3 process approved only = 1 1.03 { ";
    vde_LandmarkerModule plain, full, none;
    read( plain, head + "local detector = exb_Mover }" );
    carrier >> plain >> carrier;
    EXPECT_EQ( carrier.record<egp_SpatialGraph>( epi_TOOLKIT_GRAPH ).node( 0 ).position.x, 14 );
    EXPECT_EQ( carrier.confidence(), 0.25f );
    EXPECT_EQ( carrier.record<ebs_ObjectSSet>( epi_ATTRIBUTES ).toFloat( "lm-conf" ), 0.25f );
    EXPECT_EQ( carrier.record<ebs_IntObj>( epi_LM_ID ).value(), 3 );
    EXPECT_FALSE( carrier.contains( epi_TOOLKIT_BOUNDING_BOX ) );

    egp_SpatialGraph model = exb_Detector::landmarks;
    model.addNode().position = { 5, 2, 0 };
    model.node( 1 ).id = 9;
    read( full, head + "box param = vde_BoxParam 1.01 aspect ratio = 1 scale = 1 offset = ( 0, 0 ) sdk graph = " +
                    written( model ) +
                    " local detector = exb_Mover surface estimator = vde_StdSurfaceEstimator 1.00 { graph = " +
                    written( model ) + " } }" );
    carrier >> full >> carrier;
    const auto& toolkitGraph = carrier.record<egp_SpatialGraph>( epi_TOOLKIT_GRAPH );
    EXPECT_EQ( toolkitGraph.nodeCount(), 2 );
    EXPECT_NEAR( toolkitGraph.node( 0 ).position.x, 24, 1e-4 );
    EXPECT_NEAR( toolkitGraph.node( 1 ).position.x, 25, 1e-4 );
    EXPECT_NEAR( carrier.boundingBox().center().x, 24.5f, 1e-4 );
    EXPECT_EQ( carrier.record<egp_SpatialGraph>( epi_SURFACE_GRAPH ).nodeCount(), 2 );

    read( none, head + "}" );
    EXPECT_THAT( raised( [&] { carrier >> none; } ), HasSubstr( "detector is missing" ) );
    EXPECT_THAT( raised( [&] { read( none, head + "detector = NULL }" ); } ), HasSubstr( "'}' expected" ) );
}
