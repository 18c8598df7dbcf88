/*
 * Converts, paints, warps and stores images of 8 bit grey pixels. Foreign objects come in through
 * convert(), which hands bitmaps to the assignment below, and painting goes the other way through
 * a bitmap. write() and read() send picture formats through a bitmap too and leave the rest to the
 * base class. The image's own format is laid down in fields(), which stores the pixels plain or,
 * in binary data, as packed patches.
 */
#include "eim_ByteImage.h"

#include "egr_BitmapObj.h"
#include "egr_Graphics.h"
#include "eim_BitmapPixel.h"
#include "eim_NumberImage.hpp"
#include "eim_PatchCodec.h"
#include "eim_PreImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_ShortImage.h"

// The template bodies come from the .hpp, so these lines generate them once for users of the plain
// header.
template class eim_TypedImage<uint8>;
template class eim_NumberImage<uint8>;

const ebs_Names& ebs_names( eim_CompressionType )
{
    static const ebs_Names names(
        "ebs_String& operator<<( ebs_String& stringA, eim_CompressionType compressionTypeA ): undefined compression "
        "type",
        "const ebs_String& operator>>( const ebs_String& stringA, eim_CompressionType& compressionTypeA ): could not "
        "parse '%s'",
        { { eim_UNCOMPRESSED, "eim_UNCOMPRESSED" }, { eim_4x4_PATCH, "eim_4x4_PATCH" } } );
    return names;
}

ebs_String eim_string( eim_CompressionType typeA )
{
    return ebs_names( typeA ).name( typeA );
}

eim_ByteImage::eim_ByteImage( int32 widthA, int32 heightA, bool shrinkA )
{
    size( widthA, heightA );
    shrink( shrinkA );
}

bool eim_ByteImage::convert( const ebs_Object& objectA )
{
    // The special sources are tried first: of a segmented colour image only the luminance plane is
    // taken. What is left goes to the pre-image and then to the general conversion, and false
    // means that none of them took the object.
    if( const auto* const image = ebs_as<eim_SegmLCByteImage>( &objectA ) )
        *this = *image->yPlane();
    else if( const auto* const bitmap = ebs_as<egr_BitmapObj>( &objectA ) )
        *this = static_cast<const egr_Bitmap&>( *bitmap );
    else
        return eim_takePreImage( *this, objectA ) || convertImage( objectA );
    return true;
}

eim_ByteImage& eim_ByteImage::operator=( const egr_Bitmap& bitmapA )
{
    size( bitmapA.width(), bitmapA.height() );
    // Grey rows are copied whole, but only width() bytes of each, since bitmap rows may be padded.
    // Other pixel types are reduced to their luminance one by one.
    const bool isGray = bitmapA.pixelType() == egr_BYTE_GRAY;
    for( int32 y = 0; y < height(); ++y )
        if( isGray )
            std::copy_n( bitmapA.row( y ), width(), row( y ) );
        else
            for( int32 x = 0; x < width(); ++x )
                row( y )[x] = eim_bitmapPixel( bitmapA, x, y ).gray();
    return *this;
}

egr_Bitmap& eim_ByteImage::convertTo( egr_Bitmap& bitmapA ) const
{
    // Only the size is adapted. The bitmap keeps its pixel type, and that decides how the grey
    // values are written below.
    eim_fitBitmap( bitmapA, *this );
    const egr_PixelType type = bitmapA.pixelType();
    for( int32 y = 0; y < height(); ++y )
        if( type == egr_BYTE_GRAY )
            std::copy_n( row( y ), width(), bitmapA.row( y ) );
        else
            for( int32 x = 0; x < width(); ++x )
            {
                const uint8 gray = row( y )[x];
                // A bit mask gets the grey value itself; other types get it as red, green and blue
                // alike, with an alpha of 255.
                bitmapA.setPixel( x, y, type == egr_BIT_MASK ? gray : egr_compose( type, gray, gray, gray, 255 ) );
            }
    return bitmapA;
}

void eim_ByteImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    if( !size() )
        return;
    egr_Bitmap bitmap;
    // attach() wants a plain pointer, hence the cast. The bitmap is local, so it does not outlive
    // the pixels it is given.
    bitmap.attach( const_cast<uint8*>( data() ), egr_BYTE_GRAY, width(), height(), 0 );
    graphicsA.drawBitmap( xA, yA, width(), height(), bitmap, 0, 0, width(), height() );
}

