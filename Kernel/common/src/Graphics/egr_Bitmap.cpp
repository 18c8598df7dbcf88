/*
 * Keeps the pixels of an image as an array of bytes together with a layout that tells how to find
 * them, converts between pixel types, and reads and writes several formats. Sizes are worked out
 * and checked in layout, which size, attach and fields go through before they rely on them.
 * Conversion and the text form work pixel by pixel through getPixel and setPixel. The text and
 * binary forms share fields for both directions, while TIFF, BMP, PGM and PPM go to classes of
 * their own.
 */
#include "egr_Bitmap.h"

#include "ebs_Elements.h"
#include "egr_PictureFiles.h"

static const ebs_ClassId& record()
{
    return ebs_classIdRecord( 0x2001 );
}

const ebs_ClassId& egr_Bitmap::classId() const
{
    return record();
}

egr_Bitmap& egr_Bitmap::operator=( const egr_Bitmap& bitmapA )
{
    ert_TmplArr<uint8>::operator=( bitmapA );
    layoutE = bitmapA.layoutE;
    return *this;
}

// Compares the bytes after the layouts, including those that pad the rows, so equal pixels with
// different padding make unequal bitmaps.
bool egr_Bitmap::operator==( const egr_Bitmap& bitmapA ) const
{
    return width() == bitmapA.width() && height() == bitmapA.height() && pixelType() == bitmapA.pixelType() &&
           alignmentExponent() == bitmapA.alignmentExponent() &&
           std::equal( begin(), end(), bitmapA.begin(), bitmapA.end() );
}

// Rounds each row up to a multiple of 2 to the power of the exponent, in bytes. Ten pixels of 1
// bit with exponent 2 have a unit of 32 bits: ( 10 + 31 ) / 32 = 1 unit, which is 4 bytes. If
// either side is negative, both become 0.
egr_Bitmap::Layout egr_Bitmap::layout( egr_PixelType pixelTypeA, int32 widthA, int32 heightA, int32 alignmentExponentA )
{
    if( alignmentExponentA < 0 || alignmentExponentA > 28 )
        ert_raiseError( "void egr_Bitmap::size( egr_PixelType, int32, int32, int32 ): the alignment exponent %i is not "
                        "in 0 to 28",
                        alignmentExponentA );
    const bool isValid = widthA >= 0 && heightA >= 0;
    const int32 width = isValid ? widthA : 0, height = isValid ? heightA : 0;
    const int32 bitsPerPixel = egr_bitsPerPixel( pixelTypeA );
    const int64 unit = 8LL << alignmentExponentA; // in bits
    // Counted in 64 bits, as a wide row could overflow 32 bits before checkedSize sees it.
    const int64 bytesPerRow = ( int64( width ) * bitsPerPixel + unit - 1 ) / unit * unit / 8;
    // At least one row is checked even when the height is 0, because bytesPerRow is cut to int32
    // below in that case too.
    checkedSize( bytesPerRow * std::max( height, 1 ) );
    return { width, height, pixelTypeA, alignmentExponentA, int32( bytesPerRow ), bitsPerPixel };
}

void egr_Bitmap::size( egr_PixelType pixelTypeA, int32 widthA, int32 heightA, int32 alignmentExponentA )
{
    // An illegal layout raises here, before the array changes, and layoutE follows only once the
    // array has its new size.
    const Layout wanted = layout( pixelTypeA, widthA, heightA, alignmentExponentA );
    size( wanted.bytes() );
    layoutE = wanted;
}

// The data must already have its rows padded as the exponent says: 5 pixels of 8 bits with
// exponent 2 take 8 bytes per row, not 5.
void egr_Bitmap::attach( void* dataA, egr_PixelType pixelTypeA, int32 widthA, int32 heightA, int32 alignmentExponentA )
{
    layoutE = layout( pixelTypeA, widthA, heightA, alignmentExponentA );
    borrowWritable( static_cast<uint8*>( dataA ), layoutE.bytes() );
}

// The coordinates are not checked here, so the caller has to keep them inside the bitmap.
uint32 egr_Bitmap::getPixel( int32 xA, int32 yA ) const
{
    switch( bitsPerPixel() )
    {
    case 1:
        // The leftmost pixel is the highest bit of its byte: x = 10 is in byte 1, shifted down by
        // 7 - 2 = 5.
        return row( yA )[xA >> 3] >> ( 7 - ( xA & 7 ) ) & 1;
    case 8:
        return row( yA )[xA];
    case 16:
        // Read as signed, so a set top bit also fills the upper half: 0x8000 comes out as
        // 0xFFFF8000. setPixel keeps the low 16 bits, which makes the way back exact.
        return uint32( row<int16>( yA )[xA] );
    default:
        return row<uint32>( yA )[xA];
    }
}

