#include "enn_FastMlpNet.h"
#include "enn_lib.h"
#include "enn_MlpNet.h"

#include <benchmark/benchmark.h>
#include <Eigen/Core>

// A network of so many inputs, hidden nodes and outputs.
static void sizes( benchmark::internal::Benchmark* benchmarkA )
{
    benchmarkA->Args( { 40, 20, 1 } )->Args( { 400, 100, 10 } )->Args( { 1000, 1000, 100 } );
}

static enn_MlpNet netOf( const benchmark::State& stateA, const ebs_FloatArr& inA )
{
    enn_initLib();
    enn_MlpNet net;
    net.append( int32( stateA.range( 1 ) ) );
    net.append( int32( stateA.range( 2 ) ) );
    net.recall( inA );
    return net;
}

static ebs_FloatArr inputOf( const benchmark::State& stateA )
{
    ebs_FloatArr in;
    for( int32 i = 0; i < stateA.range( 0 ); ++i )
        in.append( float( i % 7 ) - 3 );
    return in;
}

static void Recall( benchmark::State& state )
{
    const ebs_FloatArr in = inputOf( state );
    enn_FastMlpNet net;
    net.import( netOf( state, in ) );
    for( auto _ : state )
        benchmark::DoNotOptimize( net.recallActivity( in ) );
}
BENCHMARK( Recall )->Apply( sizes );

static void Recall_Eigen( benchmark::State& state )
{
    const ebs_FloatArr in = inputOf( state );
    const auto inNodes = state.range( 0 ), hiddenNodes = state.range( 1 ), outNodes = state.range( 2 );
    const Eigen::VectorXf x = Eigen::Map<const Eigen::VectorXf>( in.data(), inNodes );
    const Eigen::MatrixXf hiddenWeights = Eigen::MatrixXf::Random( hiddenNodes, inNodes ),
                          outWeights = Eigen::MatrixXf::Random( outNodes, hiddenNodes );
    const Eigen::VectorXf hiddenThresholds = Eigen::VectorXf::Zero( hiddenNodes ),
                          outThresholds = Eigen::VectorXf::Zero( outNodes );
    Eigen::VectorXf hidden( hiddenNodes ), out( outNodes );
    for( auto _ : state )
    {
        hidden.noalias() = hiddenWeights * x;
        hidden = ( ( hiddenThresholds - hidden ).array().exp() + 1 ).inverse();
        out.noalias() = outWeights * hidden;
        out = ( ( outThresholds - out ).array().exp() + 1 ).inverse();
        benchmark::DoNotOptimize( out.data() );
        benchmark::ClobberMemory();
    }
}
BENCHMARK( Recall_Eigen )->Apply( sizes );
