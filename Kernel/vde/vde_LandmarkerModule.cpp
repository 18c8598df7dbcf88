#include "vde_LandmarkerModule.h"

#include "ebs_Fields.h"
#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "egp_GraphFit.h"
#include "egp_GraphMerger.h"
#include "eim_Image.h"
#include "ets_ScalarMap.h"
#include "vde_BoxParam.h"
#include "vde_LightEstimator.h"
#include "vde_LocalDetector.h"
#include "vde_Pose.h"
#include "vde_PoseEstimator.h"
#include "vde_SurfaceEstimator.h"

void vde_LandmarkerModule::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 103 );
    f.block(
        [&]
        {
            f( "allow color =       ", allowColorE );
            f( "local detector =    ", localDetectorE );
            if( f.text() || version > 102 )
                f( "graph operator =    ", graphOperatorE );
            f( "pose estimator =    ", poseEstimatorE );
            if( f.text() || version > 100 )
                f( "light estimator =   ", lightEstimatorE );
            if( f.text() || version > 101 )
                f( "surface estimator = ", surfaceEstimatorE );
            f( "conf map =          ", confMapE );
            f( "sdk graph =         ", sdkGraphE );
            f( "box param =         ", boxParamE );
        } );
}

void vde_LandmarkerModule::estimate( const eim_Image& imageA, egp_SpatialGraph& graphA ) const
{
    if( graphOperatorE )
        graphOperatorE.object<egp_GraphOperator>().operate( graphA );
    if( poseEstimatorE )
    {
        ets_Float3DMat pose;
        poseEstimatorE.object<vde_PoseEstimator>().process( imageA, graphA, pose );
        graphA.principalMat = pose;
    }
    if( lightEstimatorE )
        dcr().set( epi_LIGHT_INFO, lightEstimatorE.object<vde_LightEstimator>().estimate( imageA, graphA ) );
    if( surfaceEstimatorE )
        dcr().set( epi_SURFACE_GRAPH, surfaceEstimatorE.object<vde_SurfaceEstimator>().process( graphA ) );
    dcr().set( epi_FACE_POSE_INFO, vde_toFloatVec( vde_poseVec( graphA.principalMat, 1 ) ) );
}

void vde_LandmarkerModule::setToolkitRecords( const egp_SpatialGraph& graphA ) const
{
    egp_SpatialGraph graph = graphA;
    if( sdkGraphE )
    {
        graph = sdkGraphE.object<egp_SpatialGraph>();
        ege_RBFMap3D map;
        egp_initRBFMap3D( graph, graphA, map, ets_RIGID, ege_RBF_LINEAR );
        graph.map( map );
        graph.principalMat = graphA.principalMat;
    }
    dcr().set( epi_TOOLKIT_GRAPH, graph );
    if( boxParamE )
        dcr().set( epi_TOOLKIT_BOUNDING_BOX, boxParamE.object<vde_BoxParam>().box( graph ) );
}

void vde_LandmarkerModule::inProcess() const
{
    const auto image = epi_carrierImage( dcr(), allowColorE );
    if( !localDetectorE )
        ert_raiseError( "%s:\ndetector is missing", "void vfr_VdeLandmarker::inProcess() const" );
    auto& graph = dcr().change<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    float confidence = localDetectorE.object<vde_LocalDetector>().process( *image, graph, graph );
    estimate( *image, graph );
    setToolkitRecords( graph );
    if( confMapE )
        confidence = confMapE.object<ets_ScalarOperator>().map( confidence );
    dcr().confidence( confidence );
    dcr().set<ebs_ObjectSSet>( epi_ATTRIBUTES ).set( "lm-conf", ebs_FloatObj( confidence ) );
    dcr().set<ebs_IntObj>( epi_LM_ID ) = ebs_IntObj( moduleIdE );
    dcr().setApproved( true );
}
