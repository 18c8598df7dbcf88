#include "vcr_Clusterer.h"

#include "evc_CompactCue.h"
#include "vcr_lib.h"

#include <benchmark/benchmark.h>
#include <numeric>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/core.hpp>
#undef int64
#undef uint64

// 2,000 pictures of 200 people as templates of 512 codes.
static std::vector<evc_CompactCue> pictures()
{
    vcr_initLib();
    uint32 random = 1;
    const auto next = [&] { return float( ( random = random * 1664525 + 1013904223 ) >> 8 ) / 8388608 - 1; };
    std::vector<evc_CompactCue> cues( 2000 );
    std::vector<evc_FloatCue> people( 200 );
    for( evc_FloatCue& person : people )
        for( int32 i = 0; i < 512; ++i )
            person.floatVec.append( next() );
    for( size_t i = 0; i < cues.size(); ++i )
    {
        evc_FloatCue cue = people[i % people.size()];
        for( float& value : cue.floatVec )
            value += 0.5f * next();
        cue.floatVec.normalize();
        cue.fermi.center = 0.5f;
        cues[i].create( cue, 4 );
    }
    return cues;
}

static void GroupPictures( benchmark::State& state )
{
    const std::vector<evc_CompactCue> cues = pictures();
    evc_CueInfoArr infos;
    infos.size( int32( cues.size() ) );
    for( int32 i = 0; i < infos.size(); ++i )
        infos[i].cue = &cues[size_t( i )];
    const evc_Relator relator;
    const vcr_Clusterer clusterer;
    for( auto _ : state )
        if( clusterer.createClusters( relator, 0.5f, infos ) != 200 )
            state.SkipWithError( "people are taken for others" );
}
BENCHMARK( GroupPictures );

// Joins whatever is connected by similar pairs.
static void GroupPictures_OpenCV( benchmark::State& state )
{
    const std::vector<evc_CompactCue> cues = pictures();
    std::vector<int> indexes( cues.size() ), labels;
    std::iota( indexes.begin(), indexes.end(), 0 );
    const evc_Relator relator;
    const auto isSimilar = [&]( int index1A, int index2A )
    { return relator.sim( cues[size_t( index1A )], cues[size_t( index2A )] ) > 0.5f; };
    for( auto _ : state )
        benchmark::DoNotOptimize( cv::partition( indexes, labels, isSimilar ) );
}
BENCHMARK( GroupPictures_OpenCV );
