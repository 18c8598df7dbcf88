#pragma once

#include "ebs_IntArr.h"
#include "evc_Clusterer.h"
#include "evc_ExtCue.h"
#include "evc_testing.h"

// What tests of clusterers share.
namespace vfr_testing
{

// Cues with the ids 0, 1, 2 and so on, and what a test says about them.
struct Faces : public evc_testing::SimTable
{
    explicit Faces( int32 countA, float simA = 0 )
    {
        otherSim = simA;
        evc_IdCue cue;
        for( int32 i = 0; i < countA; ++i )
        {
            cue.id( i );
            cues.append() = cue;
        }
    }
    void link( int32 id1A, int32 id2A, float simA ) { sims[std::minmax( id1A, id2A )] = simA; }
    void link( const std::vector<int32>& idsA, float simA ) // each to each
    {
        for( const int32 id1 : idsA )
            for( const int32 id2 : idsA )
                link( id1, id2, simA );
    }
    using SimTable::imageStamp;
    using SimTable::operator=;
    uint32 imageStamp( const evc_Cue& cueA ) const override
    {
        const auto found = stamps.find( idOf( cueA ) );
        return found == stamps.end() ? 0 : found->second;
    }

    ebs_ObjectArr cues;
    std::map<int32, uint32> stamps;
};

inline ebs_IntArr unassigned( int32 countA )
{
    ebs_IntArr ids;
    ids.size( countA );
    ids.fill( -1 );
    return ids;
}

// The clusters that outside code forms of templates, which the relator compares.
inline ebs_IntArr clustersOf( const std::vector<evc_testing::Words>& templatesA, const evc_Relator& relatorA )
{
    ebs_ObjectArr cues;
    cues.size( int32( templatesA.size() ) );
    cues.create( evc_ExtCue::record() );
    for( int32 i = 0; i < cues.size(); ++i )
        cues[i].object<evc_ExtCue>().data( templatesA[size_t( i )].data() );
    evc_ExtRelator byWords;
    byWords.simRelator = &relatorA;
    ebs_IntArr ids = unassigned( cues.size() );
    relatorA.clusterer()->createClusters( cues, byWords, ids );
    return ids;
}

} // namespace vfr_testing
