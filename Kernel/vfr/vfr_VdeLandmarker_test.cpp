/*
 * Runs a landmarker, read from text, on landmarks and detectors made for tests. One test follows a
 * carrier through all the steps and compares it with a copy kept from before; the other reads the
 * detector lists of old data and looks at the text that is written back. Both end with an object
 * that is no detector, to see the error.
 */
#include "vfr_VdeLandmarker.h"

#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "vde_testing.h"
#include "vfr_lib.h"
#include "vpf_LocalDetector.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using vfr_VdeLandmarkerTest = Library<exb_initLib>;

TEST_F( vfr_VdeLandmarkerTest, MovesTheLandmarksAndPlacesThoseForCallers )
{
    // The fixture names exb_initLib() only, but read() below needs the classes of this library by
    // their names.
    vfr_initLib();
    egp_SpatialGraph face, model;
    const auto add = []( egp_SpatialGraph& graphA, int32 idA, const ets_Float3DVec& positionA )
    {
        egp_SpatialNode& node = graphA.addNode();
        node.id = idA;
        node.position = positionA;
    };
    add( face, 0, { 10, 10, 0 } );
    add( face, 1, { 20, 10, 0 } );
    add( model, 0, { -1, 0, 0 } );
    add( model, 1, { 1, 0, 0 } );
    // The face has no landmark with this id. Along x it lies half way between the other two.
    add( model, 9, { 0, 1, 0 } );

    epi_CommonDCR carrier;
    carrier.setApproved( true );
    carrier.set<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).size( 50, 50 );
    carrier.set( epi_MAIN_SPATIAL_GRAPH, face );
    vfr_VdeLandmarker module;
    read( module, "vfr_VdeLandmarker vfr_VdeLandmarker version = 1.05 detector = exb_Mover pose estimator = "
                  "vde_LinearPoseEstimator 1.00 ref graph = " +
                      written( model ) + " sdk graph = " + written( model ) +
                      " depth sdk graph = 0 conf exp = 2 allow color = 0" );
    // Kept to see that a copy made before the run still has its old landmarks.
    const epi_CommonDCR sent = carrier;
    carrier >> module >> carrier;
    EXPECT_EQ( sent.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).node( 0 ).position.x, 10 );
    EXPECT_EQ( carrier.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).node( 0 ).position.x, 20 );
    const auto& graph = carrier.record<egp_SpatialGraph>( epi_TOOLKIT_GRAPH );
    // The found landmarks 0 and 1 are 10 apart, at 20 and 30, so the model's third node comes to
    // 25 between them.
    EXPECT_NEAR( graph.node( 0 ).position.x, 20, 1e-3 );
    EXPECT_NEAR( graph.node( 2 ).position.x, 25, 1e-3 );
    EXPECT_EQ( carrier.record<ebs_FloatArr>( epi_FACE_POSE_INFO ).size(), 3 );
    // 0.25 to the power of 2, the "conf exp" above. Both numbers are exact as floats, so no
    // tolerance is needed.
    EXPECT_EQ( carrier.confidence(), 0.0625f );
    EXPECT_EQ( carrier.record<ebs_ObjectSSet>( epi_ATTRIBUTES ).toFloat( "lm-conf" ), 0.0625f );

    // Reading accepts any object as the detector; the error comes when a carrier is sent.
    read( module,
          "vfr_VdeLandmarker vfr_VdeLandmarker version = 1.02 detector = ebs_IntObj 5 sdk graph = NULL conf exp = 1" );
    EXPECT_THAT( raised( [&] { carrier >> module; } ), HasSubstr( "Incorrect detector attached 'ebs_IntObj'" ) );
}

TEST_F( vfr_VdeLandmarkerTest, ReadsTheDetectorListsOfOldData )
{
    vfr_initLib();
    vfr_VdeLandmarker module;
    const auto readDetectors = [&]( const ebs_ObjectList& detectorsA )
    {
        read( module, "vfr_VdeLandmarker vfr_VdeLandmarker version = 1.00 detector = " + written( detectorsA ) +
                          " sdk graph = NULL" );
    };
    ebs_ObjectList landmarks, detectors;
    landmarks.append( vpf_LocalDetector() );
    detectors.append( exb_Mover() );
    detectors.append( landmarks );
    readDetectors( detectors );
    const std::string text = written( module );
    EXPECT_THAT( text, HasSubstr( "vde_LocalDetectorSequence" ) );
    // The joined sequence must keep the order of the list.
    EXPECT_LT( text.find( "exb_Mover" ), text.find( "vpf_LocalDetector" ) );

    detectors.append( ebs_IntObj( 5 ) );
    EXPECT_THAT( raised( [&] { readDetectors( detectors ); } ), HasSubstr( "Invalid detector object (ebs_IntObj)" ) );
}
