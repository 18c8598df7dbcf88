/*
 * Times the comparison of the same two faces in two ways: as cues by egc_DispCueArrThrRelator, and
 * as exported words by egc_APhCompactCueArrRelator. The words are made before the timed loop, but
 * reading them back is part of each sim().
 */
#include <benchmark/benchmark.h>

#include "egc_APhCompactCueArrRelator.h"
#include "egc_DispCueArrThrRelator.h"
#include "egc_lib.h"
#include "egc_testing.h"

// Two faces of 48 landmarks, whose jets are compared as they are and by the words of their templates.
static const egc_APhHomCueArr& face( uint32 seedA )
{
    static egc_APhHomCueArr faces[2];
    egc_initLib();
    // Filled at the first call for a face; seedA must be 0 or 1. The jets take seeds 0 to 47 and
    // 100 to 147, so the faces share none.
    if( faces[seedA].count() == 0 )
    {
        std::vector<egc_APhCue> jets;
        for( uint32 i = 0; i < 48; ++i )
            jets.push_back( egc_testing::jet( egc_testing::bank(), 100 * seedA + i ) );
        faces[seedA] = egc_testing::arrOfJets( jets );
    }
    return faces[seedA];
}

static void CompareJets( benchmark::State& state )
{
    const egc_DispCueArrThrRelator relator;
    for( auto _ : state )
        benchmark::DoNotOptimize( relator.sim( face( 0 ), face( 1 ) ) );
}
static void CompareTemplates( benchmark::State& state )
{
    egc_APhCompactCueArr arr1, arr2;
    arr1.import( face( 0 ) );
    arr2.import( face( 1 ) );
    // Both faces have 48 jets of one bank, so one size serves both.
    std::vector<uint32> words1( size_t( arr1.exportSize() ) ), words2( words1 );
    const auto size = int32( words1.size() );
    arr1.exportArr( words1.data(), size );
    arr2.exportArr( words2.data(), size );
    const egc_APhCompactCueArrRelator relator;
    for( auto _ : state )
        benchmark::DoNotOptimize( relator.sim( words1.data(), size, words2.data(), size ) );
}
BENCHMARK( CompareJets );
BENCHMARK( CompareTemplates );
