#include "ege_RBFMap.h"

#include <benchmark/benchmark.h>
#include <vector>

static ege_RBFMap2D landmarks( ege_RBFType typeA )
{
    ege_Cluster2D src;
    src.grid( 6, 5, { 0, 0, 128, 128 } );
    ege_Cluster2D dst = src;
    for( int32 i = 0; i < dst.size(); ++i )
        dst[i] += { std::sin( float( i ) ), std::cos( float( i ) ) };
    ege_RBFMap2D map;
    map.rbfType( typeA );
    map.srcCluster( src );
    map.dstCluster( dst );
    return map;
}

// The pixels of 128 x 128, row by row.
static void WarpRow( benchmark::State& state )
{
    const ege_RBFMap2D map = landmarks( ege_RBFType( state.range() ) );
    std::vector<ets_Float2DVec> row( 128 );
    for( auto _ : state )
        for( int32 y = 0; y < 128; ++y )
        {
            map.applyRow( y, 128, row.data() );
            benchmark::DoNotOptimize( row.data() );
        }
}
BENCHMARK( WarpRow )->Arg( ege_RBF_LINEAR )->Arg( ege_RBF_HAIRY );

static void WarpRow_Points( benchmark::State& state )
{
    const ege_RBFMap2D map = landmarks( ege_RBFType( state.range() ) );
    for( auto _ : state )
        for( int32 y = 0; y < 128; ++y )
            for( int32 x = 0; x < 128; ++x )
                benchmark::DoNotOptimize( map.apply( { float( x ), float( y ) } ) );
}
BENCHMARK( WarpRow_Points )->Arg( ege_RBF_LINEAR )->Arg( ege_RBF_HAIRY );
