/*
 * Equalizes the histogram of a byte image. The process methods copy the input to bytes, count the
 * values in the whole image, a rectangle or a polygon, and send the pixels through a table of
 * cumulative shares. A part only decides how values are mapped; the mapping itself applies to the
 * whole image. Working on a copy lets input and output be the same image.
 */
#include "eim_HistEqualization.h"

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "ets_FloatPolygon.h"

void eim_HistEqualization::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
}

bool eim_HistEqualization::isSupported( const ebs_ClassId& inClassIdA, const ebs_ClassId& outClassIdA ) const
{
    return inClassIdA.isKindOf( eim_ByteImage::record() ) && outClassIdA.isKindOf( eim_ByteImage::record() );
}

struct Histogram
{
    void count( const uint8* beginA, const uint8* endA )
    {
        for( const uint8* pixel = beginA; pixel < endA; ++pixel )
            ++counts[*pixel];
    }
    // Maps each value to how many pixels don't exceed it.
    void equalize( eim_ByteImage& imageA ) const
    {
        int64 total = 0, sum = 0;
        for( const int64 count : counts )
            total += count;
        uint8 table[256];
        // The running sum includes i itself. With one pixel of 0 and one of 200, values 0 to 199
        // become 255 * 1 / 2 = 127 and those from 200 up become 255. The divisor is at least 1
        // because an image without pixels has a total of 0.
        for( int32 i = 0; i < 256; ++i )
            table[i] = uint8( 255 * ( sum += counts[i] ) / std::max( total, 1LL ) );
        for( uint8& pixel : imageA )
            pixel = table[pixel];
    }
    int64 counts[256] = {};
};

void eim_HistEqualization::process( const eim_Image& inImageA, eim_Image& outImageA ) const
{
    eim_ByteImage image( inImageA );
    Histogram histogram;
    histogram.count( image.begin(), image.end() );
    histogram.equalize( image );
    outImageA = image;
}

static ets_IntRect limited( const ets_IntRect& rectA, const eim_Image& imageA )
{
    // Ends are exclusive, so an end at the size or beyond becomes size - 1: of 3 columns, 0 to 3
    // becomes 0 to 2, which counts columns 0 and 1.
    const auto end = []( int32 endA, int32 sizeA ) { return endA < sizeA ? endA : sizeA - 1; };
    return { std::max( rectA.vecMin.x, 0 ), std::max( rectA.vecMin.y, 0 ), end( rectA.vecMax.x, imageA.width() ),
             end( rectA.vecMax.y, imageA.height() ) };
}

void eim_HistEqualization::process( const eim_Image& inImageA, const ets_IntRect& rectA, eim_Image& outImageA ) const
{
    eim_ByteImage image( inImageA );
    const ets_IntRect rect = limited( rectA, image );
    // A rectangle outside the image gets a negative size when limited: columns 5 to 9 in an image
    // of 3 become 5 to 2.
    if( rectA.isEmpty() || rect.width() <= 0 || rect.height() <= 0 )
    {
        outImageA = inImageA;
        return;
    }
    Histogram histogram;
    for( int32 y = rect.vecMin.y; y < rect.vecMax.y; ++y )
        histogram.count( image.row( y ) + rect.vecMin.x, image.row( y ) + rect.vecMax.x );
    histogram.equalize( image );
    outImageA = image;
}

void eim_HistEqualization::process( const eim_Image& inImageA, const ets_FloatPolygon& polygonA,
                                    eim_Image& outImageA ) const
{
    if( polygonA.area() == 0 )
    {
        outImageA = inImageA;
        return;
    }
    eim_ByteImage image( inImageA );
    const ets_IntRect rect = limited( ets_IntRect( polygonA.boundingRect() ), image );
    Histogram histogram;
    // A row can cross the polygon in several stretches, each with an exclusive end as count
    // expects.
    for( int32 y = rect.vecMin.y; y < rect.vecMax.y; ++y )
        for( const auto& columns : polygonA.columnsInside( y, rect.vecMin.x, rect.vecMax.x ) )
            histogram.count( image.row( y ) + columns.first, image.row( y ) + columns.second );
    histogram.equalize( image );
    outImageA = image;
}
