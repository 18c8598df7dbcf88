#include "vcv_RelatorPluginRelator.h"

#include "ebs_Fields.h"
#include "ets_ScalarMap.h"
#include "evc_Clusterer.h"
#include "vcv_SdkCue.h"

void vcv_RelatorPluginRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "clusterer ref =       ", clustererRefE );
            f( "cluster relator ref = ", clusterRelatorRefE );
            f( "sim map ref =         ", simMapRefE );
            f( "compact header =      ", compactHeaderE );
            f( "id mask =             ", idMaskE );
        } );
}

bool vcv_RelatorPluginRelator::acceptsCue1( const evc_Cue& cueA ) const
{
    return ebs_as<vcv_SdkCue>( &cueA );
}

const evc_Clusterer* vcv_RelatorPluginRelator::clusterer() const
{
    return clustererRefE.as<evc_Clusterer>();
}

const evc_ClusterRelator* vcv_RelatorPluginRelator::clusterRelator() const
{
    return clusterRelatorRefE.as<evc_ClusterRelator>();
}

static void checkConnection( bool isConnectedA, const char* functionA )
{
    if( !isConnectedA )
        ert_raiseError( "%s:\nThis plugin has no connection to a parent implementation.", functionA );
}

int32 vcv_RelatorPluginRelator::query( const void* arg1A, const void* arg2A ) const
{
    checkConnection( hostE.context && hostE.query,
                     "int32 vcv_RelatorPluginRelator::query( const void* arg1A, const void* arg2A ) const" );
    return hostE.query( hostE.context, arg1A, arg2A );
}

float vcv_RelatorPluginRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    return vcv_simOfWords( *this, cue1A, cue2A,
                           "float vcv_RelatorPluginRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const" );
}

namespace
{

constexpr int32 headerSize = 5, compactHeaderSize = 3;

const char* const simSignature = "virtual float vcv_RelatorPluginRelator::sim( const uint32* arr1A, int32 arr1SizeA, "
                                 "const uint32* arr2A, int32 arr2SizeA ) const";

void checkIds( uint32 id1A, uint32 id2A, uint32 maskA )
{
    if( ( id1A ^ id2A ) & maskA )
        ert_raiseError( "%s:\nCues are not comparable. Cue IDs differ (%u vs. %u)", simSignature, id1A, id2A );
}

int32 bodySize( const evc_Words& wordsA, int32 cueA )
{
    const uint32 size = wordsA[3];
    if( size > uint32( wordsA.size - headerSize ) * 4 )
        ert_raiseError( "%s:cue %i body size exceeds allocated size\n", simSignature, cueA );
    return int32( size );
}

} // namespace

float vcv_RelatorPluginRelator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const
{
    checkConnection( hostE.context && hostE.sim, simSignature );
    const evc_Words cue1{ arr1A, arr1SizeA }, cue2{ arr2A, arr2SizeA };
    const int32 begin = compactHeaderE ? compactHeaderSize : headerSize;
    for( const evc_Words& cue : { cue1, cue2 } )
    {
        if( cue.size < begin )
            ert_raiseError( "%s:\nIncorrect cue formet", simSignature );
        if( cue[0] > uint64( cue.size ) * 4 || cue[0] < uint32( begin ) * 4 )
            ert_raiseError( "%s:\nCorrupt cue data (size mismatch)", simSignature );
    }

    const uint32 sdkId = vcv_SdkCue::record().id();
    uint32 id;
    int32 size1, size2;
    if( compactHeaderE )
    {
        id = cue1[1];
        checkIds( id, cue2[1], idMaskE );
        if( id == sdkId )
            ert_raiseError(
                "%s:\nTemplate id (%u) appears to be incorrect.\nThis error can also occur when the relator "
                "module expects a compact header but the template actually has a normal header.\nIf you "
                "believe both modules used a compact header, please avoid using this template id value.",
                simSignature, id );
        size1 = int32( cue1[0] ) - begin * 4;
        size2 = int32( cue2[0] ) - begin * 4;
    }
    else
    {
        if( cue1[1] != sdkId || cue2[1] != sdkId )
            ert_raiseError( "%s:\nCue relates to different object (class id mismatch)\nThis error can also occur when "
                            "the relator module expects a normal header but the template actually has a compact "
                            "header.\n",
                            simSignature );
        id = cue1[2];
        checkIds( id, cue2[2], idMaskE );
        size1 = bodySize( cue1, 1 );
        size2 = bodySize( cue2, 2 );
    }
    const float sim = hostE.sim( hostE.context, id, cue1.from( begin ).data, size1, cue2.from( begin ).data, size2 );
    return simMapRefE ? simMapRefE.object<ets_ScalarOperator>().map( sim ) : sim;
}

void vcv_RelatorPluginRelator::setParent( const ebs_Object* objectPtrA )
{
    const char* const signature = "void vcv_RelatorPluginRelator::setParent( const ebs_Object* objectPtrA )";
    if( !objectPtrA )
        ert_raiseError( "%s:\nobjectPtrA == NULL", signature );
    const auto* const parent = ebs_as<vcv_RelatorPluginRelator>( objectPtrA );
    if( !parent )
        ert_raiseError( "%s:\nobject is '%s' but must be 'vcv_RelatorPluginRelator'", signature,
                        objectPtrA->classId().name() );
    hostE = parent->hostE;
}
