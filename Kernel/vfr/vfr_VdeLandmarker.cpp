/*
 * Moves the landmarks on a carrier with a local detector, then may add the head's pose and a graph
 * for outside callers, and sets the confidence. fields() reads and writes the settings and has
 * joinDetectors() turn the lists of old data into one detector, so inProcess() deals with a single
 * one. The detector works on the carrier's graph in place, and the later steps build on the moved
 * landmarks.
 */
#include "vfr_VdeLandmarker.h"

#include "ebs_Fields.h"
#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "egp_GraphFit.h"
#include "eim_Image.h"
#include "vde_LocalDetectors.h"
#include "vde_Pose.h"
#include "vde_PoseEstimator.h"
#include "vpf_LocalDetector.h"

#include <cmath>

void vfr_VdeLandmarker::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 105, ebs_NAMED );
    f( "detector =        ", detectorE );
    // A field is read just from versions that have it, and older data leaves its member as it was:
    // version 1.02 tells "conf exp" but no "allow color".
    if( version > 103 )
        f( "pose estimator =  ", poseEstimatorE );
    f( "sdk graph =       ", sdkGraphE );
    if( version > 104 )
        f( "depth sdk graph = ", depthSdkGraphE );
    if( version > 100 )
        f( "conf exp =        ", confExpE );
    if( version > 102 )
        f( "allow color =     ", allowColorE );
    if( f.reading() && version < 102 )
        joinDetectors();
}

// Old data list detectors, each of which may be a list of detectors for a landmark each.
void vfr_VdeLandmarker::joinDetectors()
{
    const auto* const collection = detectorE.as<ebs_ObjectCollection>();
    if( !collection )
        return;
    vde_LocalDetectorSequence joined;
    for( int32 i = 0; i < collection->size(); ++i )
    {
        const ebs_Object* const element = collection->at( i );
        // A nested list becomes a single detector, so the sequence keeps the order and the length
        // of the outer list.
        if( ebs_as<ebs_ObjectCollection>( element ) )
            joined.sequence.append() = vpf_LocalDetector( *element );
        else if( ebs_as<vde_LocalDetector>( element ) )
            joined.sequence.append() = *element;
        else
            ert_raiseError( "esm_InStream& vfr_VdeLandmarker::read( esm_InStream& inA ):\n"
                            "Invalid detector object (%s)",
                            collection->classId( i ).name() );
    }
    // Assigned last, since the collection belongs to detectorE and is read until here; an error
    // above leaves the list in place.
    detectorE = joined;
}

egp_SpatialGraph vfr_VdeLandmarker::sdkGraphOn( const egp_SpatialGraph& graphA ) const
{
    egp_SpatialGraph graph = sdkGraphE.object<egp_SpatialGraph>();
    // Turned by the pose of the face, the model shows the same view before it is fitted in two
    // dimensions.
    if( depthSdkGraphE )
        graph.rotate( graphA.principalMat, graph.centroid(), graph );
    graph.map( egp_rbfMap2D( graph, graphA, ets_RIGID_MIRROR, ege_RBF_LINEAR ) );
    graph.principalMat = graphA.principalMat;
    return graph;
}

void vfr_VdeLandmarker::inProcess() const
{
    const char* const signature = "void vfr_VdeLandmarker::inProcess() const";
    const auto image = epi_carrierImage( dcr(), allowColorE );
    if( !detectorE )
        ert_raiseError( "%s:\ndetector is missing", signature );
    const auto* const detector = detectorE.as<vde_LocalDetector>();
    if( !detector )
        ert_raiseError( "%s:\nIncorrect detector attached '%s'", signature, detectorE.get()->classId().name() );

    auto& graph = dcr().change<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    const float confidence = detector->process( *image, graph, graph );
    if( poseEstimatorE )
    {
        const auto* const estimator = poseEstimatorE.as<vde_PoseEstimator>();
        if( !estimator )
            ert_raiseError( "%s:\nIncorrect pose estimator attached '%s'", signature,
                            poseEstimatorE.get()->classId().name() );
        ets_Float3DMat pose;
        estimator->process( *image, graph, pose );
        graph.principalMat = pose;
        dcr().set<ebs_FloatArr>( epi_FACE_POSE_INFO ) = vde_toFloatVec( vde_poseVec( pose, 1 ) );
    }
    // Must follow the pose estimator, as sdkGraphOn() takes the pose from the graph.
    if( sdkGraphE )
        dcr().set( epi_TOOLKIT_GRAPH, sdkGraphOn( graph ) );

    // At 0 or below nothing was found, which no exponent may change.
    dcr().confidence( confidence > 0 ? float( std::pow( double( confidence ), double( confExpE ) ) ) : confidence );
    // Read back from the carrier, so that both tell the value after the exponent: 0.25 with an
    // exponent of 2 gives 0.0625 in both.
    dcr().set<ebs_ObjectSSet>( epi_ATTRIBUTES ).set( "lm-conf", ebs_FloatObj( dcr().confidence() ) );
    dcr().setApproved( true );
}
