#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/core.hpp>
#undef int64
#undef uint64

#include "eim_ByteImage.h"
#include "ets_FloatVec.h"
#include "vop_Fourier32ImgVecMap.h"
#include "vop_lib.h"

static eim_ByteImage picture()
{
    eim_ByteImage image( 32, 32 );
    for( int32 i = 0; i < image.size(); ++i )
        image[i] = uint8( i * 37 );
    return image;
}

static void Fourier32( benchmark::State& state )
{
    vop_initLib();
    vop_Fourier32ImgVecMap map;
    map.fromString( "vop_Fourier32ImgVecMap 1.00 f min = 0.2 f max = 1.5" );
    const eim_ByteImage image = picture();
    ets_FloatVec spectrum;
    for( auto _ : state )
        map.map( image, spectrum );
}
BENCHMARK( Fourier32 );

// The transform alone.
static void Fourier32_OpenCV( benchmark::State& state )
{
    cv::setNumThreads( 1 );
    const eim_ByteImage image = picture();
    const cv::Mat bytes( 32, 32, CV_8U, const_cast<uint8*>( image.row( 0 ) ) );
    cv::Mat floats, spectrum;
    for( auto _ : state )
    {
        bytes.convertTo( floats, CV_32F );
        cv::dft( floats, spectrum );
    }
}
BENCHMARK( Fourier32_OpenCV );
