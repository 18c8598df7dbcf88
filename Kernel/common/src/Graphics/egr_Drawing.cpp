/*
 * Draws shapes and other bitmaps into a bitmap. The shape methods first ask canDraw and then break
 * their figure into horizontal spans, and drawSpan alone cuts these off at the borders and sets
 * the pixels. Rectangles of bitmaps are cut by within and then copied as bytes, stretched by
 * nearest pixels or blended, depending on sizes and types. Sums of coordinates are made in 64
 * bits, so that positions near the limits of int32 do not wrap round into the picture.
 */
#include "ebs_Number.h"
#include "egr_Bitmap.h"
#include "ets_IntRect.h"

#include <cstring>
#include <vector>

// A bitmap that was never sized has 0 bits per pixel and is refused with the same warning.
// drawBitmap and drawBitmapSmooth do not ask, as they can write single bits.
bool egr_Bitmap::canDraw( const char* functionA, const char* verbA ) const
{
    const bool canDraw = bitsPerPixel() >= 8;
    if( !canDraw )
        ert_printMessage( "void egr_Bitmap::%s: %s on %i bit bitmaps not supported", functionA, verbA, bitsPerPixel() );
    return canDraw;
}

// Both ends belong to the span, and an end before the start draws nothing. Callers rely on this
// for empty widths and for positions outside the bitmap.
void egr_Bitmap::drawSpan( int64 firstA, int64 lastA, int64 yA, uint32 fillA )
{
    if( yA < 0 || yA >= height() )
        return;
    const int64 last = std::min<int64>( lastA, width() - 1 );
    // The casts lose nothing, since x and y lie within the bitmap by now.
    for( int64 x = std::max<int64>( firstA, 0 ); x <= last; ++x )
        setPixel( int32( x ), int32( yA ), fillA );
}

void egr_Bitmap::drawPixel( int32 xA, int32 yA, uint32 fillA )
{
    if( canDraw( "drawPixel( int32 xA, int32 yA )" ) )
        drawSpan( xA, xA, yA, fillA );
}

void egr_Bitmap::drawLine( int32 x1A, int32 y1A, int32 x2A, int32 y2A, uint32 fillA )
{
    if( !canDraw( "drawLine( int32 x1A, int32 y1A, int32 x2A, int32 y2A, uint32 fillA )" ) )
        return;
    // Afterwards dx + dy is not negative, so the larger of the two is not negative either and is
    // at least as long as the other. The loop can thus always count upwards, and the slope stays
    // between -1 and 1.
    if( int64( x1A ) + y1A > int64( x2A ) + y2A )
    {
        std::swap( x1A, x2A );
        std::swap( y1A, y2A );
    }
    const int64 dx = int64( x2A ) - x1A, dy = int64( y2A ) - y1A;
    // Level lines run from left to right after the swap. A line of a single point ends here too,
    // which keeps the division below from having a zero divisor.
    if( dy == 0 )
    {
        drawSpan( x1A, x2A, y1A, fillA );
        return;
    }
    // Along the longer axis, pixel by pixel; the other coordinate is rounded.
    const bool isSteep = dx < dy;
    const int64 from = isSteep ? y1A : x1A, to = isSteep ? y2A : x2A;
    const float slope = isSteep ? float( dx ) / float( dy ) : float( dy ) / float( dx );
    // What lies before the bitmap is skipped in one step, with the other coordinate moved along by
    // the slope, so a distant start costs no time.
    const int64 start = std::max<int64>( from, 0 );
    float across = float( isSteep ? x1A : y1A ) + slope * float( start - from );
    for( int64 along = start; along <= std::min<int64>( to, ( isSteep ? height() : width() ) - 1 ); ++along )
    {
        const int32 other = ebs_round( across );
        // The loop limits only the longer axis; drawSpan drops the pixels whose other coordinate
        // is outside.
        isSteep ? drawSpan( other, other, along, fillA ) : drawSpan( along, along, other, fillA );
        across += slope;
    }
}

