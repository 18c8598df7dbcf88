/*
 * Times est_svd beside Eigen's JacobiSVD on the same square matrices, with both computing U and V
 * in full.
 */
#include "est_Svd.h"

#include <benchmark/benchmark.h>
#include <Eigen/SVD>

static float element( int32 rowA, int32 columnA )
{
    // The elements are the same in each run. Without the product of row and column the matrix
    // would have a rank of at most 2.
    return std::sin( float( 37 * rowA + 59 * columnA + 3 * rowA * columnA ) );
}

static void SingularValues( benchmark::State& state )
{
    const int32 size = int32( state.range() );
    ets_FloatMat mat( size, size ), u, v;
    ebs_FloatArr d;
    for( int32 row = 0; row < size; ++row )
        for( int32 column = 0; column < size; ++column )
            mat[row][column] = element( row, column );
    for( auto _ : state )
    {
        est_svd( mat, u, d, v );
        benchmark::DoNotOptimize( d.data() );
    }
}
// At size 3 est_svd starts from the identity; above 4 it first looks for near eigenvectors.
BENCHMARK( SingularValues )->Arg( 3 )->Arg( 64 )->Arg( 128 )->Arg( 512 );

static void SingularValues_Eigen( benchmark::State& state )
{
    const int32 size = int32( state.range() );
    Eigen::MatrixXf mat( size, size );
    for( int32 row = 0; row < size; ++row )
        for( int32 column = 0; column < size; ++column )
            mat( row, column ) = element( row, column );
    for( auto _ : state )
    {
        const Eigen::JacobiSVD<Eigen::MatrixXf> svd( mat, Eigen::ComputeFullU | Eigen::ComputeFullV );
        benchmark::DoNotOptimize( svd.singularValues().data() );
    }
}
BENCHMARK( SingularValues_Eigen )->Arg( 3 )->Arg( 64 )->Arg( 128 )->Arg( 512 );
