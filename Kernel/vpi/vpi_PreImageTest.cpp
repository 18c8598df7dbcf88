/*
 * Sends a drawn picture through the chosen creator of pre-images and raises an error if it comes
 * back too different or in another size. After the large picture, tiny and empty ones are tried
 * for their size alone.
 */
#include "vpi_PreImageTest.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "eim_PreImage.h"
#include "eim_RGBByteImage.h"

static const char* const signature = "void vpi_PreImageTest::run() const";

void vpi_PreImageTest::fields( ebs_Fields& f )
{
    ebs_Test::fields( f );
    f.version( record(), 100 );
    f( "pre image creator = ", creatorE );
}

static eim_RGBByteImage picture()
{
    // The sine plus 1 runs from 0 to 2, so tones run from 0 to 240 and fit a byte.
    const auto tone = []( int32 productA )
    { return uint8( ebs_toInt32( ( std::sin( 0.001f * float( productA ) ) + 1 ) * 120 ) ); };
    eim_RGBByteImage image;
    image.size( 300, 256 );
    for( int32 y = 0; y < image.height(); ++y )
        for( int32 x = 0; x < image.width(); ++x )
            image.row( y )[x] = { tone( x * y ), tone( y * y ), tone( x * x ) };
    return image;
}

static double rmsDifference( const eim_RGBByteImage& image1A, const eim_RGBByteImage& image2A )
{
    const auto square = []( int32 value1A, int32 value2A ) { return ( value1A - value2A ) * ( value1A - value2A ); };
    double sum = 0;
    for( int32 i = 0; i < image1A.size(); ++i )
    {
        const ebs_RGBByte &pixel1 = image1A.data()[i], &pixel2 = image2A.data()[i];
        sum += square( pixel1.r, pixel2.r ) + square( pixel1.g, pixel2.g ) + square( pixel1.b, pixel2.b );
    }
    // Three channels for each pixel. The pictures must be of equal size and not empty, which holds
    // for the one call in run.
    return std::sqrt( sum / ( 3.0 * image1A.size() ) );
}

void vpi_PreImageTest::run() const
{
    const auto* const creator = creatorE.as<eim_PreImageCreator>();
    // Stops here when the reference is empty or holds another type, before the lambda uses the
    // pointer.
    if( !creator )
        ert_raiseError( "%s:\nmissing or incorrect pre image creator", signature );
    const auto restored = [creator]( const eim_RGBByteImage& imageA )
    {
        const eim_RGBByteImage image( creator->createPreImage( imageA ).object<eim_PreImage>() );
        if( image.width() != imageA.width() || image.height() != imageA.height() )
            ert_raiseError( "%s:\nsize mismatch", signature );
        return image;
    };

    eim_RGBByteImage image = picture();
    if( rmsDifference( image, restored( image ) ) > 20 )
        ert_raiseError( "%s:\nimages deviate significantly", signature );
    // The two low bits give the width and the next two the height, so all sizes from 0 x 0 to 3 x
    // 3 occur; 6 means 2 x 1.
    for( int32 i = 0; i < 16; ++i )
    {
        image.size( i & 3, i >> 2 & 3 );
        restored( image );
    }
}
