#include "vcl_ModuleParts.h"

#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "evc_PreCue.h"

vcl_Face vcl_getImageGraph( const epi_CommonDCR& dcrA, bool allowColorA )
{
    if( dcrA.contains( epi_MAIN_BYTE_IMAGE ) && dcrA.contains( epi_MAIN_SPATIAL_GRAPH ) )
        return { epi_carrierImage( dcrA, allowColorA ), dcrA.hold<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ) };
    if( !dcrA.contains( epi_PRE_CUE ) )
        ert_raiseError( "void vcl_getImageGraph( epi_CommonDCR& dcrA, ebs_ObjectPtr& imagePtrA, ebs_ObjectPtr& "
                        "graphPtrA, bool colorImagePreferredA ):\nData carrier does not contain the required input "
                        "data for this module.\nExpected is either an Image+Graph from preceding Landmarker Module or "
                        "a Pretemplate.\n" );

    const auto& preCue = dcrA.record<evc_PreCue>( epi_PRE_CUE );
    eim_ImagePtr image;
    image.create( allowColorA && preCue.hasUVByteImage() ? eim_SEGM_LC_BYTE_IMAGE : eim_BYTE_IMAGE );
    preCue.getImage( *image );
    ert_TmplPtr<egp_SpatialGraph> graph;
    graph.adopt( new egp_SpatialGraph );
    preCue.getGraph( *graph );
    vcl_Face face;
    face.image = image;
    face.graph = graph;
    return face;
}

void vcl_setResult( epi_CommonDCR& dcrA, float valueA, const char* tagA )
{
    dcrA.confidence( valueA );
    if( tagA && *tagA )
        dcrA.set<ebs_ObjectSSet>( epi_ATTRIBUTES ).set( tagA, ebs_FloatObj( valueA ) );
}