void egr_Bitmap::fillRect( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA )
{
    if( !canDraw( "fillRect( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA )" ) )
        return;
    // The rows are limited here already, so that a huge height does not loop over rows that
    // drawSpan would drop.
    const int64 end = std::min<int64>( int64( yMinA ) + heightA, height() );
    for( int64 y = std::max( yMinA, 0 ); y < end; ++y )
        drawSpan( xMinA, int64( xMinA ) + widthA - 1, y, fillA );
}

void egr_Bitmap::drawRect( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA )
{
    // Without this test a width of 0 would still draw both sides, at xMinA and at the column
    // before it.
    if( !canDraw( "drawRect( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA )" ) || widthA <= 0 ||
        heightA <= 0 )
        return;
    const int64 right = int64( xMinA ) + widthA - 1, bottom = int64( yMinA ) + heightA - 1;
    drawSpan( xMinA, right, yMinA, fillA );
    drawSpan( xMinA, right, bottom, fillA );
    // The corners are set twice, with the same value. Top and bottom may lie outside the bitmap
    // while the sides are still seen.
    for( int64 y = std::max( yMinA, 0 ); y <= std::min<int64>( bottom, height() - 1 ); ++y )
    {
        drawSpan( xMinA, xMinA, y, fillA );
        drawSpan( right, right, y, fillA );
    }
}

void egr_Bitmap::drawOval( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA )
{
    if( canDraw( "drawOval( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA )" ) )
        drawOval( xMinA, yMinA, widthA, heightA, fillA, false );
}

void egr_Bitmap::fillOval( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA )
{
    if( canDraw( "fillOval( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA )" ) )
        drawOval( xMinA, yMinA, widthA, heightA, fillA, true );
}

// Row by row from both ends towards the middle. A row begins where the oval leaves the one before it, so that its
// border has no gaps.
void egr_Bitmap::drawOval( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA, bool isFilledA )
{
    if( widthA <= 0 || heightA <= 0 )
        return;
    // Odd sizes keep their half, so the middle of 7 rows is 3.5 and row 3 lies around it.
    const float halfWidth = widthA / 2.0f, halfHeight = heightA / 2.0f;
    const int64 left = xMinA, right = left + widthA - 1;
    // How far the border is from the left or right side at a height from -1 to 1: nothing in the
    // middle, half the width at the ends. For a width of 8 and -2.5 / 3.5 it is 1.2, rounded to 1.
    const auto insetAt = [=]( float fromMiddle ) // in units of half the height
    { return ebs_round( float( ( 1 - std::sqrt( 1 - fromMiddle * fromMiddle ) ) * halfWidth ) ); };
    // Insets count from both sides alike. An outline gets two spans, each from the outer to the
    // inner inset, and a filled oval one span between the outer insets.
    const auto drawRow = [&]( int64 yA, int32 outerA, int32 innerA )
    {
        drawSpan( left + outerA, isFilledA ? right - outerA : left + innerA, yA, fillA );
        if( !isFilledA )
            drawSpan( right - innerA, right - outerA, yA, fillA );
    };
    // The first row has none before it, so its spans reach to the middle and close the oval at the
    // top and bottom.
    int32 last = ebs_round( halfWidth );
    for( int32 row = 0; row < halfHeight; ++row )
    {
        // Taken at the edge of the row nearer the middle. With 8 x 7 pixels the first row has
        // inset 1 and outer 2, so its spans cover columns 2 to 4 and 3 to 5.
        const int32 inset = insetAt( ( row + 1 - halfHeight ) / halfHeight );
        // Starts one pixel after the inset where the next row takes over. Where the border is
        // steep both insets are equal, and the minimum keeps one pixel in the row.
        const int32 outer = std::min( inset + 1, last );
        drawRow( int64( yMinA ) + row, outer, last );
        drawRow( int64( yMinA ) + heightA - 1 - row, outer, last );
        last = inset;
    }
    if( heightA % 2 == 0 )
        drawRow( int64( yMinA ) + heightA / 2, last, insetAt( 1 / halfHeight ) );
}

