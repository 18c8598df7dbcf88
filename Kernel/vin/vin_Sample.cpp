/*
 * Turns grey pixels into what a network takes in, as floats or as int8 numbers. Both forms of
 * vin_cut() end in vin_fromGrey(), which fills a window whose size the caller has set. Windows of
 * whole pixels inside the image are read from it directly. Others go through a grey image in
 * between, which is filled beyond the border or warped.
 */
#include "vin_Sample.h"

#include "eim_ByteImage.h"
#include "eim_Warp.h"

void vin_fromGrey( const uint8* pixelsA, int32 strideA, vin_Image& windowA )
{
    const auto scaled = []( uint8 pixelA )
    { return float( pixelA - 128 ) * 0.0078f; }; // models were trained with this instead of 1 / 128
    for( int32 y = 0; y < windowA.height(); ++y, pixelsA += strideA )
        std::transform( pixelsA, pixelsA + windowA.width(), windowA.row( y ), scaled );
}
void vin_fromGrey( const uint8* pixelsA, int32 strideA, vin_Int8Image& windowA )
{
    // Pixel 0 becomes -128 and 255 becomes 127, so the whole range fits into int8. The exponent
    // makes that -1 to 127 / 128.
    windowA.exp( -7 );
    for( int32 y = 0; y < windowA.height(); ++y, pixelsA += strideA )
        std::transform( pixelsA, pixelsA + windowA.width(), windowA.row( y ),
                        []( uint8 pixelA ) { return int8( pixelA - 128 ); } );
}

static bool contains( const eim_ByteImage& imageA, const vin_Offset& cornerA, const vin_ImageSize& sizeA )
{
    return vin_ImageSize( imageA.width(), imageA.height() ).fits( cornerA, sizeA );
}

template<class Image>
void vin_cut( const eim_ByteImage& imageA, int32 xA, int32 yA, Image& windowA )
{
    const int32 width = windowA.width(), height = windowA.height();
    if( contains( imageA, { xA, yA }, { width, height } ) )
    {
        vin_fromGrey( imageA.row( yA ) + xA, imageA.width(), windowA );
        return;
    }
    eim_ByteImage grey( width, height );
    // There is no border pixel to repeat, so the network gets 128, which is 0 to it.
    if( imageA.size() == 0 )
        std::fill( grey.begin(), grey.end(), uint8( 128 ) );
    else
    {
        // A window wholly outside sees border pixels however far away it is, so moving it closer
        // changes nothing and keeps x + width from overflowing. With width 4, -1000 becomes -4.
        const int32 x = std::clamp( xA, -width, imageA.width() ), y = std::clamp( yA, -height, imageA.height() );
        grey.copy( imageA, { x, y, x + width, y + height } );
    }
    vin_fromGrey( grey.data(), width, windowA );
}

template<class Image>
ets_Float2DVec vin_cut( const eim_ByteImage& imageA, const vlf_WayPoint& wayPointA, bool isWarpedA, Image& windowA )
{
    const vin_ImageSize size( windowA.width(), windowA.height() );
    const ets_Float2DVec middle( 0.5f * float( size.w ), 0.5f * float( size.h ) );
    const vin_Offset corner( ebs_round( wayPointA.pos.x - 0.5 * size.w ), ebs_round( wayPointA.pos.y - 0.5 * size.h ) );
    if( !isWarpedA && contains( imageA, corner, size ) )
    {
        vin_cut( imageA, corner.x, corner.y, windowA );
        return { float( corner.x ) + middle.x, float( corner.y ) + middle.y };
    }
    ets_Float2DMat mat( 1, 0, 0, 1 );
    // Undoes the roll and the scale of the face. lScale is a decimal logarithm: at 0.301 the
    // factor is about 0.5, and a face of double size shrinks to the normal one.
    if( isWarpedA )
        mat.setRotation( -wayPointA.roll * M_PI / 180 ) *= float( std::pow( 10.0, -wayPointA.lScale ) );
    eim_ByteImage sample;
    // The shift takes the way point exactly to the middle of the window, so the place returned
    // needs no rounding.
    eim_filterWarp( sample, imageA, { ets_float2DVecDiff( middle, mat.apply( wayPointA.pos ) ), mat }, size.w, size.h,
                    2, true );
    vin_fromGrey( sample.data(), size.w, windowA );
    return wayPointA.pos;
}

// The templates are defined here, so another kind of image needs its own lines to link.
template void vin_cut( const eim_ByteImage&, int32, int32, vin_Image& );
template void vin_cut( const eim_ByteImage&, int32, int32, vin_Int8Image& );
template ets_Float2DVec vin_cut( const eim_ByteImage&, const vlf_WayPoint&, bool, vin_Image& );
template ets_Float2DVec vin_cut( const eim_ByteImage&, const vlf_WayPoint&, bool, vin_Int8Image& );
