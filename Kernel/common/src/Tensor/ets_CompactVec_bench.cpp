/*
 * Times the dot product of packed codes with floats against that of two float vectors, both over
 * the same 4096 sine values, which make four full blocks.
 */
#include "ebs_DotProduct.h"
#include "ets_CompactVec.h"

#include <benchmark/benchmark.h>

static ets_FloatVec wave()
{
    ets_FloatVec vec;
    for( int32 i = 0; i < 4096; ++i )
        vec.append( std::sin( float( i ) ) );
    return vec;
}

// 4096 codes of so many bits by as many numbers, beside the same product of expanded vectors.
static void CompactDot( benchmark::State& state )
{
    const ets_FloatVec vec = wave();
    const ets_CompactVec codes( vec, int32( state.range() ) );
    for( auto _ : state )
        benchmark::DoNotOptimize( codes.dot( vec.data() ) );
}
// Widths 4, 8 and 16 are decoded from whole words, 5 and 6 by byte shuffles.
BENCHMARK( CompactDot )->Arg( 4 )->Arg( 5 )->Arg( 6 )->Arg( 8 )->Arg( 16 );

static void CompactDot_Expanded( benchmark::State& state )
{
    const ets_FloatVec vec = wave();
    for( auto _ : state )
        benchmark::DoNotOptimize( ebs_dotProduct( vec.data(), vec.data(), vec.size() ) );
}
// The argument is not read: each run does the same work and merely lines up with its packed
// counterpart.
BENCHMARK( CompactDot_Expanded )->Arg( 4 )->Arg( 5 )->Arg( 6 )->Arg( 8 )->Arg( 16 );
