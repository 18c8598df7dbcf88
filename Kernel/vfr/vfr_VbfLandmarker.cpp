#include "vfr_VbfLandmarker.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "eim_ByteImage.h"
#include "vbf_LocalDetector.h"

void vfr_VbfLandmarker::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f( "detector =  ", detectorE );
    f( "sdk graph = ", sdkGraphE );
}

static float refine( const ebs_Object* detectorA, const eim_ByteImage& imageA, egp_SpatialGraph& graphA )
{
    const auto* const detector = ebs_as<vbf_LocalDetector>( detectorA );
    if( !detector )
        ert_raiseError( "%s:\nIncorrect detector attached '%s'", "void vfr_VbfLandmarker::inProcess() const",
                        detectorA ? detectorA->classId().name() : "ebs_NoClass" );
    return detector->process( imageA, graphA, graphA );
}

void vfr_VbfLandmarker::inProcess() const
{
    const auto& image = dcr().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    auto& graph = dcr().change<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    const auto* const detectors = detectorE.as<ebs_ObjectCollection>();
    const int32 count = detectors ? detectors->size() : 0;
    float sum = 0;
    for( int32 i = 0; i < count; ++i )
        sum += refine( detectors->at( i ), image, graph );
    const float confidence = count > 0 ? sum / float( count ) : refine( detectorE.get(), image, graph );

    if( sdkGraphE )
    {
        egp_SpatialGraph sdkGraph = sdkGraphE.object<egp_SpatialGraph>();
        sdkGraph.map( egp_rbfMap2D( sdkGraph, graph, ets_RIGID_MIRROR, ege_RBF_LINEAR ) );
        dcr().set( epi_TOOLKIT_GRAPH, sdkGraph );
    }
    dcr().confidence( confidence );
    dcr().setApproved( true );
}
