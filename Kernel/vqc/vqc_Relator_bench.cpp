/*
 * Measures how long one comparison of two templates with 512 values of 4 bits takes, and beside it
 * the same weighted sum over float vectors in Eigen. Both sides draw their values from valueOf(),
 * so they work on equal numbers. Everything is built before the timed loop, which compares the
 * first template with each of the 500 in turn.
 */
#include "vqc_Relator.h"

#include "ebs_ObjectSet.h"
#include "ebs_ScalarObj.h"
#include "vqc_lib.h"

#include <benchmark/benchmark.h>
#include <Eigen/Core>
#include <vector>

static constexpr int32 valueCount = 512, templateCount = 500;
// Spreads the running number of a value by a product that wraps at 32 bits and keeps its top 4
// bits, so results lie in 0 to 15. The numbers 0, 1 and 2 give 0, 9 and 3.
static int32 valueOf( int32 templateA, int32 indexA )
{
    return int32( uint32( templateA * valueCount + indexA ) * 2654435761u >> 28 );
}

// One template with many others, beside the weighted product of the vectors that they stand for.
static void CompareQuantisedTemplates( benchmark::State& state )
{
    vqc_initLib();
    vqc_AdvancedRelator relator;
    std::string weights;
    for( int32 i = 0; i < valueCount; ++i )
        weights += i ? ", 1" : "1";
    relator.fromString( ebs_String( "vqc_AdvancedRelator 1.00 { sim factor = 1 data = ebs_ObjectSet id = 0 "
                                    "ebs_FloatArr size = 512 ( " ) +
                        ( weights + " ) id = 1 ebs_IntObj 4 end_of_list }" ).c_str() );
    std::vector<vqc_AdvancedCue> cues;
    for( int32 k = 0; k < templateCount; ++k )
    {
        // The values are set in a plain cue, from which the advanced one is then made.
        vqc_Cue cue;
        cue.alloc( valueCount, 4 );
        for( int32 i = 0; i < valueCount; ++i )
            cue.setValue( i, valueOf( k, i ) );
        cues.emplace_back( cue );
    }
    size_t next = 0;
    for( auto _ : state )
    {
        const evc_Words cue1 = cues[0].words(), cue2 = cues[next++ % templateCount].words();
        benchmark::DoNotOptimize( relator.sim( cue1.data, cue1.size, cue2.data, cue2.size ) );
    }
}
BENCHMARK( CompareQuantisedTemplates );

static void CompareQuantisedTemplates_Eigen( benchmark::State& state )
{
    const Eigen::ArrayXf weights = Eigen::ArrayXf::Ones( valueCount );
    Eigen::ArrayXXf vecs( valueCount, templateCount );
    // 7.5 is the middle of 0 to 15, the same distance that the relator gives each value, so 15
    // becomes 7.5 and 0 becomes -7.5.
    for( int32 k = 0; k < templateCount; ++k )
        for( int32 i = 0; i < valueCount; ++i )
            vecs( i, k ) = float( valueOf( k, i ) ) - 7.5f;
    int32 next = 0;
    for( auto _ : state )
        benchmark::DoNotOptimize( ( vecs.col( 0 ) * vecs.col( next++ % templateCount ) * weights ).sum() );
}
BENCHMARK( CompareQuantisedTemplates_Eigen );
