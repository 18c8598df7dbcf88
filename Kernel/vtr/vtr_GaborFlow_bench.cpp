/*
 * Measures the time to follow a face over one image, with vtr_GaborFlow and with the pyramidal
 * Lucas-Kanade tracker of OpenCV for comparison. Both follow 25 points through the same two
 * pictures in turn, and the preparation of the first picture is outside the timed loop.
 */
#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/video/tracking.hpp>
#undef int64
#undef uint64

#include "ebs_testing.h"
#include "egp_testing.h"
#include "vtr_GaborFlow.h"
#include "vtr_lib.h"

// A face moves to and fro by two pixels, in a picture of 640 x 480.
static eim_ByteImage picture( int32 shiftA )
{
    eim_ByteImage image( 640, 480 );
    for( int32 y = 0; y < image.height(); ++y )
        for( int32 x = 0; x < image.width(); ++x )
        {
            const double u = x - shiftA, v = y;
            // The waves add up to at most 120, so the sum stays within 8 and 248 and fits a byte.
            image.row( y )[x] = uint8( 128 + 40 * std::sin( 0.11 * u + 0.08 * v ) +
                                       40 * std::cos( 0.05 * u - 0.16 * v ) + 40 * std::sin( 0.0004 * u * v ) );
        }
    return image;
}

static void FollowFace( benchmark::State& state )
{
    vtr_initLib();
    const egp_SpatialGraph face =
        egp_testing::graphAt( { { 300, 220, 0 }, { 350, 220, 0 }, { 325, 250, 0 }, { 325, 275, 0 } } );
    ege_Cluster2D points;
    points.grid( 16, 16, 5, 5, 8 );
    vtr_GaborFlow flow;
    flow.fromString(
        ( "vtr_GaborFlow 1.00 gabor param = egc_GaborParam 1.00 levels = 4 directions = 8 maximum = 1.5708 "
          "factor = 0.70711 sigma = 6.2832 precision = 2 ref graph = " +
          ebs_testing::written( face ) + " ref distance = 22 work width = 64 y offs = 0 init cluster = " +
          ebs_testing::written( points ) + " disp iterations = 2 sim thr = 0.7 conf offset = 0" )
            .c_str() );
    const eim_ByteImage pictures[] = { picture( 0 ), picture( 2 ) };
    egp_SpatialGraph graph;
    flow.init( pictures[0], face );
    size_t next = 0;
    // Begins with the second picture, as init() has seen the first; each pass thus has a motion of
    // two pixels to follow.
    for( auto _ : state )
        benchmark::DoNotOptimize( flow.process( pictures[next = 1 - next], graph ) );
}

static void FollowFace_OpenCV( benchmark::State& state )
{
    // Keeps OpenCV from spreading its work over several threads.
    cv::setNumThreads( 1 );
    eim_ByteImage pictures[] = { picture( 0 ), picture( 2 ) };
    // Rows come before columns. The matrices only point to the pixels, so pictures must outlive
    // them.
    const cv::Mat mats[] = { { 480, 640, CV_8U, pictures[0].data() }, { 480, 640, CV_8U, pictures[1].data() } };
    std::vector<cv::Point2f> points, moved;
    // Five columns and five rows, 18 pixels apart: i = 7 gives ( 325, 230 ).
    for( int32 i = 0; i < 25; ++i )
        points.emplace_back( 289 + 18 * float( i % 5 ), 212 + 18 * float( i / 5 ) );
    std::vector<cv::Mat> before, after;
    std::vector<uchar> isFound;
    std::vector<float> errors;
    const cv::Size window( 21, 21 );
    cv::buildOpticalFlowPyramid( mats[0], before, window, 3 );
    size_t next = 0;
    for( auto _ : state )
    {
        cv::buildOpticalFlowPyramid( mats[next = 1 - next], after, window, 3 );
        cv::calcOpticalFlowPyrLK( before, after, points, moved, isFound, errors, window, 3 );
        // The new pyramid serves as the old one in the next pass, so one is built per picture. The
        // points are not replaced by the moved ones.
        std::swap( before, after );
    }
}
BENCHMARK( FollowFace );
BENCHMARK( FollowFace_OpenCV );