// What of a rectangle lies within a bitmap.
static ets_IntRect within( const egr_Bitmap& bitmapA, int32 xA, int32 yA, int32 widthA, int32 heightA )
{
    // The end is exclusive. It is added in 64 bits and clamped, so a negative or a huge size gives
    // a valid limit.
    const auto end = []( int32 firstA, int32 sizeA, int32 limitA )
    { return int32( std::clamp<int64>( int64( firstA ) + sizeA, 0, limitA ) ); };
    const ets_IntRect rect( std::max( xA, 0 ), std::max( yA, 0 ), end( xA, widthA, bitmapA.width() ),
                            end( yA, heightA, bitmapA.height() ) );
    // The start is not limited above: a rectangle at 10 in a bitmap 6 wide has start 10 and end 6.
    // Such negative sizes are all turned into the default rectangle.
    return rect.width() > 0 && rect.height() > 0 ? rect : ets_IntRect();
}

// Copies a block as far as both places lie within their bitmaps, whose pixels are of one type of whole bytes. They may
// be one bitmap.
static void copyBlock( const egr_Bitmap& sourceA, const ets_IntRect& rectA, int64 deltaXA, int64 deltaYA,
                       egr_Bitmap& targetA )
{
    // The borders of the target are shifted back into the source. With a delta of -1 the left edge
    // becomes at least 1, as column 1 is the first to land in the target.
    const int64 left = std::max<int64>( rectA.vecMin.x, -deltaXA ), top = std::max<int64>( rectA.vecMin.y, -deltaYA );
    const int64 right = std::min<int64>( rectA.vecMax.x, targetA.width() - deltaXA );
    const int64 bottom = std::min<int64>( rectA.vecMax.y, targetA.height() - deltaYA );
    const int32 bytes = targetA.bitsPerPixel() / 8;
    for( int64 i = 0; left < right && i < bottom - top; ++i )
    {
        // When the block moves down within one bitmap the lowest row goes first, otherwise the
        // highest. Overlaps within a row are left to memmove.
        const int64 y = deltaYA > 0 ? bottom - 1 - i : top + i; // no row is overwritten before it is read
        std::memmove( targetA.row( int32( y + deltaYA ) ) + ( left + deltaXA ) * bytes,
                      sourceA.row( int32( y ) ) + left * bytes, ( right - left ) * bytes );
    }
}

// The pixels that the block leaves behind keep their values unless the block covers them again.
void egr_Bitmap::move( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, int32 deltaXA, int32 deltaYA )
{
    if( canDraw( "move( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, int32 deltaXA, int32 deltaYA )",
                 "moving" ) )
        copyBlock( *this, within( *this, xMinA, yMinA, widthA, heightA ), deltaXA, deltaYA, *this );
}

static uint32 converted( uint32 pixelA, egr_PixelType fromA, egr_PixelType toA )
{
    // egr_LONG_ARGB is left out because its alpha is to become 255 even without a change of type.
    if( fromA == toA && toA != egr_LONG_ARGB )
        return pixelA;
    const bool isColor = fromA != egr_BIT_MASK && fromA != egr_BYTE_GRAY;
    // Colours are never reduced to grey here, and they give single bits only by way of an alpha
    // channel.
    if( isColor && ( toA == egr_BYTE_GRAY || ( toA == egr_BIT_MASK && fromA != egr_LONG_ARGB ) ) )
        ert_raiseError( "Cannot convert from %s to %s", egr_string( fromA ).text(), egr_string( toA ).text() );
    if( toA == egr_BIT_MASK ) // the upper bit of the grey level or the alpha channel
        return pixelA >> ( fromA == egr_BYTE_GRAY ? 7 : 31 );
    // The bit becomes the alpha of a black pixel, not a white colour as it would by way of
    // egr_decompose.
    if( toA == egr_LONG_ARGB && fromA == egr_BIT_MASK )
        return pixelA ? 0xFF000000 : 0;
    uint8 red, green, blue, alpha;
    egr_decompose( fromA, pixelA, red, green, blue, alpha );
    return egr_compose( toA, red, green, blue, 255 );
}

