/*
 * Halves, doubles and stretches planes whose pixels are one byte or a pair of chrominance bytes.
 * The smooth variants treat one direction at a time: Line makes a row and a column look alike, so
 * one routine serves both, with an intermediate image between the two passes. perChannel applies
 * the same integer formula to either kind of pixel. The target is sized here, so callers need not
 * prepare it.
 */
#include "eim_PlaneSampling.h"

#include "eim_Sampling.hpp"

#include <functional>

// Applies an operation on bytes to each channel.
template<class Work, class... Pixels>
static uint8 perChannel( const Work& workA, uint8 firstA, Pixels... moreA )
{
    // The operations take int32, so sums of several bytes cannot overflow before the result is cut
    // back to a byte.
    return uint8( workA( firstA, moreA... ) );
}
template<class Work, class... Pixels>
static ebs_UVByte perChannel( const Work& workA, ebs_UVByte firstA, Pixels... moreA )
{
    return { uint8( workA( firstA.u, moreA.u... ) ), uint8( workA( firstA.v, moreA.v... ) ) };
}

// A row or a column of a plane.
template<class Pixel>
struct Line
{
    // The product is formed in 64 bits, as index times width can exceed an int32 in a large plane.
    Pixel& operator[]( int32 indexA ) const { return first[int64( indexA ) * step]; }
    Pixel* first;
    int32 step;
};
template<class Pixel>
static Line<Pixel> rowOf( const eim_TmplImage<Pixel>& imageA, int32 yA )
{
    // The cast lets one function serve for reading and for writing; a line may be written only if
    // its image is not really const.
    return { const_cast<Pixel*>( imageA.row( yA ) ), 1 };
}
template<class Pixel>
static Line<Pixel> columnOf( const eim_TmplImage<Pixel>& imageA, int32 xA )
{
    // Stepping by the width leads to the same column of the next row, as rows follow each other
    // without gaps.
    return { const_cast<Pixel*>( imageA.data() ) + xA, imageA.width() };
}

template<class Pixel>
static void halveSmoothly( Line<Pixel> inA, int32 sizeA, Line<Pixel> outA )
{
    // The last output is made separately because it lacks a right neighbour. With 5 inputs last is
    // 2: outputs 0 and 1 are made from inputs 0 to 2 and 2 to 4, and output 2 is input 4. The size
    // must be at least 1.
    const int32 last = ( sizeA + 1 ) / 2 - 1;
    for( int32 i = 0; i < last; ++i )
        outA[i] = perChannel( []( int32 a, int32 b, int32 c ) { return ( a + 2 * b + c ) >> 2; }, inA[2 * i],
                              inA[2 * i + 1], inA[2 * i + 2] );
    // For a final pair of 10 and 20 the value that follows is taken as 15, and the sum ( 10 + 5 +
    // 40 + 10 ) >> 2 gives 16.
    if( sizeA % 2 )
        outA[last] = inA[sizeA - 1];
    else // as if a value between the two followed
        outA[last] = perChannel( []( int32 a, int32 b ) { return ( a + ( a >> 1 ) + 2 * b + ( b >> 1 ) ) >> 2; },
                                 inA[sizeA - 2], inA[sizeA - 1] );
}

template<class Pixel>
static void doubleSmoothly( Line<Pixel> inA, int32 sizeA, Line<Pixel> outA )
{
    for( int32 i = 0; i < sizeA; ++i )
    {
        // Inputs go to the odd places and the means of neighbours between them: 10, 20 becomes 10,
        // 10, 15, 20. The first value has no left neighbour and is repeated.
        outA[2 * i + 1] = inA[i];
        outA[2 * i] = i ? perChannel( []( int32 a, int32 b ) { return ( a + b ) >> 1; }, inA[i - 1], inA[i] ) : inA[0];
    }
}

