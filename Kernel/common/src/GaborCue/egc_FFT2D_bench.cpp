#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/core.hpp>
#undef int64
#undef uint64

#include "egc_FFT2D.h"
#include "eim_ComplexImage.h"
#include "eim_testing.h"

static eim_ComplexImage waves( int32 sizeA )
{
    eim_ComplexImage image;
    image = eim_testing::picture( sizeA, sizeA );
    return image;
}

// There and back, as cue images need it for each kernel.
static void FFT( benchmark::State& state )
{
    const eim_ComplexImage image = waves( int32( state.range( 0 ) ) );
    const egc_FFT2D fft;
    eim_ComplexImage spectrum, back;
    for( auto _ : state )
    {
        fft.forward( image, spectrum );
        fft.inverse( spectrum, back );
    }
}
static void FFT_OpenCV( benchmark::State& state )
{
    eim_ComplexImage image = waves( int32( state.range( 0 ) ) );
    const cv::Mat mat( image.height(), image.width(), CV_32FC2, image.data() );
    cv::setNumThreads( 1 );
    cv::Mat spectrum, back;
    for( auto _ : state )
    {
        cv::dft( mat, spectrum, cv::DFT_SCALE );
        cv::dft( spectrum, back, cv::DFT_INVERSE );
    }
}
BENCHMARK( FFT )->Arg( 16 )->Arg( 64 )->Arg( 128 )->Arg( 512 );
BENCHMARK( FFT_OpenCV )->Arg( 16 )->Arg( 64 )->Arg( 128 )->Arg( 512 );
