/*
 * Times inversion and symmetric solving against Eigen on equal input. Each pair fills its matrix
 * from the same formula outside the timed loop, so the loops measure the factorizations, the
 * solving and the copies of results.
 */
#include "ets_FloatMat.h"
#include "ets_lib.h"

#include <benchmark/benchmark.h>
#include <Eigen/Cholesky>
#include <Eigen/LU>

static void Inverse( benchmark::State& state )
{
    const int32 size = int32( state.range() );
    ets_FloatMat mat( size, size );
    // The sine gives a full matrix that is the same in every run, without a random generator.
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
        // Storing into a MatrixXf forces Eigen to evaluate its lazy expression within the timed
        // loop.
        const Eigen::MatrixXf inverse = mat.fullPivLu().inverse();
        benchmark::DoNotOptimize( inverse.data() );
    }
}
BENCHMARK( Inverse_Eigen )->Arg( 3 )->Arg( 64 )->Arg( 128 )->Arg( 512 );

// The system of a face's topology: nodes that hold each other.
static float systemElement( int32 rowA, int32 columnA, int32 sizeA )
{
    // Symmetric in row and column. The diagonal outweighs the rest of its row, for size 68 it is
    // 136 against at most 67, so the matrix is positive definite and solveSymmetric does not fall
    // back to elimination.
    return rowA == columnA ? float( 2 * sizeA ) : std::sin( float( rowA + columnA + rowA * columnA ) );
}

static void SolveSymmetric( benchmark::State& state )
{
    const int32 size = int32( state.range() );
    ets_FloatMat mat( size, size ), side( size, 1 );
    for( int32 row = 0; row < size; ++row )
        for( int32 column = 0; column < size; ++column )
            mat[row][column] = systemElement( row, column, size );
    side.fill( 1 );
    // The side is passed by value, so its copy is part of the time.
    for( auto _ : state )
        benchmark::DoNotOptimize( mat.solveSymmetric( side )[0].data() );
}
BENCHMARK( SolveSymmetric )->Arg( 68 )->Arg( 204 );

static void SolveSymmetric_Eigen( benchmark::State& state )
{
    const int32 size = int32( state.range() );
    Eigen::MatrixXf mat( size, size );
    for( int32 row = 0; row < size; ++row )
        for( int32 column = 0; column < size; ++column )
            mat( row, column ) = systemElement( row, column, size );
    const Eigen::VectorXf side = Eigen::VectorXf::Ones( size );
    for( auto _ : state )
    {
        const Eigen::VectorXf solution = mat.llt().solve( side );
        benchmark::DoNotOptimize( solution.data() );
    }
}
BENCHMARK( SolveSymmetric_Eigen )->Arg( 68 )->Arg( 204 );
