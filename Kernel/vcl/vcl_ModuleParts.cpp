#include "vcl_ModuleParts.h"

#include "ebs_ScalarObj.h"
#include "evc_PreCue.h"
#include "vde_ModuleParts.h"

vcl_Face vcl_getImageGraph( const epi_CommonDCR& dcrA, bool allowColorA )
{
    const bool hasFace = dcrA.contains( epi_MAIN_BYTE_IMAGE ) && dcrA.contains( epi_MAIN_SPATIAL_GRAPH );
    if( !hasFace && !dcrA.contains( epi_PRE_CUE ) )
        ert_raiseError( "void vcl_getImageGraph( epi_CommonDCR& dcrA, ebs_ObjectPtr& imagePtrA, ebs_ObjectPtr& "
                        "graphPtrA, bool colorImagePreferredA ):\nData carrier does not contain the required input "
                        "data for this module.\nExpected is either an Image+Graph from preceding Landmarker Module or "
                        "a Pretemplate.\n" );
    const epi_CommonDCR face = hasFace ? dcrA : vde_faceOf( dcrA.record<evc_PreCue>( epi_PRE_CUE ), allowColorA );
    return { epi_carrierImage( face, allowColorA ), face.hold<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ) };
}

void vcl_setFloatAttribute( ebs_ObjectSSet& setA, const ebs_String& keyA, float valueA )
{
    setA.set( keyA, ebs_FloatObj( valueA ) );
}

void vcl_setResult( epi_CommonDCR& dcrA, float valueA, const char* tagA )
{
    dcrA.confidence( valueA );
    if( tagA && *tagA )
        vcl_setFloatAttribute( dcrA.set<ebs_ObjectSSet>( epi_ATTRIBUTES ), tagA, valueA );
}
