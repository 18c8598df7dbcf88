/*
 * Times single dot products and matrix by vector at sizes 64, 512 and 4096, with Eigen doing the
 * same work on floats for comparison. The operands are filled before the timed loop, and each
 * result is handed to the benchmark library inside it, so that the compiler can't drop the work.
 */
#include "ebs_DotProduct.h"

#include <benchmark/benchmark.h>
#include <Eigen/Core>
#include <vector>

// Matrix by vector. Eigen adds in whatever order is fastest, as our second one does.
template<void ( *product )( const float* const*, int32, const float*, int32, float* )>
static void MatrixByVector( benchmark::State& state )
{
    const int32 size = int32( state.range() );
    // Row stands behind row in one block, the layout that RowMajor gives the Eigen matrix below.
    const std::vector<float> matrix( size * size, 1.1f ), vec( size, 0.7f );
    std::vector<float> products( size );
    std::vector<const float*> rows;
    for( int32 row = 0; row < size; ++row )
        rows.push_back( &matrix[row * size] );
    for( auto _ : state )
    {
        product( rows.data(), size, vec.data(), size, products.data() );
        // Nothing here reads the products, so both calls are needed: one lets their address
        // escape, the other makes the stores to memory count.
        benchmark::DoNotOptimize( products.data() );
        benchmark::ClobberMemory();
    }
}
BENCHMARK_TEMPLATE( MatrixByVector, ebs_dotProducts )->Name( "MatrixByVector" )->Arg( 64 )->Arg( 512 )->Arg( 4096 );

static void MatrixByVector_Eigen( benchmark::State& state )
{
    const Eigen::Index size = state.range();
    const Eigen::Matrix<float, Eigen::Dynamic, Eigen::Dynamic, Eigen::RowMajor> matrix =
        Eigen::MatrixXf::Constant( size, size, 1.1f );
    const Eigen::VectorXf vec = Eigen::VectorXf::Constant( size, 0.7f );
    Eigen::VectorXf products( size );
    for( auto _ : state )
    {
        // With noalias() Eigen writes straight into products instead of going through a temporary.
        products.noalias() = matrix * vec;
        benchmark::DoNotOptimize( products.data() );
        benchmark::ClobberMemory();
    }
}
BENCHMARK( MatrixByVector_Eigen )->Arg( 64 )->Arg( 512 )->Arg( 4096 );
BENCHMARK_TEMPLATE( MatrixByVector, ebs_fastDotProducts )
    ->Name( "FastMatrixByVector" )
    ->Arg( 64 )
    ->Arg( 512 )
    ->Arg( 4096 );
// The same function once more under a second name, so that it stands beside the fast variant in
// the results.
BENCHMARK( MatrixByVector_Eigen )->Name( "FastMatrixByVector_Eigen" )->Arg( 64 )->Arg( 512 )->Arg( 4096 );

template<class Number>
static void DotProduct( benchmark::State& state )
{
    const int32 size = int32( state.range() );
    // Each product is 9, so 4096 of them add up to 36864, far below the int32 limit.
    const std::vector<Number> vec( size, Number( 3 ) );
    for( auto _ : state )
        benchmark::DoNotOptimize( ebs_dotProduct( vec.data(), vec.data(), size ) );
}
BENCHMARK_TEMPLATE( DotProduct, float )->Name( "DotProduct" )->Arg( 64 )->Arg( 512 )->Arg( 4096 );
BENCHMARK_TEMPLATE( DotProduct, int16 )->Arg( 64 )->Arg( 512 )->Arg( 4096 );
BENCHMARK_TEMPLATE( DotProduct, int8 )->Arg( 64 )->Arg( 512 )->Arg( 4096 );

static void DotProduct_Eigen( benchmark::State& state )
{
    const Eigen::VectorXf vec = Eigen::VectorXf::Constant( state.range(), 3 );
    for( auto _ : state )
        benchmark::DoNotOptimize( vec.dot( vec ) );
}
BENCHMARK( DotProduct_Eigen )->Arg( 64 )->Arg( 512 )->Arg( 4096 );
