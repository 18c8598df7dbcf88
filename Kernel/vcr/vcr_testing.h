#pragma once

#include "evc_CueInfo.h"
#include "evc_testing.h"
#include "vcr_CueInfo.h"
#include "vcr_IdxSimArr.h"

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

// Many cues, of which each pair has a similarity of its own.
struct Crowd
{
    static constexpr float thr = 0.5f; // of the pairs that count as similar

    explicit Crowd( int32 countA ) : faces( countA )
    {
        for( int32 i = 0; i < countA; ++i )
            for( int32 j = 0; j < i; ++j )
                relator.sims[{ j, i }] = float( ( 37 * i + 11 * j ) % 40 ) / 40;
        base.relator = &relator;
        base.create( faces.infos, vcr_ALL );
    }
    float sim( int32 index1A, int32 index2A ) const { return relator.sims.at( std::minmax( index1A, index2A ) ); }

    // The row tells all that is similar, and each once.
    void expectRow( const vcr_IdxSimArr& rowA, int32 indexA ) const
    {
        int32 similar = 0;
        for( int32 i = 0; i < base.size(); ++i )
            similar += i != indexA && sim( i, indexA ) > thr;
        EXPECT_EQ( rowA.size(), similar );
        int32 last = -1;
        for( const vcr_IdxSim& pair : rowA )
        {
            EXPECT_GT( pair.index, last );
            EXPECT_EQ( pair.sim, sim( pair.index, indexA ) );
            last = pair.index;
        }
    }

    Faces faces;
    SimTable relator;
    vcr_CueInfoBase base;
};

} // namespace vcr_testing
