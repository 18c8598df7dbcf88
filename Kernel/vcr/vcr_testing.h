#pragma once

#include "evc_CueInfo.h"
#include "evc_testing.h"

// What tests of clusterers share.
namespace vcr_testing
{

using evc_testing::SimTable;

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
