/*
 * Fills RGB images from other kinds of picture and hands them on to bitmaps, streams and the
 * screen, with clipped sums, rescaling and warping. Objects come in through convert(), which
 * handles two kinds by itself and passes the others to general helpers. Painting goes through
 * convertTo() and a temporary bitmap, and at another size through rescale() first. Rescaling and
 * warping run in the templates of eim_Sampling.hpp, but the stretching step is the eim_stretch()
 * defined here, which rounds in its own way.
 */
#include "eim_RGBByteImage.h"

#include "egr_BitmapObj.h"
#include "egr_Graphics.h"
#include "eim_BitmapPixel.h"
#include "eim_ColorModel.h"
#include "eim_PreImage.h"
#include "eim_Sampling.hpp"
#include "eim_SegmLCByteImage.h"

// Compiles the members of the template, whose bodies come in through eim_Sampling.hpp, for other
// units to link against.
template class eim_TypedImage<ebs_RGBByte>;

// The first way in that takes the object wins, and false means that none did. The cast of the
// bitmap object selects the assignment from egr_Bitmap below.
bool eim_RGBByteImage::convert( const ebs_Object& objectA )
{
    if( const auto* const image = ebs_as<eim_SegmLCByteImage>( &objectA ) )
    {
        size( image->width(), image->height() );
        for( int32 y = 0; y < height(); ++y )
            for( int32 x = 0; x < width(); ++x )
                row( y )[x] = eim_yuvToRGB( image->yPlane()->row( y )[x], image->uvAt( x, y ) );
    }
    else if( const auto* const bitmap = ebs_as<egr_BitmapObj>( &objectA ) )
        *this = static_cast<const egr_Bitmap&>( *bitmap );
    else
        return eim_takePreImage( *this, objectA ) || convertImage( objectA );
    return true;
}

eim_RGBByteImage& eim_RGBByteImage::operator=( const egr_Bitmap& bitmapA )
{
    size( bitmapA.width(), bitmapA.height() );
    for( int32 y = 0; y < height(); ++y )
        for( int32 x = 0; x < width(); ++x )
            row( y )[x] = eim_bitmapPixel( bitmapA, x, y );
    return *this;
}

egr_Bitmap& eim_RGBByteImage::convertTo( egr_Bitmap& bitmapA ) const
{
    eim_fitBitmap( bitmapA, *this );
    // Asked for after the fit, so that it is the type the bitmap has when its pixels are set.
    const egr_PixelType type = bitmapA.pixelType();
    if( type == egr_BIT_MASK )
        ert_raiseError( "egr_Bitmap& eim_RGBByteImage::convertTo( egr_Bitmap& bitmapA ) const: export of image to "
                        "pixeltype '%s' is not implemented",
                        egr_string( type ).text() );
    for( int32 y = 0; y < height(); ++y )
        for( int32 x = 0; x < width(); ++x )
        {
            const ebs_RGBByte& pixel = row( y )[x];
            bitmapA.setPixel(
                x, y, type == egr_BYTE_GRAY ? pixel.gray() : egr_compose( type, pixel.r, pixel.g, pixel.b, 0 ) );
        }
    return bitmapA;
}

esm_OutStream& eim_RGBByteImage::write( esm_OutStream& outA ) const
{
    return egr_isPictureType( outA.ioType() ) ? eim_writePicture( outA, *this, egr_LONG_RGB )
                                              : eim_Image::write( outA );
}

esm_InStream& eim_RGBByteImage::read( esm_InStream& inA )
{
    return egr_isPictureType( inA.ioType() ) ? eim_readPicture( inA, *this ) : eim_Image::read( inA );
}

void eim_RGBByteImage::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    pixels( f, true );
}

eim_Image& eim_RGBByteImage::operator+=( const eim_Image& imageA )
{
    // Channels are added as int and clipped afterwards, so 200 + 100 = 300 becomes 255 instead of
    // wrapping round to 44.
    const auto sum = []( const ebs_RGBByte& a, const ebs_RGBByte& b ) -> ebs_RGBByte {
        return { eim_clipByte( a.r + b.r ), eim_clipByte( a.g + b.g ), eim_clipByte( a.b + b.b ) };
    };
    // False stands for an operand that eim_combine() does not take, such as a grey image; it is
    // not converted to colour first.
    if( !eim_combine( *this, imageA, "operator+=", sum ) )
        ert_raiseError( "eim_Image& eim_RGBByteImage::operator+=( const eim_Image& imageA ): attempt to add an "
                        "unhandled type" );
    return *this;
}

