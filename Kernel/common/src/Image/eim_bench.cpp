/*
 * Times the warp, halving, rescaling and scan tables of the library beside OpenCV calls for the
 * same picture and sizes. Each OpenCV benchmark is held to one thread. Sources and result objects
 * are made before the timed loop, so that making the picture is not counted.
 */
#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
// In force for the OpenCV header alone: the names are given back before the library's own headers
// come.
#define uint64 OpenCV_uint64
#include <opencv2/imgproc.hpp>
#undef int64
#undef uint64

#include "eim_Scaling.h"
#include "eim_testing.h"
#include "eim_Warp.h"

using eim_testing::picture;

// Wraps the pixels without a copy, so the image has to outlive the result. The const_cast is there
// for the constructor, which takes no const pointer; the callers just read from it.
static cv::Mat matOver( const eim_ByteImage& imageA )
{
    return cv::Mat( imageA.height(), imageA.width(), CV_8UC1, const_cast<uint8*>( imageA.data() ) );
}

// A turned part of a camera picture, as landmark finders cut it out.
static void Warp( benchmark::State& state )
{
    const int32 width = int32( state.range( 0 ) ), height = int32( state.range( 1 ) );
    const eim_ByteImage source = picture( 800, 600 );
    // The steps of the inverse stay near 1, below the threshold of 2, so no halving is timed.
    const ets_Float2DAlt alt( { -250, -50 }, { 0.9f, 0.2f, -0.2f, 0.9f } );
    eim_ByteImage image;
    ebs_ByteArr buf;
    for( auto _ : state )
        eim_filterWarpInterpolation( image, source, alt, width, height, buf, 2 );
}
static void WarpInFloats( benchmark::State& state ) // which turned copies for face finders are made by
{
    const int32 width = int32( state.range( 0 ) ), height = int32( state.range( 1 ) );
    const eim_ByteImage source = picture( 800, 600 );
    const ets_Float2DAlt alt( { -250, -50 }, { 0.9f, 0.2f, -0.2f, 0.9f } );
    eim_ByteImage image;
    for( auto _ : state )
        image.warp( source, alt, width, height );
}
static void Warp_OpenCV( benchmark::State& state )
{
    const int32 width = int32( state.range( 0 ) ), height = int32( state.range( 1 ) );
    const eim_ByteImage source = picture( 800, 600 );
    // The same map row by row with the offset last. Like the filter, warpAffine inverts it itself,
    // as no WARP_INVERSE_MAP is given.
    const cv::Mat alt = ( cv::Mat_<double>( 2, 3 ) << 0.9, 0.2, -250, -0.2, 0.9, -50 );
    cv::setNumThreads( 1 );
    cv::Mat image;
    for( auto _ : state )
        cv::warpAffine( matOver( source ), image, alt, { width, height }, cv::INTER_LINEAR, cv::BORDER_REPLICATE );
}
BENCHMARK( Warp )->Args( { 128, 128 } )->Args( { 480, 400 } );
BENCHMARK( WarpInFloats )->Args( { 128, 128 } )->Args( { 480, 400 } );
BENCHMARK( Warp_OpenCV )->Args( { 128, 128 } )->Args( { 480, 400 } );

static void Halve( benchmark::State& state )
{
    const eim_ByteImage source = picture( 3000, 2000 );
    // Sized beforehand, since the plane function gets a bare pointer to write to.
    eim_ByteImage image( 1500, 1000 );
    for( auto _ : state )
        eim_halveBytePlane( image.data(), source.data(), 3000, 3000, 2000 );
}
static void Halve_OpenCV( benchmark::State& state )
{
    const eim_ByteImage source = picture( 3000, 2000 );
    cv::setNumThreads( 1 );
    cv::Mat image;
    // At exactly half the size, INTER_AREA averages blocks of 2 by 2.
    for( auto _ : state )
        cv::resize( matOver( source ), image, { 1500, 1000 }, 0, 0, cv::INTER_AREA );
}
BENCHMARK( Halve );
BENCHMARK( Halve_OpenCV );

// Smaller by less than half, and larger.
static void Rescale( benchmark::State& state )
{
    const eim_ByteImage source = picture( 800, 600 );
    eim_ByteImage image;
    for( auto _ : state )
        image.rescale( source, int32( state.range( 0 ) ), int32( state.range( 1 ) ) );
}
static void Rescale_OpenCV( benchmark::State& state )
{
    const eim_ByteImage source = picture( 800, 600 );
    cv::setNumThreads( 1 );
    cv::Mat image;
    for( auto _ : state )
        cv::resize( matOver( source ), image, { int32( state.range( 0 ) ), int32( state.range( 1 ) ) }, 0, 0,
                    cv::INTER_LINEAR );
}
// Scales of 0.8 and 1.6 from 800 by 600.
BENCHMARK( Rescale )->Args( { 640, 480 } )->Args( { 1280, 960 } );
BENCHMARK( Rescale_OpenCV )->Args( { 640, 480 } )->Args( { 1280, 960 } );

// One scale of a scan: the resampled picture and its tables.
static void ScanTables( benchmark::State& state )
{
    const eim_ByteImage source = picture( 640, 480 );
    eim_ByteImage image;
    eim_IntImage sums, squares;
    ebs_ShortArr row;
    for( auto _ : state )
    {
        eim_resample( source, 1.3f, image, row );
        eim_integrate( image, sums, squares );
    }
}
static void ScanTables_OpenCV( benchmark::State& state )
{
    const eim_ByteImage source = picture( 640, 480 );
    cv::setNumThreads( 1 );
    cv::Mat image, sums, squares;
    for( auto _ : state )
    {
        // The size is 640 / 1.3 and 480 / 1.3 without the fractions, for the scale of 1.3 used in
        // ScanTables.
        cv::resize( matOver( source ), image, { 492, 369 }, 0, 0, cv::INTER_LINEAR );
        cv::integral( image, sums, squares );
    }
}
BENCHMARK( ScanTables );
BENCHMARK( ScanTables_OpenCV );