void eim_ByteImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const
{
    if( !size() )
        return;
    // The scaled copy has the target size already, so the unscaled paint() can draw it.
    eim_ByteImage scaled;
    scaled.rescale( *this, widthA, heightA );
    scaled.paint( graphicsA, xA, yA );
}

// Spreads the values that valueA() takes from the pixels over 0 to 255.
template<class Pixel, class Value>
static void importRange( eim_ByteImage& imageA, const eim_TmplImage<Pixel>& sourceA, float minA, float maxA,
                         const Value& valueA )
{
    // With a range of 10 to 20 the scale is 25.5, and a value of 14 becomes ( 14 - 10 ) * 25.5 =
    // 102. The two limits must differ, since their difference is the divisor.
    const float scale = 255 / ( maxA - minA );
    imageA.size( sourceA.width(), sourceA.height() );
    std::transform( sourceA.begin(), sourceA.end(), imageA.begin(),
                    [&]( const Pixel& pixel ) { return eim_pixel<uint8>( ( valueA( pixel ) - minA ) * scale ); } );
}

eim_ByteImage& eim_ByteImage::import( const eim_Image& imageA, ebs_CmplConvType typeA, float minA, float maxA )
{
    const char* const signature =
        "eim_ByteImage& eim_ByteImage::import( const eim_Image& imageA, ebs_CmplConvType typeA, "
        "float minA, float maxA )";
    // The test relies on the order of the enumerators: each one from ebs_REAL to ebs_MAGNITUDE is
    // accepted.
    if( typeA < ebs_REAL || typeA > ebs_MAGNITUDE )
        ert_raiseError( "%s: wrong conversion type", signature );
    // Generic, because eim_visit() calls it with the image in its real type, complex or magnitude
    // with phase. eim_part() then picks the wanted part of each pixel. For images of other types
    // eim_visit() returns false.
    const auto import = [&]( const auto& sourceA )
    { importRange( *this, sourceA, minA, maxA, [typeA]( const auto& pixel ) { return eim_part( pixel, typeA ); } ); };
    if( !eim_visit( eim_PixelTypes<ebs_Complex, ebs_AbsPhase>(), imageA, import ) )
        ert_raiseError( "%s: only complex valued images allowed", signature );
    return *this;
}

eim_ByteImage& eim_ByteImage::import( const eim_ShortImage& imageA, float minA, float maxA )
{
    importRange( *this, imageA, minA, maxA, []( int16 pixel ) { return pixel; } );
    return *this;
}

void eim_ByteImage::warp( const eim_Image& imageA, const ets_Float2DAlt& altA, int32 widthA, int32 heightA )
{
    eim_warp( *this, imageA, altA, widthA, heightA );
}

void eim_ByteImage::warp( const eim_Image& imageA, const ets_VectorMap2D& mapA, int32 widthA, int32 heightA )
{
    eim_TmplImage<uint8> copy;
    // Fetched before size() changes this image, as imageA may be the same one. The copy has to
    // live as long as the source, which may refer to it.
    const eim_TmplImage<uint8>& source = eim_source( imageA, *this, copy );
    size( widthA, heightA );
    if( !source.size() )
    {
        // An empty source has no pixel to sample, so the result is an even mid grey.
        fill( 128 );
        return;
    }
    // Holds the source positions of one row and is reused for the next.
    ert_TmplArr<ets_Float2DVec> positions;
    positions.size( width() );
    for( int32 y = 0; y < height(); ++y )
    {
        // The map is applied to a whole row at once; positions[x] then says where in the source
        // pixel ( x, y ) comes from. Going from target to source sets each target pixel exactly
        // once and leaves no holes.
        mapA.applyRow( y, width(), positions.data() );
        for( int32 x = 0; x < width(); ++x )
            row( y )[x] = eim_pixelAt( source, positions[x].x, positions[x].y );
    }
}

esm_OutStream& eim_ByteImage::write( esm_OutStream& outA ) const
{
    return egr_isPictureType( outA.ioType() ) ? eim_writePicture( outA, *this, egr_BYTE_GRAY )
                                              : eim_Image::write( outA );
}

esm_InStream& eim_ByteImage::read( esm_InStream& inA )
{
    // Has to make the same choice as write(), or data would be read in the wrong format.
    return egr_isPictureType( inA.ioType() ) ? eim_readPicture( inA, *this ) : eim_Image::read( inA );
}