eim_Image& eim_RGBByteImage::operator-=( const eim_Image& imageA )
{
    // The int difference may be negative before it is clipped: 200 - 201 gives 0.
    const auto difference = []( const ebs_RGBByte& a, const ebs_RGBByte& b ) -> ebs_RGBByte {
        return { eim_clipByte( a.r - b.r ), eim_clipByte( a.g - b.g ), eim_clipByte( a.b - b.b ) };
    };
    if( !eim_combine( *this, imageA, "operator-=", difference ) )
        ert_raiseError( "eim_Image& eim_RGBByteImage::operator-=( const eim_Image& imageA ): attempt to subtract an "
                        "unhandled type" );
    return *this;
}

void eim_RGBByteImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    if( !size() )
        return;
    egr_Bitmap bitmap;
    convertTo( bitmap );
    graphicsA.drawBitmap( xA, yA, width(), height(), bitmap, 0, 0, width(), height() );
}

void eim_RGBByteImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const
{
    if( !size() )
        return;
    // A width or height of 0 or less leaves this image empty, and its paint() then draws nothing.
    eim_RGBByteImage scaled;
    scaled.rescale( *this, widthA, heightA );
    scaled.paint( graphicsA, xA, yA );
}

// Each product is cut by itself, so a stretched white can lose a level.
static uint8 mixed( uint8 firstA, uint8 secondA, float weightA )
{
    // With a weight of 0.5, two pixels of 255 give 127 + 127 = 254.
    return eim_clipByte( int32( ( 1 - weightA ) * firstA ) + int32( weightA * secondA ) );
}

static ebs_RGBByte mixed( const ebs_RGBByte& firstA, const ebs_RGBByte& secondA, float weightA )
{
    return { mixed( firstA.r, secondA.r, weightA ), mixed( firstA.g, secondA.g, weightA ),
             mixed( firstA.b, secondA.b, weightA ) };
}

static uint8 blended( uint8 topA, uint8 bottomA, float weightA )
{
    // Here the sum is cut once, not each product, so two rows of 255 at a weight of 0.5 stay 255.
    return eim_clipByte( int32( weightA * bottomA + ( 1 - weightA ) * topA ) );
}

// Being a plain function for these very pixels, it is preferred to the template of the same name
// when eim_rescale() is compiled for them. Each result pixel is mixed along the columns in two
// source rows, and the two outcomes are then blended. Both steps end in whole bytes, so their
// order and their cuts show in the result.
static void eim_stretch( const eim_TmplImage<ebs_RGBByte>& imageA, eim_TmplImage<ebs_RGBByte>& outA )
{
    const eim_Stretch columns( imageA.width(), outA.width(), eim_RGB_BYTE_IMAGE );
    const eim_Stretch rows( imageA.height(), outA.height(), eim_RGB_BYTE_IMAGE );
    for( int32 y = 0; y < outA.height(); ++y )
    {
        // Both rows exist for every y: eim_Stretch keeps firsts plus next at or below the last
        // row, and for a source of one row both pointers are that row.
        const ebs_RGBByte* const upper = imageA.row( rows.firsts[y] );
        const ebs_RGBByte* const lower = imageA.row( rows.firsts[y] + rows.next );
        const float weight = rows.weights[y];
        for( int32 x = 0; x < outA.width(); ++x )
        {
            const int32 first = columns.firsts[x], second = first + columns.next;
            const ebs_RGBByte top = mixed( upper[first], upper[second], columns.weights[x] );
            const ebs_RGBByte bottom = mixed( lower[first], lower[second], columns.weights[x] );
            outA.row( y )[x] = { blended( top.r, bottom.r, weight ), blended( top.g, bottom.g, weight ),
                                 blended( top.b, bottom.b, weight ) };
        }
    }
}

ets_IntRect eim_RGBByteImage::rescale( const eim_Image& imageA, int32 widthA, int32 heightA )
{
    return rescale( imageA, imageA.rect(), widthA, heightA );
}

ets_IntRect eim_RGBByteImage::rescale( const eim_Image& imageA, const ets_IntRect& sectionA, int32 widthA,
                                       int32 heightA )
{
    // Stretching divides by the source size, so empty sources, sections and targets are kept away
    // from it. They end in an empty image, and the section comes back unchanged.
    if( sectionA.width() > 0 && sectionA.height() > 0 && imageA.size() && widthA > 0 && heightA > 0 )
        return eim_rescale( *this, imageA, sectionA, widthA, heightA );
    size( 0, 0 );
    return sectionA;
}

void eim_RGBByteImage::warp( const eim_Image& imageA, const ets_Float2DAlt& altA, int32 widthA, int32 heightA )
{
    eim_warp( *this, imageA, altA, widthA, heightA );
}
