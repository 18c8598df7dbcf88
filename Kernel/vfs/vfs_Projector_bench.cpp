#include "vfs_lib.h"
#include "vfs_Projector.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <Eigen/Core>

// A patch of 64 x 64 pixels in a space of 256 dimensions.
static constexpr int32 height = 256, width = 4096;

static float element( int32 rowA, int32 columnA )
{
    return std::sin( float( 37 * rowA + 59 * columnA + 3 * rowA * columnA ) );
}

static void Project( benchmark::State& state )
{
    ets_FloatMat mat( width, height );
    for( int32 row = 0; row < height; ++row )
        for( int32 column = 0; column < width; ++column )
            mat[row][column] = element( row, column );
    const vfs_Projector projector( mat );
    const ets_FloatVec vec = mat[0];
    ets_FloatVec out;
    for( auto _ : state )
    {
        projector.map( vec, out );
        benchmark::DoNotOptimize( out.data() );
    }
}
BENCHMARK( Project );

static void Project_Eigen( benchmark::State& state )
{
    Eigen::Matrix<float, Eigen::Dynamic, Eigen::Dynamic, Eigen::RowMajor> mat( height, width );
    for( int32 row = 0; row < height; ++row )
        for( int32 column = 0; column < width; ++column )
            mat( row, column ) = element( row, column );
    const Eigen::VectorXf vec = mat.row( 0 );
    Eigen::VectorXf products, out;
    for( auto _ : state )
    {
        products.noalias() = mat * vec;
        out.noalias() = mat.transpose() * products;
        benchmark::DoNotOptimize( out.data() );
    }
}
BENCHMARK( Project_Eigen );
