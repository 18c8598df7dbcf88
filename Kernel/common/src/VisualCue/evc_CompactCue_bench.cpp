#include "evc_CompactCue.h"
#include "evc_lib.h"
#include "evc_Words.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <Eigen/Core>
#include <vector>

static evc_FloatCue wave()
{
    evc_FloatCue cue;
    for( int32 i = 0; i < 4096; ++i )
        cue.floatVec.append( std::sin( float( i ) ) );
    return cue;
}

// Two templates of 4096 codes, beside the product of the vectors that they stand for.
static void CompareTemplates( benchmark::State& state )
{
    evc_initLib();
    evc_CompactCue cue;
    cue.create( wave(), int32( state.range() ) );
    std::vector<uint32> words( size_t( cue.exportSize() ) );
    cue.exportArr( words.data(), cue.exportSize() );
    for( auto _ : state )
        benchmark::DoNotOptimize( evc_sim( words.data(), words.data() ) );
}
BENCHMARK( CompareTemplates )->Arg( 4 )->Arg( 5 )->Arg( 6 )->Arg( 8 )->Arg( 16 );

static void CompareTemplates_Eigen( benchmark::State& state )
{
    const evc_FloatCue cue = wave();
    const Eigen::VectorXf vec = Eigen::Map<const Eigen::VectorXf>( cue.floatVec.data(), cue.floatVec.size() );
    for( auto _ : state )
        benchmark::DoNotOptimize( vec.dot( vec ) );
}
BENCHMARK( CompareTemplates_Eigen )->Arg( 4 )->Arg( 5 )->Arg( 6 )->Arg( 8 )->Arg( 16 );
