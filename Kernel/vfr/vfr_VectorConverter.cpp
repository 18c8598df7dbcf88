/*
 * Holds the steps that converters share: it answers the command for the template id, has landmarks
 * found, sends a cue's vector through the mapper and packs the cue. A derived class supplies
 * templateId() and can call the protected helpers; errors carry its class name through
 * signature().
 */
#include "vfr_VectorConverter.h"

#include "ebs_ScalarObj.h"
#include "ets_VectorMap.h"
#include "evc_CompactCue.h"
#include "vfr_ModuleParts.h"

// What the cue mapper holds, all of it optional.
static constexpr int32 vectorMaps = 1, fermiCenter = 2, fermiFactor = 3;

ebs_ObjectPtr vfr_VectorConverter::execute( const ebs_String& commandA, const ebs_ObjectList& objectListA )
{
    return isCommand( commandA ) ? ebs_IntObj( templateId() ).clone() : epi_Module::execute( commandA, objectListA );
}

const void* vfr_VectorConverter::execute( const ebs_String& commandA, const void* argPtrA )
{
    if( !isCommand( commandA ) )
        return epi_Module::execute( commandA, argPtrA );
    *templateIdE = templateId();
    // Points into the module, so it is valid while the module lives, and the next call overwrites
    // the value.
    return &*templateIdE;
}

ebs_String vfr_VectorConverter::signature() const
{
    return ebs_String( "void %s::inProcess() const", classId().name() );
}

void vfr_VectorConverter::findLandmarks() const
{
    vfr_findLandmarks( dcr(), lmRefE, signature().text() );
}

const ebs_ObjectSet& vfr_VectorConverter::cueMapper() const
{
    const auto* const mapper = cueMapperE.as<ebs_ObjectSet>();
    if( !mapper )
        ert_raiseError( "%s:\nWrong cue mapper", signature().text() );
    return *mapper;
}

void vfr_VectorConverter::mapCue( evc_FloatCue& cueA ) const
{
    const ebs_ObjectSet& mapper = cueMapper();
    if( mapper.contains( vectorMaps ) )
    {
        const auto& maps = mapper.objectRef( vectorMaps ).object<ebs_ObjectCollection>();
        // Each map gets the result of the one before and writes over its own input, so a map must
        // allow both to be the same vector.
        for( int32 i = 0; i < maps.size(); ++i )
            elementAt<ets_VectorMap>( maps, i ).map( cueA.floatVec, cueA.floatVec );
    }
    if( mapper.contains( fermiCenter ) )
        cueA.fermi.center = mapper.objectRef( fermiCenter ).object<ebs_FloatObj>().value();
    if( mapper.contains( fermiFactor ) )
        cueA.fermi.factor = mapper.objectRef( fermiFactor ).object<ebs_FloatObj>().value();
}

ebs_ObjectRef vfr_VectorConverter::packed( const evc_FloatCue& cueA, int32 bitsA )
{
    if( bitsA == 32 )
        return ebs_ObjectRef( cueA );
    ebs_ObjectRef cue( evc_CompactCue::record() );
    cue.object<evc_CompactCue>().create( cueA, bitsA );
    return cue;
}

void vfr_VectorConverter::shorten( ets_FloatVec& vecA, int32 sizeA )
{
    // Never makes the vector longer: a size of 64 cuts 100 elements to 64 and leaves 40 as they
    // are.
    if( sizeA != -1 )
        vecA.size( std::min( vecA.size(), sizeA ) );
}