void egr_Bitmap::drawBitmap( int32 xA, int32 yA, int32 widthA, int32 heightA, const egr_Bitmap& sourceA, int32 srcXA,
                             int32 srcYA, int32 srcWidthA, int32 srcHeightA )
{
    // Works on a copy, since pixels drawn early could otherwise be read again as source.
    if( &sourceA == this )
    {
        drawBitmap( xA, yA, widthA, heightA, egr_Bitmap( sourceA ), srcXA, srcYA, srcWidthA, srcHeightA );
        return;
    }
    const ets_IntRect from = within( sourceA, srcXA, srcYA, srcWidthA, srcHeightA );
    // Compares the sizes as given, before anything is cut. Single bits are left out because
    // copyBlock moves whole bytes. Alpha is copied as it is, whereas stretching sets it to 255.
    if( widthA == srcWidthA && heightA == srcHeightA && pixelType() == sourceA.pixelType() &&
        pixelType() != egr_BIT_MASK )
    {
        // The distance comes from the uncut corners, so cutting one side does not shift the
        // picture.
        copyBlock( sourceA, from, int64( xA ) - srcXA, int64( yA ) - srcYA, *this );
        return;
    }
    const ets_IntRect to = within( *this, xA, yA, widthA, heightA );
    if( from.isEmpty() || to.isEmpty() )
        return;
    // The scale is that of the two cut rectangles, so what is left of the source fills what is
    // left of the target.
    const float stepX = float( from.width() ) / to.width(), stepY = float( from.height() ) / to.height();
    float rowPosition = 0;
    for( int32 y = to.vecMin.y; y < to.vecMax.y; ++y, rowPosition += stepY )
    {
        // The minimum catches a position that has crept past the last row through added rounding
        // errors.
        const int32 row = std::min( from.vecMin.y + int32( rowPosition ), from.vecMax.y - 1 );
        float position = 0;
        for( int32 x = to.vecMin.x; x < to.vecMax.x; ++x, position += stepX )
        {
            // Just under a half is taken off before rounding, so a position is cut to its column.
            // With a step of 0.5 the columns are 0, 0, 1 and 1.
            const int32 column = from.vecMin.x + ebs_round( float( position - 0.49999 ) );
            setPixel( x, y,
                      converted( sourceA.getPixel( std::clamp( column, from.vecMin.x, from.vecMax.x - 1 ), row ),
                                 sourceA.pixelType(), pixelType() ) );
        }
    }
}

// Where a channel stands in a pixel.
struct Channel
{
    // The mask also removes the sign that getPixel spreads over the upper half of a 16-bit pixel.
    // Green of 0x0841 is 0x0841 >> 5 & 63 = 2.
    uint32 of( uint32 pixelA ) const { return pixelA >> shift & ( ( 1u << bits ) - 1 ); }
    int32 shift, bits;
};

// Types without an entry give an empty list, which would blend to 0; drawBitmapSmooth is done with
// them before it asks.
static std::vector<Channel> channelsOf( egr_PixelType typeA )
{
    switch( typeA )
    {
    case egr_BYTE_GRAY:
        return { { 0, 8 } };
    case egr_SHORT_565_RGB:
        return { { 11, 5 }, { 5, 6 }, { 0, 5 } };
    case egr_LONG_RGB:
        return { { 16, 8 }, { 8, 8 }, { 0, 8 } };
    case egr_LONG_ARGB:
        return { { 24, 8 }, { 16, 8 }, { 8, 8 }, { 0, 8 } };
    default:
        return {};
    }
}

