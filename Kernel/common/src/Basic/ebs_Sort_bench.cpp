/*
 * Times the library's heap sort against the standard library's on equal pseudo-random floats, at
 * three sizes.
 */
#include "ebs_Sort.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <random>
#include <vector>

static std::vector<float> randomKeys( int64 sizeA )
{
    // The default seed gives the same sequence on every call, so both benchmarks sort equal keys.
    std::mt19937 random;
    std::vector<float> keys( sizeA );
    for( float& key : keys )
        key = float( random() );
    return keys;
}

// Both are heap sorts, so that the same work is compared.
static void HeapSort( benchmark::State& state )
{
    const std::vector<float> keys = randomKeys( state.range() );
    for( auto _ : state )
    {
        // A fresh copy for each round, as later rounds would otherwise sort sorted keys. Both
        // benchmarks pay for it alike.
        std::vector<float> sorted = keys;
        ebs_sort( ebs_Keys<float>{ sorted.data() }, int32( sorted.size() ), ebs_ASCENDING );
        // Keeps the compiler from dropping a sort whose result nobody reads.
        benchmark::DoNotOptimize( sorted.data() );
    }
}
BENCHMARK( HeapSort )->Arg( 100 )->Arg( 10000 )->Arg( 1000000 );

static void HeapSort_std( benchmark::State& state )
{
    const std::vector<float> keys = randomKeys( state.range() );
    for( auto _ : state )
    {
        std::vector<float> sorted = keys;
        std::make_heap( sorted.begin(), sorted.end() );
        std::sort_heap( sorted.begin(), sorted.end() );
        benchmark::DoNotOptimize( sorted.data() );
    }
}
BENCHMARK( HeapSort_std )->Arg( 100 )->Arg( 10000 )->Arg( 1000000 );
