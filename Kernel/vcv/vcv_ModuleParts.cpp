#include "vcv_ModuleParts.h"

#include "egp_SpatialGraph.h"

int32 vcv_preCueMode( const void* argPtrA, ebs_String& nameA )
{
    constexpr int32 longest = 8;
    nameA = ebs_String( "%.*s", longest, static_cast<const char*>( argPtrA ) );
    nameA.toLower();
    const char* const names[] = { "off", "out", "in", "restore" };
    for( int32 mode = vcv_OFF; mode <= vcv_RESTORE; ++mode )
        if( nameA == names[mode] )
            return mode;
    return -1;
}

ert_TmplPtr<const evc_PreCue> vcv_sourcePreCue( const epi_CommonDCR& carrierA, int32 modeA, const char* functionA )
{
    const bool hasPreCue = carrierA.contains( epi_PRE_CUE );
    const bool hasImage = carrierA.contains( epi_MAIN_BYTE_IMAGE ),
               hasGraph = carrierA.contains( epi_MAIN_SPATIAL_GRAPH );
    if( modeA == vcv_IN || modeA == vcv_RESTORE )
    {
        if( !hasPreCue )
            ert_raiseError( "%s:\npretemplate expected", functionA );
    }
    else if( hasImage && hasGraph )
        return {};
    else if( hasImage || hasGraph || !hasPreCue )
        ert_raiseError( "%s:\ndata carrier contains no useful information for this module", functionA );
    return carrierA.hold<evc_PreCue>( epi_PRE_CUE );
}

void vcv_restore( const epi_CommonDCR& faceA, epi_CommonDCR& carrierA )
{
    carrierA.remove( epi_MAIN_UV_IMAGE ); // that of another picture
    for( const uint32 id : { epi_MAIN_BYTE_IMAGE, epi_MAIN_UV_IMAGE, epi_MAIN_SPATIAL_GRAPH } )
        if( faceA.contains( id ) )
            carrierA.set( id ).share( faceA.records().objectPtr( int32( id ) ) );
    carrierA.remove( epi_MAIN_VISUAL_CUE );
    carrierA.remove( epi_PRE_CUE );
}

void vcv_storePreCue( const epi_CommonDCR& faceA, const ebs_ObjectRef& preCueCreatorA, int32 idA,
                      epi_CommonDCR& carrierA, const char* functionA )
{
    if( !preCueCreatorA )
        ert_raiseError( "%s:\npre cue creator missing", functionA );
    const auto& graph = faceA.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    carrierA.set( epi_PRE_CUE ) =
        preCueCreatorA.object<evc_PreCueCreator>().createPreCue( *epi_carrierImage( faceA, true ), graph, idA );
    carrierA.remove( epi_MAIN_VISUAL_CUE );
}
