#include "vde_TrackerModule.h"

#include "vde_testing.h"

using namespace ebs_testing;
using vde_TrackerModuleTest = exb_ModuleTest;

TEST_F( vde_TrackerModuleTest, GivesOutWhatTheTrackerFollows )
{
    vde_TrackInfo lost, followed;
    lost.graph = followed.graph = exb_Detector::landmarks;
    lost.conf = -0.2f;
    followed.id = 7;
    followed.conf = 0.8f;
    exb_Tracker::infos = arrOf<vde_TrackInfoArr>( { lost, followed } );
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
    read( module, written( module ) );
    EXPECT_FALSE( module.output().isApproved() ) << "of a tracker that is gone";
    EXPECT_TRUE( module.isCommand( "set smoothness" ) );
    EXPECT_FALSE( module.isCommand( "set quality" ) );
    EXPECT_FALSE( module.isCommand( "set max objects" ) );
}
