#include "vcr_CueInfo.h"

#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "evc_ExtCue.h"
#include "evc_Words.h"

#include <map>
#include <vector>

uint32 vcr_combine( uint32 hashA, uint32 valueA )
{
    return 1664525 * hashA + 1013904223 + valueA;
}

void vcr_CueInfo::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "id =                  ", id );
            f( "density =             ", density );
            f( "pool to cluster sim = ", poolToClusterSim );
            f( "best sim =            ", bestSim );
            f( "best idx =            ", bestIdx );
            f( "repel id =            ", repelId );
            f( "attract id =          ", attractId );
            f( "source index =        ", sourceIndex );
            f( "confidence =          ", confidence );
        } );
}

void vcr_CueInfo::reset()
{
    density = poolToClusterSim = bestSim = 0;
    bestIdx = -1;
}

static bool isShared( int32 id1A, int32 id2A )
{
    return id1A != -1 && id1A == id2A;
}

float vcr_CueInfo::sim( const vcr_CueInfo& otherA, const evc_Relator& relatorA ) const
{
    if( isShared( attractId, otherA.attractId ) )
        return relatorA.sim( *cue, *otherA.cue ) + 1;
    return isShared( repelId, otherA.repelId ) ? 0 : relatorA.sim( *cue, *otherA.cue );
}

bool vcr_CueInfo::areRepelled( const vcr_CueInfo& otherA ) const
{
    return isShared( repelId, otherA.repelId ) && !isShared( attractId, otherA.attractId );
}

uint32 vcr_CueInfo::tmplHash() const
{
    uint32 hash = 5678;
    if( !cue )
        return hash;
    ert_TmplArr<uint32> exported;
    evc_Words words;
    if( const auto* const external = ebs_as<evc_ExtCue>( cue ) )
    {
        if( !external->data() )
            ert_raiseError( "%s:\nevc_ExtCue::dataPtrE is NULL", "uint32 vcr_CueInfo::tmplHash() const" );
        words = evc_Words::whole( external->data() );
    }
    else if( const int32 size = cue->exportSize() )
    {
        exported.size( size );
        words = { exported.data(), cue->exportArr( exported.data(), size ) };
    }
    for( int32 i = 0; i < words.size; ++i )
        hash = vcr_combine( hash, words[i] );
    return hash;
}

uint32 vcr_CueInfo::hash() const
{
    uint32 hash = 1234;
    for( const int32 value : { id, repelId, attractId, sourceIndex } )
        hash = vcr_combine( hash, uint32( value ) );
    return vcr_combine( hash, tmplHash() );
}

void vcr_CueInfoBase::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "src id frq = ", srcIdFrqE );
            f.list( *this );
        } );
}

namespace
{

// Ids of the caller, which are counted first. Then those that enough cues have get new ids in ascending order.
class Ids
{
public:
    void count( int64 idA )
    {
        if( idA )
            ++countsE[idA];
    }
    void number( int32 leastCountA )
    {
        int32 next = 0;
        for( auto& [id, count] : countsE )
            count = count < leastCountA ? -1 : next++;
    }
    int32 operator[]( int64 idA ) const
    {
        const auto found = countsE.find( idA );
        return found == countsE.end() ? -1 : found->second;
    }
    const std::map<int64, int32>& counts() const { return countsE; }

private:
    std::map<int64, int32> countsE;
};

} // namespace

void vcr_CueInfoBase::create( const evc_CueInfoArr& cueInfoArrA, vcr_IdInclusionMode modeA )
{
    if( modeA != vcr_ALL && modeA != vcr_UNCLUSTERED && modeA != vcr_CLUSTERED )
        ert_raiseError( "%s:\ninvalid modeA", "void vcr_CueInfoBase::create( const evc_CueInfoArr& cueInfoArrA, "
                                              "vcr_IdInclusionMode modeA )" );
    Ids clusters, repelling, attracting;
    std::vector<int32> selected;
    for( int32 i = 0; i < cueInfoArrA.size(); ++i )
    {
        const evc_CueInfo& info = cueInfoArrA[i];
        clusters.count( info.inClusterId );
        if( modeA != vcr_ALL && ( modeA == vcr_CLUSTERED ) != ( info.inClusterId != 0 ) )
            continue;
        selected.push_back( i );
        repelling.count( info.inRepelId );
        attracting.count( info.inAttractId );
    }
    srcIdFrqE.free();
    for( const auto& [id, count] : clusters.counts() )
        srcIdFrqE.set( id, ebs_IntObj( count ) );
    clusters.number( 1 );
    repelling.number( 2 );
    attracting.number( 2 );

    const auto repelPlace = [&]( int32 indexA ) { return uint32( repelling[cueInfoArrA[indexA].inRepelId] ); };
    std::stable_sort( selected.begin(), selected.end(),
                      [&]( int32 index1A, int32 index2A ) { return repelPlace( index1A ) < repelPlace( index2A ); } );
    size( int32( selected.size() ) );
    vcr_CueInfo* place = begin();
    for( const int32 index : selected )
    {
        const evc_CueInfo& source = cueInfoArrA[index];
        vcr_CueInfo& info = *place++;
        info.reset();
        info.id = clusters[source.inClusterId];
        info.repelId = repelling[source.inRepelId];
        info.attractId = attracting[source.inAttractId];
        info.sourceIndex = index;
        info.confidence = source.outConfidence;
        info.cue = source.cue;
    }
    checkConsistency();
}

