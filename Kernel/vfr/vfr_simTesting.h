#pragma once

#include "ebs_IntArr.h"
#include "evc_IdCue.h"
#include "evc_testing.h"

#include <map>

// What tests of clusterers share.
namespace vfr_testing
{

// Cues with the ids 0, 1, 2 and so on, and what a test says about them.
struct Faces : public evc_Relator
{
    explicit Faces( int32 countA, float simA = 0 ) : otherSim( simA )
    {
        evc_IdCue cue;
        for( int32 i = 0; i < countA; ++i )
        {
            cue.id( i );
            cues.append() = cue;
        }
    }
    void link( int32 id1A, int32 id2A, float simA ) { sims[{ id1A, id2A }] = sims[{ id2A, id1A }] = simA; }
    void link( const std::vector<int32>& idsA, float simA ) // each to each
    {
        for( const int32 id1 : idsA )
            for( const int32 id2 : idsA )
                sims[{ id1, id2 }] = simA;
    }
    using evc_Relator::imageStamp;
    using evc_Relator::operator=;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override
    {
        ++callCount;
        const auto found = sims.find( { idOf( cue1A ), idOf( cue2A ) } );
        return found == sims.end() ? otherSim : found->second;
    }
    uint32 imageStamp( const evc_Cue& cueA ) const override
    {
        const auto found = stamps.find( idOf( cueA ) );
        return found == stamps.end() ? 0 : found->second;
    }
    static int32 idOf( const evc_Cue& cueA ) { return dynamic_cast<const evc_IdCue&>( cueA ).id(); }

    ebs_ObjectArr cues;
    std::map<std::pair<int32, int32>, float> sims;
    float otherSim;
    std::map<int32, uint32> stamps;
    mutable int32 callCount = 0;
};

inline ebs_IntArr unassigned( int32 countA )
{
    ebs_IntArr ids;
    ids.size( countA );
    ids.fill( -1 );
    return ids;
}

} // namespace vfr_testing
