#include "ets_FloatMat.h"
#include "ets_lib.h"

#include <benchmark/benchmark.h>
#include <Eigen/LU>

static void Inverse( benchmark::State& state )
{
    const int32 size = int32( state.range() );
    ets_FloatMat mat( size, size );
    for( int32 row = 0; row < size; ++row )
        for( int32 column = 0; column < size; ++column )
            mat[row][column] = std::sin( float( 37 * row + 59 * column + 3 * row * column ) );
    for( auto _ : state )
        benchmark::DoNotOptimize( mat.inverse()[0].data() );
}
BENCHMARK( Inverse )->Arg( 3 )->Arg( 64 )->Arg( 128 )->Arg( 512 );

static void Inverse_Eigen( benchmark::State& state )
{
    const Eigen::Index size = state.range();
    Eigen::MatrixXf mat( size, size );
    for( int32 row = 0; row < size; ++row )
        for( int32 column = 0; column < size; ++column )
            mat( row, column ) = std::sin( float( 37 * row + 59 * column + 3 * row * column ) );
    for( auto _ : state )
    {
        const Eigen::MatrixXf inverse = mat.fullPivLu().inverse();
        benchmark::DoNotOptimize( inverse.data() );
    }
}
BENCHMARK( Inverse_Eigen )->Arg( 3 )->Arg( 64 )->Arg( 128 )->Arg( 512 );