template<class Pixel>
static void halve( const eim_TmplImage<Pixel>& srcA, eim_TmplImage<Pixel>& dstA, bool isSmoothA )
{
    // Halves are rounded up, so a width of 5 gives 3.
    const int32 width = srcA.width(), height = srcA.height(), halfWidth = width - width / 2,
                halfHeight = height - height / 2;
    // An empty plane has no last pixel, which halveSmoothly would read.
    if( !srcA.size() )
        dstA.size( halfWidth, halfHeight );
    else if( isSmoothA )
    {
        // Already halved in width but still of full height, for the second pass.
        eim_TmplImage<Pixel> rows;
        rows.size( halfWidth, height );
        for( int32 y = 0; y < height; ++y )
            halveSmoothly( rowOf( srcA, y ), width, rowOf( rows, y ) );
        dstA.size( halfWidth, halfHeight );
        for( int32 x = 0; x < halfWidth; ++x )
            halveSmoothly( columnOf( rows, x ), height, columnOf( dstA, x ) );
    }
    else
    {
        // The target is sized before the source is read, so the two must be different images.
        dstA.size( halfWidth, halfHeight );
        for( int32 y = 0; y < halfHeight; ++y )
        {
            // With an odd height the last row is paired with itself.
            const Pixel *const upper = srcA.row( 2 * y ), *const lower = srcA.row( std::min( 2 * y + 1, height - 1 ) );
            for( int32 x = 0; x < halfWidth; ++x )
            {
                // In a width of 5 the last left is 4, and right is held at 4 too instead of
                // running into the next row.
                const int32 left = 2 * x, right = std::min( left + 1, width - 1 );
                dstA.row( y )[x] =
                    perChannel( []( int32 a, int32 b, int32 c, int32 d ) { return ( a + b + c + d ) >> 2; },
                                upper[left], upper[right], lower[left], lower[right] );
            }
        }
    }
}

void eim_halvePlane( const eim_TmplImage<uint8>& srcA, eim_TmplImage<uint8>& dstA, bool isSmoothA )
{
    halve( srcA, dstA, isSmoothA );
}

void eim_halvePlane( const eim_TmplImage<ebs_UVByte>& srcA, eim_TmplImage<ebs_UVByte>& dstA, bool isSmoothA )
{
    halve( srcA, dstA, isSmoothA );
}

void eim_doublePlane( const eim_TmplImage<ebs_UVByte>& srcA, eim_TmplImage<ebs_UVByte>& dstA, bool isSmoothA )
{
    const int32 width = srcA.width(), height = srcA.height();
    if( isSmoothA )
    {
        eim_TmplImage<ebs_UVByte> columns;
        columns.size( width, 2 * height );
        for( int32 x = 0; x < width; ++x )
            doubleSmoothly( columnOf( srcA, x ), height, columnOf( columns, x ) );
        dstA.size( 2 * width, 2 * height );
        for( int32 y = 0; y < 2 * height; ++y )
            doubleSmoothly( rowOf( columns, y ), width, rowOf( dstA, y ) );
    }
    else
    {
        dstA.size( 2 * width, 2 * height );
        for( int32 y = 0; y < 2 * height; ++y )
            for( int32 x = 0; x < 2 * width; ++x )
                dstA.row( y )[x] = srcA.row( y / 2 )[x / 2];
    }
}

void eim_stretchPlane( const eim_TmplImage<uint8>& srcA, eim_TmplImage<uint8>& dstA, int32 widthA, int32 heightA )
{
    dstA.size( widthA, heightA );
    eim_stretch( srcA, dstA, eim_SEGM_LC_BYTE_IMAGE );
}

void eim_stretchPlane( const eim_TmplImage<ebs_UVByte>& srcA, eim_TmplImage<ebs_UVByte>& dstA, int32 widthA,
                       int32 heightA )
{
    dstA.size( widthA, heightA );
    eim_TmplImage<uint8> channel, stretched;
    channel.size( srcA.width(), srcA.height() );
    // The stretching works on single bytes, so each channel is copied out, stretched and put back
    // in turn.
    for( uint8 ebs_UVByte::*const member : { &ebs_UVByte::u, &ebs_UVByte::v } )
    {
        std::transform( srcA.begin(), srcA.end(), channel.begin(), std::mem_fn( member ) );
        eim_stretchPlane( channel, stretched, widthA, heightA );
        // Both images have the same width and height, so one running index fits both.
        for( int32 i = 0; i < dstA.size(); ++i )
            dstA[i].*member = stretched[i];
    }
}