void vcr_CueInfoBase::checkConsistency() const
{
    constexpr char function[] = "void vcr_CueInfoBase::checkConsistency() const";
    if( !relator )
        ert_raiseError( "%s:\nrelator not defined\n", function );
    for( int32 i = 0; i < size(); ++i )
    {
        const vcr_CueInfo& info = ( *this )[i];
        if( !info.cue )
            ert_raiseError( "%s:\ncue pointer is NULL at index position %i", function, i );
        const int32 last = i ? ( *this )[i - 1].repelId : info.repelId;
        if( info.repelId != -1 && ( last == -1 || info.repelId < last ) )
            ert_raiseError( "%s:\nincorrect repel id (%i) at position %i", function, info.repelId, i );
    }
}

uint32 vcr_CueInfoBase::hash() const
{
    uint32 hash = 1234;
    for( const vcr_CueInfo& info : *this )
        hash = vcr_combine( hash, info.hash() );
    return hash;
}

int32 vcr_CueInfoBase::maxId() const
{
    int32 id = -1;
    for( const vcr_CueInfo& info : *this )
        id = std::max( id, info.id );
    return id;
}

int32 vcr_CueInfoBase::clusterCount() const
{
    std::vector<int32> ids;
    for( const vcr_CueInfo& info : *this )
        if( info.id >= 0 )
            ids.push_back( info.id );
    std::sort( ids.begin(), ids.end() );
    return int32( std::unique( ids.begin(), ids.end() ) - ids.begin() );
}

void vcr_CueInfoBase::idMap( ebs_Int64Arr& idMapA ) const
{
    idMapA.size( srcIdFrqE.size() );
    for( int32 i = 0; i < idMapA.size(); ++i )
        idMapA[i] = srcIdFrqE.key( i );
}

void vcr_CueInfoBase::testIdMap( const ebs_Int64Arr& idMapA ) const
{
    constexpr char function[] = "void vcr_CueInfoBase::testIdMap( const ebs_Int64Arr& idMapA ) const";
    for( const vcr_CueInfo& info : *this )
    {
        if( info.id < -1 || info.id >= idMapA.size() )
            ert_raiseError( "%s:\nid %i is out of range\n", function, info.id );
        if( info.id >= 0 && idMapA[info.id] == 0 )
            ert_raiseError( "%s:\nid %i is mapped to zero\n", function, info.id );
    }
}

int64 vcr_CueInfoBase::newIdOffset( int64 countA ) const
{
    int64 start = 1;
    for( int32 i = 0; i < srcIdFrqE.size() && start + countA >= srcIdFrqE.key( i ); ++i )
        start = std::max( start, srcIdFrqE.key( i ) + 1 );
    return start;
}

bool vcr_CueInfoBase::hasRepelIds() const
{
    return std::any_of( begin(), end(), []( const vcr_CueInfo& infoA ) { return infoA.repelId != -1; } );
}

bool vcr_CueInfoBase::repelGroup( int32 indexA, int32& startA, int32& countA ) const
{
    const int32 id = ( *this )[indexA].repelId;
    if( id == -1 )
        return false;
    int32 end = indexA + 1;
    for( startA = indexA; startA > 0 && ( *this )[startA - 1].repelId == id; )
        --startA;
    while( end < size() && ( *this )[end].repelId == id )
        ++end;
    countA = end - startA;
    return true;
}

bool vcr_CueInfoBase::isRepelled( int32 clusterIdA, int32 indexA ) const
{
    int32 start, count;
    if( !repelGroup( indexA, start, count ) )
        return false;
    for( int32 i = start; i < start + count; ++i )
    {
        const vcr_CueInfo& info = ( *this )[i];
        if( i != indexA && info.id == clusterIdA && info.isPlaced() && info.areRepelled( ( *this )[indexA] ) )
            return true;
    }
    return false;
}