void egr_Bitmap::setPixel( int32 xA, int32 yA, uint32 valueA )
{
    switch( bitsPerPixel() )
    {
    case 1:
    {
        // The same bit order as in getPixel: x = 10 gives 0x80 >> 2 = 0x20 in byte 1. Any value
        // but 0 sets the bit, and the other seven pixels of the byte keep theirs.
        const int32 bit = 0x80 >> ( xA & 7 );
        uint8& byte = row( yA )[xA >> 3];
        byte = uint8( valueA ? byte | bit : byte & ~bit );
        break;
    }
    case 8:
        row( yA )[xA] = uint8( valueA );
        break;
    case 16:
        row<uint16>( yA )[xA] = uint16( valueA );
        break;
    default:
        row<uint32>( yA )[xA] = valueA;
    }
}

// Tells which conversions import carries out once a plain copy is ruled out. A 555 bitmap takes
// its own type alone, for a new alignment; 565 takes all but 555; egr_LONG_RGB takes every type.
// Other targets, such as egr_BYTE_GRAY, are refused even from their own type when the alignment
// differs.
static bool canImport( egr_PixelType fromA, egr_PixelType toA, bool alphaA )
{
    switch( toA )
    {
    case egr_BIT_MASK:
        return fromA == egr_BYTE_GRAY || fromA == egr_LONG_RGB || ( fromA == egr_LONG_ARGB && alphaA );
    case egr_SHORT_555_RGB:
        return fromA == egr_SHORT_555_RGB;
    case egr_SHORT_565_RGB:
        return fromA != egr_SHORT_555_RGB;
    default:
        return toA == egr_LONG_RGB;
    }
}

egr_Bitmap& egr_Bitmap::import( const egr_Bitmap& sourceA, egr_PixelType typeA, int32 alignmentExponentA, bool alphaA )
{
    const egr_PixelType from = sourceA.pixelType();
    if( from == typeA && sourceA.alignmentExponent() == alignmentExponentA )
        return *this = sourceA;
    // Resizing below would destroy the pixels still to be read, so a bitmap that imports itself
    // reads from a copy.
    if( &sourceA == this )
        return import( egr_Bitmap( sourceA ), typeA, alignmentExponentA, alphaA );
    if( !canImport( from, typeA, alphaA ) )
        ert_raiseNotImplementedError(
            "import( const egr_Bitmap&, egr_PixelType, int32, bool ): conversion of bitmap from "
            "type '%s' to '%s' not implemented",
            egr_string( from ).text(), egr_string( typeA ).text() );

    size( typeA, sourceA.width(), sourceA.height(), alignmentExponentA );
    const bool takesAlpha = from == egr_LONG_ARGB && alphaA;
    // Here the pixel value is taken over whole, without being split into colours; from ARGB to RGB
    // its alpha bits go along.
    const bool isCopied = from == typeA || ( from == egr_LONG_ARGB && typeA == egr_LONG_RGB && !alphaA );
    for( int32 y = 0; y < height(); ++y )
        for( int32 x = 0; x < width(); ++x )
        {
            const uint32 pixel = sourceA.getPixel( x, y );
            uint8 red, green, blue, alpha;
            egr_decompose( from, pixel, red, green, blue, alpha );
            // Alpha stands in for all three colours, which gives a gray of that strength or, in a
            // bit mask, a set bit wherever alpha is not 0.
            if( takesAlpha )
                red = green = blue = alpha;
            setPixel( x, y,
                      isCopied                ? pixel
                      : typeA == egr_BIT_MASK ? red | green | blue
                                              : egr_compose( typeA, red, green, blue, 0 ) );
        }
    return *this;
}

void egr_Bitmap::fields( ebs_Fields& f )
{
    // These copies serve both directions: written out as they are, or overwritten by what is read
    // and then checked before the bitmap changes.
    int32 width = this->width(), height = this->height(), alignmentExponent = this->alignmentExponent();
    egr_PixelType pixelType = this->pixelType();
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
    f( "width =              ", width );
    f( "height =             ", height );
    f( "pixel type =         ", pixelType );
    f( "alignment exponent = ", alignmentExponent );
    if( f.reading() )
    {
        // Has to come before layout, which would quietly turn negative sides into 0.
        f.check( width >= 0 && height >= 0 && alignmentExponent >= 0 && alignmentExponent <= 28,
                 "no bitmap has these sides or this alignment" );
        // The stream is asked about the amount of data before size takes memory for it, since a
        // damaged header may claim far more than follows. The pixel count is multiplied in 64
        // bits: 100000 by 100000 does not fit into 32.
        const int32 bytes = layout( pixelType, width, height, alignmentExponent ).bytes();
        f.text() ? f.in().allows( bytes ) : f.in().covers( bytes, 1 );
        f.in().covers( int64( width ) * height, 0 );
        // The text form holds no padding, so the zeros give it a fixed value, and bitmaps read
        // from the same text compare equal.
        size( pixelType, width, height, alignmentExponent );
        std::fill( begin(), end(), 0 ); // also what pads the rows
    }
    if( !f.text() )
    {
        // The binary form is the array as it stands, padding included, so its length depends on
        // the alignment.
        ebs_block( f, data(), size() );
        return;
    }
    f.word( "array =              " );
    const int32 rows = width > 0 ? height : 0; // damaged data may tell of billions without a pixel
    for( int32 y = 0; y < rows; ++y )
    {
        for( int32 x = 0; x < width; ++x )
        {
            // When reading, this value is a mere placeholder that f.value replaces before setPixel
            // stores it.
            uint32 pixel = getPixel( x, y );
            f.value( pixel );
            f.word( " " );
            if( f.reading() )
                setPixel( x, y, pixel );
        }
        f.line( "" );
    }
}