static int32 versionOf( ebs_Fields& f )
{
    // Legacy data of the first binary format starts with a bare 16 bit version, which is read
    // directly instead of through f.version().
    if( f.reading() && f.in().ioType() == esm_IO_BINARY_V1 && f.in().isLegacy() )
    {
        int16 version;
        f.in().read( version );
        return version;
    }
    return f.version( eim_ByteImage::record(), 101, ebs_NAMED );
}

// The packed form holds the sides in 16 bits.
static bool fitsPatches( const eim_ByteImage& imageA )
{
    // A side of 32767 still fits, one of 32768 does not.
    return std::max( imageA.width(), imageA.height() ) <= std::numeric_limits<int16>::max();
}

// The version comes first, as it tells whether a compression type follows. Text holds that type
// from version 101 on, but its pixels are never packed. Binary data holds a byte with the type and
// then the pixels in that form.
void eim_ByteImage::fields( ebs_Fields& f )
{
    const int32 version = versionOf( f );
    if( f.text() )
    {
        if( version > 100 )
            f( "compression type = ", compressionTypeE );
        pixels( f, false );
    }
    else if( !f.reading() )
    {
        // An image too large for the packed form is written plain, and the byte says so, while
        // compressionTypeE keeps its value. The byte must name the form really used, because
        // reading goes by it alone.
        const bool isPacked = compressionTypeE == eim_4x4_PATCH && fitsPatches( *this );
        f.out().write( uint8( isPacked ? eim_4x4_PATCH : eim_UNCOMPRESSED ) );
        if( isPacked )
            writeCompressed( f.out(), compressionTypeE );
        else
            pixels( f, false );
    }
    else
    {
        // Binary data up to version 100 has no type byte and goes straight to the plain pixels,
        // except in the first binary format, where the byte is read whatever the version.
        if( version > 100 || f.in().ioType() == esm_IO_BINARY_V1 )
        {
            uint8 type;
            f.in().read( type );
            ebs_names( compressionTypeE ).name( type ); // refuses others
            // Set before readCompressed(), which checks it. The image also keeps the type for
            // later: one read as plain is written as plain again.
            compressionTypeE = eim_CompressionType( type );
            if( type == eim_4x4_PATCH )
            {
                readCompressed( f.in() );
                return;
            }
        }
        pixels( f, false );
    }
}

esm_OutStream& eim_ByteImage::writeCompressed( esm_OutStream& outA, eim_CompressionType ) const
{
    if( compressionTypeE != eim_4x4_PATCH )
        ert_raiseError( "esm_OutStream& eim_ByteImage::writeCompressed( esm_OutStream& outA, eim_CompressionType "
                        "compressionTypeA ) const : unsupported compression type '%s'",
                        ebs_names( compressionTypeE ).name( compressionTypeE ) );
    if( !fitsPatches( *this ) )
        ert_raiseError( "esm_OutStream& eim_ByteImage::writeCompressed( esm_OutStream& outA, eim_CompressionType "
                        "compressionTypeA ) const : %i x %i pixels are too many",
                        width(), height() );
    // The check above makes these casts lossless. The order of width, height and packed bytes is
    // the one that readCompressed() expects.
    outA.write( int16( width() ) );
    outA.write( int16( height() ) );
    return eim_packPatches( *this ).writeElements( outA );
}

esm_InStream& eim_ByteImage::readCompressed( esm_InStream& inA )
{
    if( compressionTypeE != eim_4x4_PATCH )
        ert_raiseError(
            "esm_InStream& eim_ByteImage::readCompressed( esm_InStream& inA ): unsupported compression type "
            "'%s'",
            ebs_names( compressionTypeE ).name( compressionTypeE ) );
    int16 width, height;
    inA.read( width );
    inA.read( height );
    ebs_ByteArr bytes;
    bytes.readElements( inA );
    // Tested before size(), so that damaged data cannot ask for an image its bytes could never
    // fill. Negative sides are caught before patches are counted. Each patch takes at least 2
    // bytes, so 8 x 8 pixels, which make four patches, need 8 or more.
    if( width < 0 || height < 0 || eim_patchCount( width, height ) * 2 > bytes.size() )
        inA.parseError( "%i bytes cannot hold an image of %i x %i pixels", bytes.size(), width, height );
    size( width, height );
    // The image must have its final size here, as unpacking fills it in place. When this fails,
    // the former pixels are already gone.
    if( !eim_unpackPatches( bytes, *this ) )
        inA.parseError( "the compressed image is damaged" );
    return inA;
}
