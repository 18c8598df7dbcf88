#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/core.hpp>
#undef int64
#undef uint64

#include "eim_testing.h"
#include "vfh_BitImgCue.h"
#include "vfh_BitSearch.h"
#include "vfh_lib.h"

static constexpr int32 places = 65;

static vfh_BitImgCue bitImage()
{
    vfh_initLib();
    vfh_BitImgCue cue;
    cue.create( eim_testing::picture( 128, 96 ), 5 );
    return cue;
}

// One patch of 32 x 32 bits at 65 x 65 places.
static void SearchPatch( benchmark::State& state )
{
    const vfh_BitImgCue cue = bitImage();
    uint32 patch[32];
    cue.getPatch32( 37, 32, patch );
    ets_Int2DVec best;
    for( auto _ : state )
        benchmark::DoNotOptimize(
            vfh_searchBits( cue.image(), { 0, 0, places, places }, 32, patch, vfh_COLUMNS, best ) );
}
BENCHMARK( SearchPatch );

// Gets the bits below each column ready, so that a place is 128 bytes that lie there.
static void SearchPatch_OpenCV( benchmark::State& state )
{
    const vfh_BitImgCue cue = bitImage();
    std::vector<uint32> columns( places * 96 );
    for( int32 x = 0; x < places; ++x )
        for( int32 y = 0; y < 96; y += 32 )
            cue.getPatch32( x, y, &columns[size_t( x * 96 + y )] );
    const cv::Mat patch( 1, 128, CV_8UC1, &columns[37 * 96 + 32] );
    cv::setNumThreads( 1 );
    for( auto _ : state )
    {
        double best = 1024;
        for( int32 x = 0; x < places; ++x )
            for( int32 y = 0; y < places; ++y )
                best = std::min( best, cv::norm( cv::Mat( 1, 128, CV_8UC1, &columns[size_t( x * 96 + y )] ), patch,
                                                 cv::NORM_HAMMING ) );
        benchmark::DoNotOptimize( best );
    }
}
BENCHMARK( SearchPatch_OpenCV );