void egr_Bitmap::drawBitmapSmooth( int32 xA, int32 yA, int32 widthA, int32 heightA, const egr_Bitmap& sourceA,
                                   int32 srcXA, int32 srcYA, int32 srcWidthA, int32 srcHeightA )
{
    const egr_PixelType type = pixelType();
    const bool isSameSize = widthA == srcWidthA && heightA == srcHeightA && sourceA.pixelType() == type;
    // In the upper left corner a picture of the same size and type is just copied.
    if( isSameSize && xA == 0 && yA == 0 )
    {
        drawBitmap( xA, yA, widthA, heightA, sourceA, srcXA, srcYA, srcWidthA, srcHeightA );
        return;
    }
    const ets_IntRect from = within( sourceA, srcXA, srcYA, srcWidthA, srcHeightA );
    const ets_IntRect to = within( *this, xA, yA, widthA, heightA );
    if( from.isEmpty() || to.isEmpty() || type == egr_SHORT_555_RGB )
        return;
    egr_Bitmap source;
    // The source gets this bitmap's type first, so that one list of channels fits both. The import
    // may refuse, as it does from colours to grey. For single bits the alpha channel is used if
    // there is one.
    source.import( sourceA, type, alignmentExponent(), type == egr_BIT_MASK && sourceA.pixelType() == egr_LONG_ARGB );
    // There is nothing between two single bits, so the nearest pixel is taken.
    if( type == egr_BIT_MASK )
    {
        drawBitmap( xA, yA, widthA, heightA, source, srcXA, srcYA, srcWidthA, srcHeightA );
        return;
    }
    const std::vector<Channel> channels = channelsOf( type );

    // Grey pictures end on the last pixel of the source, coloured ones just before it.
    const int32 end = type == egr_BYTE_GRAY ? 1 : 0;
    // From 2 pixels to 3 the step is 1 / 2 for grey, at 0, 0.5 and 1, and 1 / 3 for colours, at 0,
    // 0.33 and 0.67. The maximum avoids a division by zero when a grey target is one pixel wide.
    const float stepX = float( from.width() - 1 ) / std::max( to.width() - end, 1 );
    const float stepY = float( from.height() - 1 ) / std::max( to.height() - end, 1 );
    for( int32 y = 0; y < to.height(); ++y )
        for( int32 x = 0; x < to.width(); ++x )
        {
            const float column = x * stepX, row = y * stepY;
            const int32 left = from.vecMin.x + int32( column ), top = from.vecMin.y + int32( row );
            // At the last column or row the pixel is its own neighbour, so nothing outside the
            // source rectangle is read.
            const int32 right = std::min( left + 1, from.vecMax.x - 1 ),
                        bottom = std::min( top + 1, from.vecMax.y - 1 );
            const float fx = column - int32( column ), fy = row - int32( row );
            const uint32 pixels[] = { source.getPixel( left, top ), source.getPixel( right, top ),
                                      source.getPixel( left, bottom ), source.getPixel( right, bottom ) };
            uint32 pixel = 0;
            for( const Channel& channel : channels )
            {
                // Blends along the two rows first and then between them, the weights being the
                // fractions of the position.
                const float value =
                    ( channel.of( pixels[0] ) * ( 1 - fx ) + channel.of( pixels[1] ) * fx ) * ( 1 - fy ) +
                    ( channel.of( pixels[2] ) * ( 1 - fx ) + channel.of( pixels[3] ) * fx ) * fy;
                // A mean of channel values fits into the bits of its channel and cannot spill into
                // the next one. 16-bit channels are rounded, as cutting would cost more with so
                // few levels; 15.5 in a grey pixel becomes 15.
                pixel |= uint32( type == egr_SHORT_565_RGB ? ebs_round( value ) : int32( value ) ) << channel.shift;
            }
            setPixel( to.vecMin.x + x, to.vecMin.y + y, pixel );
        }
}
