/*
 * Measures the processor time of one convolution as done by the library's layer in floats, by its
 * byte version, by OpenCV and by an Eigen matrix product. The functions build layers, weights and
 * images first and hand the bare run to timeWork, which gives its time to the benchmark library by
 * hand; sizes therefore asks for manual time. The results are not compared with one another.
 */
#include "vin_BundledConvLayer.h"
#include "vin_testing.h"

#include <benchmark/benchmark.h>
#include <ctime>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/dnn.hpp>
#undef int64
#undef uint64

#include <Eigen/Core>

// Time for a convolution of 36 x 36 windows of 5 x 5 positions, from as many channels to as many as the argument says.
// The peers have floats only. One thread each.

static constexpr int32 side = 36, kernelSide = 5, frontSide = side + kernelSide - 1;

// Steps a linear congruential generator, which wraps at 2^32, and returns the state read as signed
// over 2^31: a number from -1 to 1. The state goes by reference, so the next call continues the
// sequence.
static float noise( uint32& stateA )
{
    stateA = stateA * 1664525 + 1013904223;
    return int32( stateA ) / 2147483648.0f;
}
// The seed is a copy here, so the same size and seed give the same image again.
static vin_Image noise( int32 widthA, int32 heightA, uint32 seedA )
{
    vin_Image image( { widthA, heightA } );
    for( float& value : image )
        value = noise( seedA );
    return image;
}

static vin_BundledConvLayer layerFor( int32 channelsA )
{
    vin_ImageArr kernels;
    // A kernel's image has a row for each of its rows, with the channels of the 5 positions side
    // by side: 40 x 5 numbers for 8 channels.
    for( int32 i = 0; i < channelsA; ++i )
        kernels.append( noise( kernelSide * channelsA, kernelSide, i ) );
    return vin_testing::layerOf<vin_BundledConvLayer>(
        "f bundle =", channelsA, "r bundle =", channelsA, "kernel size =", vin_ImageSize( kernelSide, kernelSide ),
        "r size =", vin_ImageSize( side, side ), "r area =", vin_ImageSize( side * channelsA, side ),
        "weight image arr =", kernels, "r exp =", -4 );
}

// Of the processor: others may be using it too.
template<class Work>
static void timeWork( benchmark::State& state, const Work& workA )
{
    for( auto _ : state )
    {
        const std::clock_t start = std::clock();
        workA();
        // This counts the whole process, so a second thread at work would add its time.
        state.SetIterationTime( double( std::clock() - start ) / CLOCKS_PER_SEC );
    }
}

static void Int8Convolution( benchmark::State& state )
{
    vin_initLib();
    const int32 channels = int32( state.range() );
    const ebs_ObjectRef layer = layerFor( channels ).convertToInt8();
    vin_Int8Image image, result;
    image.quantize( noise( frontSide * channels, frontSide, 99 ) );
    result.size( side * channels, side );
    ebs_ObjectStack stack;
    timeWork( state, [&] { layer.object<vin_Int8Net>().fwdMap( image, result, stack ); } );
}

static void Convolution( benchmark::State& state )
{
    vin_initLib();
    const int32 channels = int32( state.range() );
    const vin_BundledConvLayer layer = layerFor( channels );
    const vin_Image image = noise( frontSide * channels, frontSide, 99 );
    vin_Image result( layer.rArea() );
    // Called by way of vin_Net, since a class that overrides one fwdMap hides the other overloads
    // of its base.
    timeWork( state, [&] { static_cast<const vin_Net&>( layer ).fwdMap( image, result ); } );
}

static void Convolution_OpenCV( benchmark::State& state )
{
    cv::setNumThreads( 1 );
    const int32 channels = int32( state.range() );
    cv::dnn::LayerParams params;
    params.type = "Convolution";
    params.name = "conv";
    params.set( "kernel_size", kernelSide );
    params.set( "num_output", channels );
    params.set( "bias_term", false );
    // Output channels, input channels, rows, columns.
    const int32 shape[] = { channels, channels, kernelSide, kernelSide };
    cv::Mat weights( 4, shape, CV_32F );
    uint32 seed = 1;
    std::generate_n( weights.ptr<float>(), weights.total(), [&] { return noise( seed ); } );
    params.blobs.push_back( weights );
    cv::dnn::Net net;
    net.addLayerToPrev( params.name, params.type, params );
    const int32 frontShape[] = { 1, channels, frontSide, frontSide };
    cv::Mat front( 4, frontShape, CV_32F );
    std::generate_n( front.ptr<float>(), front.total(), [&] { return noise( seed ); } );
    net.setInput( front );
    // The first run sets up layers and buffers, which should not count.
    net.forward();
    timeWork( state,
              [&]
              {
                  net.setInput( front );
                  benchmark::DoNotOptimize( net.forward().data );
              } );
}

// Windows unfolded into columns of a matrix.
static void Convolution_Eigen( benchmark::State& state )
{
    const int32 channels = int32( state.range() ), rowSize = kernelSide * channels;
    const vin_Image image = noise( frontSide * channels, frontSide, 99 );
    const Eigen::MatrixXf kernels = Eigen::MatrixXf::Random( channels, rowSize * kernelSide );
    // A column for each window: 200 numbers in 1296 columns at 8 channels.
    Eigen::MatrixXf windows( rowSize * kernelSide, side * side ), result( channels, side * side );
    timeWork( state,
              [&]
              {
                  // The unfolding is timed too, as the product needs it. Columns are contiguous in
                  // Eigen's default order, so row j of a window goes to j * rowSize in its column.
                  for( int32 y = 0; y < side; ++y )
                      for( int32 x = 0; x < side; ++x )
                          for( int32 j = 0; j < kernelSide; ++j )
                              std::copy_n( image.row( y + j ) + x * channels, rowSize,
                                           windows.col( y * side + x ).data() + j * rowSize );
                  result.noalias() = kernels * windows;
                  benchmark::DoNotOptimize( result.data() );
              } );
}

static void sizes( benchmark::internal::Benchmark* benchmarkA )
{
    benchmarkA->Arg( 8 )->Arg( 16 )->UseManualTime()->Unit( benchmark::kMicrosecond );
}
BENCHMARK( Int8Convolution )->Apply( sizes );
// The same run in floats under a second name, to stand beside the byte version.
BENCHMARK( Convolution_OpenCV )->Name( "Int8Convolution_OpenCV" )->Apply( sizes );
BENCHMARK( Convolution )->Apply( sizes );
BENCHMARK( Convolution_OpenCV )->Apply( sizes );
BENCHMARK( Convolution_Eigen )->Apply( sizes );
