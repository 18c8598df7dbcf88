/*
 * Benchmarks one wavelet response on a 256 by 256 picture with vfv_Gabor and again with OpenCV,
 * for windows of 11, 41 and 81 pixels a side. Both functions derive the wave number from the
 * window size in the same way, so their times can be compared size by size.
 */
#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/imgproc.hpp>
#undef int64
#undef uint64

#include "eim_testing.h"
#include "vfv_Gabor.h"

// The response of one wavelet at one place; its window has that many pixels a side.

static constexpr float sigma = 2.5f, precision = 50;

static void GaborResponse( benchmark::State& state )
{
    const eim_ByteImage image = eim_testing::picture( 256, 256 );
    const float radius = float( state.range( 0 ) ) / 2;
    // The envelope falls to 1 / precision at a distance of sigma * sqrt( 2 * logPrecision ) / k,
    // which is solved for k here. For 11 pixels that is 2.5 * 2.797 / 5.5 = 1.27.
    const float logPrecision = std::log( precision ), k = sigma * std::sqrt( 2 * logPrecision ) / radius;
    const vfv_Gabor gabor;
    for( auto _ : state )
        benchmark::DoNotOptimize( gabor.response( image, { 128, 128 }, { 0.6f * k, 0.8f * k }, sigma, logPrecision ) );
}
static void GaborResponse_OpenCV( benchmark::State& state )
{
    eim_ByteImage image = eim_testing::picture( 256, 256 );
    cv::setNumThreads( 1 );
    cv::Mat grey;
    cv::Mat( 256, 256, CV_8U, image.data() ).convertTo( grey, CV_32F );
    const int32 size = int32( state.range( 0 ) ), first = 128 - size / 2;
    // The window only refers to pixels of grey, which therefore has to outlive it.
    const cv::Mat window = grey( cv::Rect( first, first, size, size ) );
    const double k = sigma * std::sqrt( 2 * std::log( precision ) ) / ( size / 2.0 );
    for( auto _ : state )
        for( const double phase : { 0.0, M_PI / 2 } )
            benchmark::DoNotOptimize( window.dot( cv::getGaborKernel( { size, size }, sigma / k, std::atan2( 0.8, 0.6 ),
                                                                      2 * M_PI / k, 1, phase, CV_32F ) ) );
}
BENCHMARK( GaborResponse )->Arg( 11 )->Arg( 41 )->Arg( 81 );
BENCHMARK( GaborResponse_OpenCV )->Arg( 11 )->Arg( 41 )->Arg( 81 );
