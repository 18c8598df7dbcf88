#include "vpi_CodedImage.h"

#include "eim_SegmLCByteImage.h"
#include "eim_Warp.h"
#include "vpi_Ellipse.h"

vpi_Planes::vpi_Planes( const eim_Image& imageA, bool allowColorA, const char* signatureA )
{
    y = ebs_as<eim_ByteImage>( &imageA );
    const auto* const image = ebs_as<eim_SegmLCByteImage>( &imageA );
    if( !image )
        return;
    y = image->yPlane();
    if( !allowColorA )
        return;
    uv = image->uvPlane();
    if( uv->width() != y->width() || uv->height() != y->height() )
        ert_raiseError( "%s:\nLuminance and crominance images differ in size.", signatureA );
    if( image->uvOffsetX() || image->uvOffsetY() )
        ert_raiseError( "%s:\nOffset between luminance and crominance image.", signatureA );
}

float vpi_contrast( const eim_ByteImage& imageA, int32 radiusA )
{
    const vpi_Ellipse ellipse( imageA, radiusA );
    uint64 sum = 0, squares = 0;
    int64 count = 0;
    for( int32 y = 0; y < imageA.height(); ++y )
    {
        int32 left = 0, right = imageA.width();
        while( left < right && ellipse.margin( left, y ) <= 0 )
            ++left;
        while( left < right && ellipse.margin( right - 1, y ) <= 0 )
            --right;
        const uint8* const row = imageA.row( y );
        for( int32 x = left; x < right; ++x )
        {
            sum += row[x];
            squares += uint64( row[x] * row[x] );
        }
        count += right - left;
    }
    if( !count )
        return 0;
    const double mean = double( sum ) / double( count );
    return float( std::sqrt( std::max( 0.0, double( squares ) / double( count ) - mean * mean ) ) );
}

void vpi_rescaleUV( eim_UVByteImage& imageA, const eim_UVByteImage& sourceA, float factorA, int32 widthA,
                    int32 heightA )
{
    eim_filterWarp( imageA, sourceA, ets_Float2DAlt().setScale( factorA, {} ), widthA, heightA, 3, true );
}
