#include "vde_TrackerModule.h"

#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "vde_LandmarkerModule.h"
#include "vde_LocalDetector.h"
#include "vde_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

namespace
{

class vde_TrackerModuleTest : public Library<exb_initLib>
{
protected:
    vde_TrackerModuleTest()
    {
        carrier.set<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).size( 100, 80 );
        carrier.setApproved( true );
    }

    epi_CommonDCR carrier;
};

} // namespace

TEST_F( vde_TrackerModuleTest, GivesOutWhatTheTrackerFollows )
{
    vde_TrackInfo first, second;
    first.graph = second.graph = exb_Detector::landmarks;
    first.id = 7;
    first.conf = 0.8f;
    second.conf = -0.2f;
    exb_Tracker::infos = arrOf<vde_TrackInfoArr>( { first, second } );
    vde_TrackerModule module;
    module.fromString(
        "vde_TrackerModule epi_Module version = 2.01 module id = 0 process approved only = 1 1.02 tracker = "
        "exb_Tracker pass color image = 0 allow region change = 0 allow roll change = 0 allow pan change = 0 "
        "allow tilt change = 0 allow sensitivity change = 0 allow smoothness change = 1 allow quality change "
        "= 0 box param = vde_BoxParam 1.01 aspect ratio = 1 scale = 1 offset = ( 0, 0 )" );
    carrier >> module;
    EXPECT_EQ( exb_Tracker::time, -1 );
    const epi_CommonDCR results[] = { module.output(), module.output(), module.output() };
    const struct
    {
        float confidence;
        bool isApproved;
    } rows[] = { { 0.9f, true }, { 0.4f, false }, { 0, false } };
    for( size_t i = 0; i < std::size( rows ); ++i )
    {
        EXPECT_FLOAT_EQ( results[i].confidence(), rows[i].confidence );
        EXPECT_EQ( results[i].isApproved(), rows[i].isApproved );
    }
    EXPECT_EQ( results[0].trackID(), 7 );
    EXPECT_EQ( results[0].record<ebs_FloatArr>( epi_FACE_POSE_INFO ).size(), 3 );
    EXPECT_FALSE( results[2].contains( epi_TOOLKIT_GRAPH ) );

    carrier.acquisitionTime( 5 );
    carrier >> module;
    EXPECT_EQ( exb_Tracker::time, 5 );
    EXPECT_TRUE( module.isCommand( "set smoothness" ) );
    EXPECT_FALSE( module.isCommand( "set quality" ) );
    EXPECT_FALSE( module.isCommand( "set max objects" ) );
}

TEST_F( vde_TrackerModuleTest, LandmarkerMovesTheLandmarksAndTellsTheRest )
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
