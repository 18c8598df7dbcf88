/*
 * Measures the library beside OpenCV at three tasks: the jet at one point, the displacement
 * between two jets, and the responses of a whole picture. Preparations stand before the loop over
 * the state, so only the loop body is timed. OpenCV is held to one thread. The pairs do similar
 * work, not the same: their results are neither compared nor equal.
 */
#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/imgproc.hpp>
#undef int64
#undef uint64

#include "egc_APhSpcCueImg.h"
#include "egc_HomCueImg.h"
#include "egc_lib.h"
#include "egc_phaseDisp.h"
#include "egc_PyrCueImg.h"
#include "egc_testing.h"
#include "eim_testing.h"

// Built at the first call and then shared, so that all benchmarks use the same wavelets and none
// pays for building them in its loop.
static const egc_GaborParam& bank()
{
    static const egc_GaborParam gaborParam = egc_testing::bank();
    return gaborParam;
}

// The jet at a point, as trackers need it for each of theirs.
static void JetAtPoint( benchmark::State& state )
{
    egc_initLib();
    egc_APhSpcCueImg image;
    image.create( eim_testing::picture( 128, 128 ), bank() );
    float x = 0;
    // x alternates between 1 and 0, so no call asks for the same point as the one before it.
    for( auto _ : state )
        benchmark::DoNotOptimize( &image.cue( 40 + ( x = 1 - x ), 50 ) );
}
static void JetAtPoint_OpenCV( benchmark::State& state )
{
    cv::setNumThreads( 1 );
    eim_ByteImage picture = eim_testing::picture( 128, 128 );
    std::vector<cv::Mat> levels( 1, cv::Mat( 128, 128, CV_8U, picture.data() ) ), kernels;
    std::vector<int32> levelOf;
    for( int32 i = 0; i < 3; ++i )
    {
        // The new element has to be there before the references to its neighbours are taken, as
        // growing the vector may move them. The sides become 64, 32 and 16.
        levels.emplace_back();
        cv::resize( levels[i], levels[i + 1], cv::Size(), 0.5, 0.5, cv::INTER_AREA );
    }
    for( int32 i = 0; i < bank().size(); ++i )
    {
        egc_SpcKernel kernel;
        kernel.init( bank().kArr()[i], bank().sigma(), bank().precision(), 128, 3 );
        for( const eim_ShortImage* taps : { &kernel.real(), &kernel.imaginary() } )
        {
            // The matrix around the taps owns nothing and is cut to the columns before the
            // padding. The conversion makes a copy, which outlives the kernel, and gives the
            // floating-point type that filter2D needs.
            cv::Mat values;
            cv::Mat( taps->height(), taps->width(), CV_16S, const_cast<int16*>( taps->data() ) )
                .colRange( 0, kernel.side() )
                .convertTo( values, CV_32F );
            kernels.push_back( values );
            levelOf.push_back( kernel.shrinkCount() );
        }
    }
    cv::Mat response;
    for( auto _ : state )
        for( size_t i = 0; i < kernels.size(); ++i )
        {
            const int32 level = levelOf[i];
            // Only one pixel is filtered, yet OpenCV takes the pixels around such a cut-out from
            // the whole image. The point moves with the halvings: in the copy halved twice it is
            // 10, 12.
            cv::filter2D( levels[level]( cv::Rect( 40 >> level, 50 >> level, 1, 1 ) ), response, CV_32F, kernels[i] );
        }
}
BENCHMARK( JetAtPoint );
BENCHMARK( JetAtPoint_OpenCV );

// How far a point has moved, from the jets before and after.
static void Displacement( benchmark::State& state )
{
    egc_initLib();
    egc_APhSpcCueImg image;
    image.create( eim_testing::picture( 128, 128 ), bank() );
    // Both jets are copies made in advance, so the loop times the comparison alone.
    const egc_APhCue before = image.cue( 40, 50 ), after = image.cue( 41, 50 );
    ets_Float2DVec moved;
    for( auto _ : state )
        benchmark::DoNotOptimize( egc_phaseDisp( before.jet.data(), after.jet.data(), bank(), moved ) );
}
static void Displacement_OpenCV( benchmark::State& state )
{
    cv::setNumThreads( 1 );
    eim_FloatImage picture;
    picture = eim_testing::picture( 128, 128 );
    const cv::Mat all( 128, 128, CV_32F, picture.data() );
    // Windows of 16 pixels around the same two points, 40, 50 and 41, 50. They share the memory of
    // the picture, which must stay alive.
    const cv::Mat before = all( cv::Rect( 32, 42, 16, 16 ) ), after = all( cv::Rect( 33, 42, 16, 16 ) );
    for( auto _ : state )
        benchmark::DoNotOptimize( cv::phaseCorrelate( before, after ) );
}
BENCHMARK( Displacement );
BENCHMARK( Displacement_OpenCV );

// The jets of all pixels.
template<class Trf, class CueImage>
static void transformPicture( benchmark::State& state )
{
    egc_initLib();
    const eim_ByteImage picture = eim_testing::picture( int32( state.range( 0 ) ), int32( state.range( 0 ) ) );
    Trf trafo;
    trafo.setGaborParam( bank() );
    // Stands outside the loop, so every round after the first writes into an image that already
    // exists.
    CueImage image;
    for( auto _ : state )
        trafo.transform( picture, image );
}
static void AllJets( benchmark::State& state )
{
    transformPicture<egc_APhHomTrf, egc_APhHomCueImg>( state );
}
static void AllMagnitudes( benchmark::State& state )
{
    transformPicture<egc_AbsHomTrf, egc_AbsHomCueImg>( state );
}
static void AllResponses( benchmark::State& state )
{
    transformPicture<egc_APhPyrTrf, egc_APhPyrCueImg>( state );
}
static void AllJets_OpenCV( benchmark::State& state )
{
    cv::setNumThreads( 1 );
    eim_ByteImage picture = eim_testing::picture( int32( state.range( 0 ) ), int32( state.range( 0 ) ) );
    const cv::Mat image( picture.height(), picture.width(), CV_8U, picture.data() );
    std::vector<cv::Mat> kernels;
    // Two filters for each wavelet, a quarter wave apart, give the real and the imaginary part.
    // They run over the full picture, without halved copies.
    for( const ets_Float2DVec& k : bank().kArr() )
        for( const double phase : { 0.0, M_PI / 2 } )
        {
            // The width of the envelope equals the wave length, as for a sigma of 2 pi. A vector
            // of length 1 gives 6.28, so the side is 2 * 12 + 1 = 25.
            const double length = k.norm(), sigma = 2 * M_PI / length;
            const int32 side = 2 * int32( 2 * sigma ) + 1;
            kernels.push_back( cv::getGaborKernel( { side, side }, sigma, std::atan2( k.y, k.x ), 2 * M_PI / length, 1,
                                                   phase, CV_32F ) );
        }
    std::vector<cv::Mat> responses( kernels.size() );
    for( auto _ : state )
        for( size_t i = 0; i < kernels.size(); ++i )
            cv::filter2D( image, responses[i], CV_32F, kernels[i] );
}
// The argument is the side of the picture, so 512 means 16 times as many pixels as 128.
BENCHMARK( AllJets )->Arg( 128 )->Arg( 512 );
BENCHMARK( AllMagnitudes )->Arg( 512 );
BENCHMARK( AllResponses )->Arg( 512 );
BENCHMARK( AllJets_OpenCV )->Arg( 128 )->Arg( 512 );
