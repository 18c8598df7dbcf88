/*
 * Reads and writes binary PGM and PPM files with one set of functions, driven by a Format that
 * tells the two apart. Reading checks the magic, takes three numbers from the header, makes sure
 * that the stream can hold the picture and only then sizes the bitmap. Grey rows go straight
 * between stream and bitmap, while coloured ones pass through a buffer of three bytes per pixel.
 * The public members pick the format, and the writing ones refuse bitmaps of another pixel type
 * first.
 */
#include "egr_Bitmap.h"
#include "egr_PictureFiles.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <limits>
#include <vector>

// PGM and PPM: a header of text, then a byte or three for each pixel.
namespace
{

struct Format
{
    const char* name;
    // Called when an error message needs the class name.
    const ebs_ClassId& ( *classId )();
    char digit; // behind the P at the beginning
    egr_PixelType pixelType;
    int32 channels;
};
const Format pgm = { "PGM", egr_Pgm::classId, '5', egr_BYTE_GRAY, 1 };
const Format ppm = { "PPM", egr_Ppm::classId, '6', egr_LONG_RGB, 3 };

// Reads one number of the header and leaves the byte that ends it in the stream, which lets read
// treat the line end before the pixels itself. A blank ends the number once it has a digit;
// comments are skipped.
int32 readNumber( esm_InStream& inA, const Format& formatA )
{
    inA.skipWhite();
    // Wider than the result, so that the next digit cannot overflow before the value is cut to the
    // greatest int32: 99999999999 becomes 2147483647.
    int64 number = 0;
    for( int32 digits = 0;; )
    {
        const uint8 byte = inA.peek();
        if( byte <= ' ' && digits )
            return int32( number );
        if( byte == '#' )
            inA.skipTo( '\n' );
        else if( byte >= '0' && byte <= '9' && ++digits < 1024 )
            number = std::min<int64>( 10 * number + inA.get() - '0', std::numeric_limits<int32>::max() );
        else
            ert_raiseNotImplementedError( "esm_InStream& %s::read( esm_InStream& inA, egr_Bitmap& bitmapA ) const ): "
                                          "Corrupt %s header",
                                          formatA.classId().name(), formatA.name );
    }
}

// Peeks, so that read or another format can still take the same bytes. Clearing bit 0x20 lets a
// small p pass for P.
bool detect( esm_InStream& inA, const Format& formatA )
{
    char magic[2] = {};
    inA.peekRaw( magic, 1, 2 );
    return ( magic[0] & ~0x20 ) == 'P' && magic[1] == formatA.digit;
}

void read( esm_InStream& inA, egr_Bitmap& bitmapA, const Format& formatA )
{
    if( !detect( inA, formatA ) )
        ert_raiseNotImplementedError( "esm_InStream& %s::read( esm_InStream& inA, egr_Bitmap& bitmapA ) const ): This "
                                      "is not a binary %s file",
                                      formatA.classId().name(), formatA.name );
    // The two bytes of the magic, which detect has left in the stream.
    inA.get();
    inA.get();
    const int32 width = readNumber( inA, formatA ), height = readNumber( inA, formatA );
    readNumber( inA, formatA ); // the greatest value; samples are bytes
    // A single byte separates the header from the pixels, or two if the line ends with a carriage
    // return and a line feed.
    if( inA.get() == '\r' )
        inA.get();

    const int64 rowSize = int64( width ) * formatA.channels;
    // Has to come before the bitmap is sized, or a few bytes of header could ask for a huge one.
    // The minimum of 1 keeps a width of 0 from letting any height through.
    inA.covers( height, std::max<int64>( rowSize, 1 ) );
    bitmapA.size( formatA.pixelType, width, height, 2 );
    std::fill( bitmapA.begin(), bitmapA.end(), 0 ); // also what pads the rows
    std::vector<uint8> row( rowSize );
    for( int32 y = 0; y < height; ++y )
    {
        // Grey rows are read in place; coloured ones are packed into 0x00RRGGBB below.
        uint8* const data = formatA.channels == 1 ? bitmapA.row( y ) : row.data();
        if( inA.readBytes( data, rowSize ) != rowSize )
            inA.parseError( "the picture ends early" );
        for( int32 x = 0; formatA.channels == 3 && x < width; ++x )
            bitmapA.row<uint32>( y )[x] = data[3 * x] << 16 | data[3 * x + 1] << 8 | data[3 * x + 2];
    }
}

void write( esm_OutStream& outA, const egr_Bitmap& bitmapA, const Format& formatA )
{
    const int32 width = bitmapA.width(), height = bitmapA.height();
    // The second line is an empty comment. A grey bitmap of 3 x 2 begins with P5, #, 3 2 and 255
    // on lines of their own.
    outA.write( ebs_String( "P%c\n#\n%d %d\n255\n", formatA.digit, width, height ).text() );
    std::vector<uint8> row( int64( width ) * formatA.channels );
    for( int32 y = 0; y < height; ++y )
    {
        for( int32 x = 0; formatA.channels == 3 && x < width; ++x )
            for( int32 channel = 0; channel < 3; ++channel )
                row[3 * x + channel] = uint8( bitmapA.row<uint32>( y )[x] >> ( 16 - 8 * channel ) );
        // The length is that of the pixels alone, so the bytes that pad a bitmap's row stay out of
        // the file.
        outA.writeBytes( formatA.channels == 1 ? bitmapA.row( y ) : row.data(), int64( row.size() ) );
    }
}

[[noreturn]] void refuseBitmap( const ebs_ClassId& classIdA, const char* fileA, int32 lineA, const char* messageA )
{
    ert_raiseError( "Function: esm_OutStream& %s::write( esm_OutStream& outA, const egr_Bitmap& bitmapA ) const\n"
                    "File    : Kernel/common/src/Graphics/%s\nLine    : %d\nMessage : ERROR.%s\n",
                    classIdA.name(), fileA, lineA, messageA );
}

} // namespace

const ebs_ClassId& egr_Pgm::classId()
{
    return ebs_classIdRecord( 0x2007 );
}

const ebs_ClassId& egr_Ppm::classId()
{
    return ebs_classIdRecord( 0x2009 );
}

bool egr_Pgm::detect( esm_InStream& inA )
{
    // The colons are needed: inside the member, the plain name would find the member itself and
    // not the function above.
    return ::detect( inA, pgm );
}

bool egr_Ppm::detect( esm_InStream& inA )
{
    return ::detect( inA, ppm );
}

void egr_Pgm::read( esm_InStream& inA, egr_Bitmap& bitmapA )
{
    ::read( inA, bitmapA, pgm );
}

void egr_Ppm::read( esm_InStream& inA, egr_Bitmap& bitmapA )
{
    ::read( inA, bitmapA, ppm );
}

void egr_Pgm::write( esm_OutStream& outA, const egr_Bitmap& bitmapA )
{
    if( bitmapA.pixelType() != egr_BYTE_GRAY )
        refuseBitmap( classId(), "Pgm", 250, "Attempting to write non-greyscale bitmap" );
    ::write( outA, bitmapA, pgm );
}

void egr_Ppm::write( esm_OutStream& outA, const egr_Bitmap& bitmapA )
{
    if( bitmapA.pixelType() != egr_LONG_RGB )
        refuseBitmap( classId(), "Ppm", 249, "Attempting to write improper bitmap" );
    ::write( outA, bitmapA, ppm );
}