esm_OutStream& egr_Bitmap::write( esm_OutStream& outA ) const
{
    constexpr int32 lzwTiff = 9;
    // The switch runs on int32 so that lzwTiff, a plain number here, can be a case beside the
    // named types. Cases that raise have neither break nor return and rely on the raising
    // functions not coming back.
    switch( int32( outA.ioType() ) )
    {
    case esm_IO_ASCII:
    case esm_IO_BINARY:
    {
        ebs_Fields f( outA );
        const_cast<egr_Bitmap*>( this )->fields( f ); // which only changes what it reads
        return outA;
    }
    case esm_IO_TIFF:
        return writeTiff( outA, false );
    case esm_IO_BMP:
        egr_Bmp::write( outA, *this );
        return outA;
    case esm_IO_PGM:
        egr_Pgm::write( outA, *this );
        return outA;
    case esm_IO_PPM:
        egr_Ppm::write( outA, *this );
        return outA;
    case esm_IO_JPEG:
        return writeJpg( outA, 95 );
    case lzwTiff:
        esm_raiseError( "egr_Bitmap::write( esm_OutStream& outA ) const:\nCreation of LZW image types is diabled" );
    case esm_IO_GIF:
        ert_raiseNotImplementedError(
            "esm_OutStream& egr_Bitmap::write(esm_OutStream& outA ) const: GIF format is not supported yet " );
    case esm_IO_PNG:
        ert_raiseNotImplementedError(
            "esm_OutStream& egr_Bitmap::write(esm_OutStream& outA ) const: PNG format is not supported yet " );
    }
    esm_raiseError( "egr_Bitmap::write( esm_OutStream& outA ) const: unsupported io type" );
}

esm_OutStream& egr_Bitmap::writeTiff( esm_OutStream& outA, bool lzwCmprA ) const
{
    if( lzwCmprA )
        esm_raiseError( "esm_OutStream& egr_Bitmap::writeTiff( esm_OutStream& outA, bool lzwCmprA ) const:\n"
                        "Creation of LZW image types is diabled" );
    egr_Tiff::write( outA, *this );
    return outA;
}

esm_OutStream& egr_Bitmap::writeJpg( esm_OutStream&, int32 ) const
{
    ert_raiseNotImplementedError( "esm_OutStream& egr_Bitmap::writeJpg( esm_OutStream& outA, int32 qualityA ) const: "
                                  "not implemented for given io type" );
}

// The format name completes the io type in the message: "PGM" gives esm_IO_PGM.
static void checkDetected( bool isDetectedA, const char* formatA )
{
    if( !isDetectedA )
        ert_raiseNotImplementedError(
            "esm_InStream& egr_Bitmap::read( esm_InStream& inA ): not implemented for io type esm_IO_%s", formatA );
}

// Mirrors write: text and binary go through the same fields, so a change there affects both
// directions at once.
esm_InStream& egr_Bitmap::read( esm_InStream& inA )
{
    switch( int32( inA.ioType() ) )
    {
    case esm_IO_ASCII:
    case esm_IO_BINARY:
    {
        ebs_Fields f( inA );
        fields( f );
        return inA;
    }
    case esm_IO_TIFF:
        egr_Tiff::read( inA, *this );
        return inA;
    case esm_IO_BMP:
        egr_Bmp::read( inA, *this );
        return inA;
    case esm_IO_PGM:
        // PGM and PPM data must be recognised first; otherwise an error is raised before the
        // reader is given the bitmap. TIFF and BMP go straight to their readers.
        checkDetected( egr_Pgm::detect( inA ), "PGM" );
        egr_Pgm::read( inA, *this );
        return inA;
    case esm_IO_PPM:
        checkDetected( egr_Ppm::detect( inA ), "PPM" );
        egr_Ppm::read( inA, *this );
        return inA;
    case esm_IO_GIF:
        ert_raiseNotImplementedError(
            "esm_InStream& egr_Bitmap::read(  esm_InStream& inA ): not implemented for GIF format" );
    case esm_IO_PNG:
        ert_raiseNotImplementedError(
            "esm_InStream& egr_Bitmap::read( esm_InStream& inA ): not implemented for PNG format" );
    }
    ert_raiseNotImplementedError(
        "esm_InStream& egr_Bitmap::read(  esm_InStream& inA ): not implemented for given io type" );
}
