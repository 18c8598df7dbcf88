#include "vfr_ModuleParts.h"

#include "egp_SpatialGraph.h"
#include "evc_IdCue.h"
#include "vde_ModuleParts.h"
#include "vfr_Image.h"

void vfr_findLandmarks( epi_CommonDCR& carrierA, const ebs_ObjectRef& moduleA, const char* signatureA )
{
    if( moduleA )
        carrierA >> vde_attached<epi_Module>( moduleA, "landmark module", signatureA ) >> carrierA;
}

bool vfr_isWorthCue( epi_CommonDCR& carrierA, float minEyeDistanceA, float minConfidenceA )
{
    const bool isUnsure = minConfidenceA != -1 && carrierA.confidence() < minConfidenceA;
    if( !isUnsure && ( minEyeDistanceA == -1 || vfr_eyeDistance( carrierA.record<egp_SpatialGraph>(
                                                    epi_MAIN_SPATIAL_GRAPH ) ) >= minEyeDistanceA ) )
        return true;
    carrierA.remove( epi_MAIN_VISUAL_CUE );
    return false;
}

void vfr_storeCue( epi_CommonDCR& carrierA, const evc_Cue& cueA )
{
    ebs_ObjectRef stored( evc_IdCue::record() );
    stored.object<evc_IdCue>().id( carrierA.imageID() );
    stored.object<evc_IdCue>().cue( cueA );
    carrierA.set( epi_MAIN_VISUAL_CUE ) = std::move( stored ); // last: the cue may belong to the old record
}

ert_TmplPtr<const evc_Cue> vfr_cueOf( const epi_CommonDCR& carrierA )
{
    if( !carrierA.contains( epi_MAIN_VISUAL_CUE ) )
        return {};
    const auto& cue = carrierA.record<evc_Cue>( epi_MAIN_VISUAL_CUE );
    const auto* const idCue = ebs_as<evc_IdCue>( &cue );
    return idCue ? &idCue->cue() : &cue;
}

ert_TmplPtr<const evc_Cue> vfr_convert( epi_CommonDCR& carrierA, epi_Module& converterA, bool isApprovedA )
{
    carrierA.remove( epi_MAIN_VISUAL_CUE ); // which would pass for the converter's
    carrierA.setApproved( isApprovedA );
    carrierA >> converterA >> carrierA;
    return vfr_cueOf( carrierA );
}
