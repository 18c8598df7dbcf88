#pragma once

#include "ebs_testing.h"
#include "evc_CueInfo.h"
#include "evc_IdCue.h"
#include "evc_Relator.h"

#include <map>
#include <vector>

// What tests of clusterers share.
namespace vcr_testing
{

// Knows the similarity of any two cues by their ids.
class Table : public evc_Relator
{
public:
    using evc_Relator::operator=;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override
    {
        const int32 id1 = dynamic_cast<const evc_IdCue&>( cue1A ).id(),
                    id2 = dynamic_cast<const evc_IdCue&>( cue2A ).id();
        const auto found = sims.find( std::minmax( id1, id2 ) );
        ++calls;
        return found == sims.end() ? 0 : found->second;
    }

    std::map<std::pair<int32, int32>, float> sims;
    mutable int32 calls = 0;
};

struct Faces
{
    explicit Faces( int32 countA ) : cues( size_t( countA ) )
    {
        infos.size( countA );
        for( int32 i = 0; i < countA; ++i )
        {
            cues[size_t( i )].id( i );
            infos[i].cue = &cues[size_t( i )];
        }
    }
    Faces( const Faces& ) = delete;

    void inClusters( const std::vector<int64>& idsA )
    {
        for( size_t i = 0; i < idsA.size(); ++i )
            infos[int32( i )].inClusterId = idsA[i];
    }
    std::vector<int64> outClusters() const
    {
        std::vector<int64> ids;
        for( const evc_CueInfo& info : infos )
            ids.push_back( info.outClusterId );
        return ids;
    }

    std::vector<evc_IdCue> cues;
    evc_CueInfoArr infos;
};

} // namespace vcr_testing
