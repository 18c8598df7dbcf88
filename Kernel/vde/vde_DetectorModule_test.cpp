/*
 * Drives the module with exb_Detector, whose static find supplies the detections and whose static
 * settings tell what last reached it. Sending the carrier into the module runs the detector, and
 * each output() takes out one result. The modules are read from text, so the tests depend on the
 * order and the names of the stored fields as well.
 */
#include "vde_DetectorModule.h"

#include "ebs_ScalarObj.h"
#include "vde_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;
using vde_DetectorModuleTest = exb_ModuleTest;

static vde_DetectorModule moduleWith( const char* allowedA, const char* detectorA = "exb_Detector" )
{
    vde_DetectorModule module;
    // Leaves out the shared data and the scan region, which are optional. allowedA switches roll
    // and pan together; tilt, sensitivity and the number of objects stay locked.
    module.fromString( ebs_String( "vde_DetectorModule epi_Module version = 2.01 module id = 0 process approved only = "
                                   "1 1.02 detector = " ) +
                       detectorA + " pass color image = 0 allow roll change = " + allowedA + " allow pan change = " +
                       allowedA + " allow tilt change = 0 allow sensitivity change = 0 allow max objects change = 0" );
    return module;
}

TEST_F( vde_DetectorModuleTest, GivesOutTheStrongestFirst )
{
    vde_DetectorModule module = moduleWith( "0" );
    exb_Detector::find = []( const eim_ByteImage& ) {
        // Deliberately not in order of activity, and with a negative one, which is still given out
        // but not approved.
        return exb_detections(
            { { { 10, 20, 2 }, 0.6f, 1, 2, 3 }, { { 50, 20, 1 }, -0.2f }, { { 30, 20, 1 }, 0.8f } } );
    };
    carrier >> module;
    const struct
    {
        float x, confidence;
        bool isApproved;
    } rows[] = { { 30, 0.9f, true }, { 10, 0.8f, true }, { 50, 0.4f, false } };
    // The confidences follow from the activities: 0.5 * 0.8 + 0.5 = 0.9, then 0.8 and 0.4.
    std::vector<epi_CommonDCR> results;
    for( size_t i = 0; i < std::size( rows ); ++i )
        results.push_back( module.output() );
    for( size_t i = 0; i < std::size( rows ); ++i ) // those behind change nothing in those before
    {
        EXPECT_EQ( results[i].isApproved(), rows[i].isApproved );
        EXPECT_EQ( results[i].confidence(), rows[i].confidence );
        EXPECT_EQ( results[i].boundingBox().vecMin.x, rows[i].x );
        EXPECT_EQ( results[i].record<egp_SpatialGraph>( epi_TOOLKIT_GRAPH ).node( 0 ).position.x, rows[i].x + 4 );
        // Compares addresses: the results share the image of the carrier instead of copying it.
        EXPECT_EQ( &results[i].object( epi_MAIN_BYTE_IMAGE ), &carrier.object( epi_MAIN_BYTE_IMAGE ) );
    }
    // The patch measures 20 x 10 pixels, so size 2 makes 40 x 20 from the corner ( 10, 20 ).
    EXPECT_TRUE( results[1].boundingBox() == ets_FloatRect( 10, 20, 50, 40 ) );
    // The third value of the pose is the roll.
    EXPECT_EQ( results[1].record<ebs_FloatArr>( epi_FACE_POSE_INFO )[2], 3 );
    // All three have been given out by now.
    EXPECT_FALSE( module.output().isApproved() );

    exb_Detector::find = []( const eim_ByteImage& ) {
        return exb_detections( { { { 10, 20, 2 }, -0.6f }, { { 50, 20, 1 }, -0.2f } } );
    };
    carrier >> module;
    // With candidates only, the one nearest to 0 comes out, not the first in the array.
    EXPECT_EQ( module.output().boundingBox().vecMin.x, 50 );
    EXPECT_EQ( module.output().boundingBox().vecMin.x, 50 ); // the same again: there is no other
}

TEST_F( vde_DetectorModuleTest, BeginsAfreshWithAnotherModel )
{
    vde_DetectorModule module = moduleWith( "0" );
    exb_Detector::find = []( const eim_ByteImage& ) { return exb_detections( { { { 10, 20, 2 }, 0.6f } } ); };
    carrier >> module;
    // The assignment drops the detector together with its findings, and output() must cope with
    // having neither.
    module = vde_DetectorModule();
    EXPECT_FALSE( module.output().isApproved() );
    module = moduleWith( "0" );
    carrier >> module;
    // Even reading back its own text makes the module forget what it found; only the next carrier
    // brings a result again.
    read( module, written( module ) );
    EXPECT_FALSE( module.output().isApproved() );
    carrier >> module;
    EXPECT_TRUE( module.output().isApproved() );
}

TEST_F( vde_DetectorModuleTest, SettingsReachTheDetector )
{
    vde_DetectorModule fixed = moduleWith( "0" ), open = moduleWith( "1" );
    const struct
    {
        const char* command;
        float arguments[2];
        const char* setting;
    } rows[] = { { "set range", { 1000, 20 }, "scale 1000 1000" },
                 { "set roll", { 45, 0 }, "roll -45 90" },
                 { "set roll", { -10, 0 }, "roll 10 0" },
                 { "set roll range", { 30, 10 }, "roll 30 0" },
                 { "set pan range", { -5, 10 }, "pan -5 15" } };
    for( const auto& row : rows )
    {
        EXPECT_TRUE( open.isCommand( row.command ) );
        open.execute( row.command, row.arguments );
        EXPECT_EQ( exb_Detector::settings, row.setting );
    }
    EXPECT_FALSE( fixed.isCommand( "set roll" ) );
    EXPECT_FALSE( open.isCommand( "set tilt range" ) );
    EXPECT_THAT( raised( [&] { fixed.execute( "set roll", rows[0].arguments ); } ),
                 HasSubstr( "no function matches" ) );
    // Missing arguments are refused just like an unknown command.
    EXPECT_THAT( raised( [&] { open.execute( "set roll", nullptr ); } ), HasSubstr( "no function matches" ) );
    // The order is xMin, yMin, xMax, yMax, and here xMin lies beyond xMax.
    const int32 region[] = { 10, 10, 5, 20 };
    EXPECT_THAT( raised( [&] { open.execute( "set region", region ); } ),
                 HasSubstr( "Invalid scan region: xMin = 10, yMin = 10, xMax = 5, yMax = 20" ) );
}

TEST_F( vde_DetectorModuleTest, RefusesWhatIsNoDetector )
{
    // Both texts can be read without complaint; the detector is checked only when a carrier
    // arrives.
    vde_DetectorModule none = moduleWith( "0", "NULL" ), other = moduleWith( "0", "ebs_IntObj 5" );
    EXPECT_THAT( raised( [&] { carrier >> none; } ), HasSubstr( "detector is missing" ) );
    EXPECT_THAT( raised( [&] { carrier >> other; } ), HasSubstr( "incorrect detector attached (ebs_IntObj)" ) );
}
