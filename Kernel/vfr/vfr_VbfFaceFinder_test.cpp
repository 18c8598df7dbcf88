#include "vfr_VbfFaceFinder.h"

#include "vbf_testing.h"
#include "vde_Pose.h"
#include "vfr_Image.h"
#include "vfr_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using vfr_VbfFaceFinderTest = Library<vfr_initLib>;

static std::string finderText( const std::string& detectorA )
{
    return "vfr_VbfFaceFinder epi_Module version = 2.01 module id = 0 process approved only = 1 1.00 detector = " +
           detectorA;
}

TEST_F( vfr_VbfFaceFinderTest, FindsTurnedFaces )
{
    vbf_BitParam param;
    param.outerRadius = 4;
    param.innerRadius = 1;
    vbf_ScanSettings settings;
    settings.bitParam = param;
    settings.feature = vbf_testing::faceFeature( param, 40 );
    egp_SpatialGraph eye;
    eye.addNode().position = { 7, 8, 0 };
    eye.principalMat = vde_poseMat( { 0, 20, 0 }, 0 );
    settings.refGraph = eye;
    vbf_ScanDetector detector;
    detector.setSettings( settings );

    // The eye of a face at ( 50, 30 ) and scale 2.
    const eim_ByteImage upright = vbf_testing::facePicture( 160, 120, 50, 30, 48 );
    const ets_Float2DVec eyeInImage( 64, 46 );
    vfr_VbfFaceFinder finder;
    read( finder, finderText( written( detector ) ) );
    const float quarters[] = { 90, 180 };
    epi_CommonDCR carrier;
    for( const float roll : { 0.0f, 90.0f } )
    {
        eim_ByteImage image = upright;
        ets_Float2DAlt turn;
        turn.setIdentity();
        if( roll > 0 )
        {
            turn = vfr_rotateImage( upright, image, float( roll * M_PI / 180 ) );
            finder.execute( "set roll step range", quarters );
        }
        image >> carrier >> finder;
        const epi_CommonDCR face = finder.output();
        ASSERT_TRUE( face.isApproved() ) << roll;
        const auto& graph = face.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
        const ets_Float2DVec expected = turn.apply( eyeInImage );
        EXPECT_NEAR( graph.node( 0 ).position.x, expected.x, 4 ) << roll;
        EXPECT_NEAR( graph.node( 0 ).position.y, expected.y, 4 ) << roll;
        const ets_Float3DVec pose = vde_poseVec( graph.principalMat, 0 );
        EXPECT_NEAR( pose.y, 20, 0.01 );
        EXPECT_NEAR( std::abs( pose.z ), roll, 0.01 );
    }
    EXPECT_FALSE( finder.isCommand( "set region" ) );
}

TEST_F( vfr_VbfFaceFinderTest, RefusesOtherDetectors )
{
    epi_CommonDCR carrier;
    eim_ByteImage( 9, 9 ) >> carrier;
    const char* const rows[][2] = { { "NULL", "detector is missing" },
                                    { "ebs_IntObj 5", "(ebs_IntObj); must inherit vbf_Detector" } };
    for( const auto& row : rows )
    {
        vfr_VbfFaceFinder finder;
        read( finder, finderText( row[0] ) );
        EXPECT_THAT( raised( [&] { carrier >> finder; } ), HasSubstr( row[1] ) );
    }
}
