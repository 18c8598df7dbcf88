#include <benchmark/benchmark.h>

// OpenCV has its own types of these names.
#define int64 OpenCV_int64
#define uint64 OpenCV_uint64
#include <opencv2/imgproc.hpp>
#undef int64
#undef uint64

#include "eim_RGBByteImage.h"
#include "eim_testing.h"
#include "vtp_lib.h"
#include "vtp_Model.h"
#include "vtp_Renderer.h"
#include "vtp_testing.h"

// A picture on a sheet of 512 triangles, which is turned a little and fills the image, beside the same pixels warped.
template<class Image>
static void render( benchmark::State& state )
{
    vtp_initLib();
    const auto side = int32( state.range() );
    const vtp_Mesh sheet =
        vtp_testing::grid( 16, []( float xA, float yA ) { return ets_Float3DVec( 50 * xA, 37.5f * yA, 0 ); } );
    vtp_Model model;
    model.create( sheet, Image( eim_testing::picture( 800, 600 ) ), false, 1 );
    model.transform( ets_Float3DMat( 0.9f, 0.2f, 0, -0.2f, 0.9f, 0, 0, 0, 1 ) );
    model.translate( { -250, 0, 0 } );
    const vtp_Renderer renderer;
    Image image;
    for( auto _ : state )
        renderer.render( model, image, side, side );
}
static void warp( benchmark::State& state, int typeA )
{
    const auto side = int32( state.range() );
    const eim_ByteImage picture = eim_testing::picture( 800, 600 );
    cv::Mat source( 600, 800, CV_8UC1, const_cast<uint8*>( picture.data() ) ), image;
    cv::merge( std::vector<cv::Mat>( size_t( CV_MAT_CN( typeA ) ), source.clone() ), source );
    const cv::Mat alt = ( cv::Mat_<double>( 2, 3 ) << 0.9, 0.2, -250, -0.2, 0.9, 0 );
    cv::setNumThreads( 1 );
    for( auto _ : state )
        cv::warpAffine( source, image, alt, { side, side }, cv::INTER_LINEAR, cv::BORDER_REPLICATE );
}
static void Render( benchmark::State& state )
{
    render<eim_ByteImage>( state );
}
static void Render_OpenCV( benchmark::State& state )
{
    warp( state, CV_8UC1 );
}
static void RenderColor( benchmark::State& state )
{
    render<eim_RGBByteImage>( state );
}
static void RenderColor_OpenCV( benchmark::State& state )
{
    warp( state, CV_8UC3 );
}
BENCHMARK( Render )->Arg( 200 )->Arg( 400 );
BENCHMARK( Render_OpenCV )->Arg( 200 )->Arg( 400 );
BENCHMARK( RenderColor )->Arg( 200 )->Arg( 400 );
BENCHMARK( RenderColor_OpenCV )->Arg( 200 )->Arg( 400 );
