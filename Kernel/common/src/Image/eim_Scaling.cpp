/*
 * Scales byte images in integers, extends their borders and builds tables of sums. Halving
 * averages squares of four pixels, and eim_resample() covers other factors with positions that
 * have 16 bits behind the point: resample() blends two source rows into a buffer, and stretchRow()
 * picks the result pixels from it. Several functions work in place, which depends on reading ahead
 * of the writing and on shrinking the image afterwards. The tables have an extra row and column of
 * zeros, so that sums can be continued from the row above.
 */
#include "eim_Scaling.h"

#include "ert_Clones.h"

#include <cstring>
#include <numeric>
#include <vector>

// A row from two. The halves of words add up faster than single pixels. Blocks are complete before they are written, so
// that the planes may be one.
ERT_CLONES static void halveRow( const uint8* upperA, const uint8* lowerA, int32 widthA, uint8* outA )
{
    constexpr int32 block = 512;
    for( int32 x = 0; x < widthA; x += block )
    {
        const int32 count = std::min( block, widthA - x );
        const ert_BytePair *const upper = reinterpret_cast<const ert_BytePair*>( upperA + 2 * x ),
                                  *const lower = reinterpret_cast<const ert_BytePair*>( lowerA + 2 * x );
        uint8 means[block];
        // The sum is at most 4 * 255 + 2 = 1022 and fits 16 bits. The 2 makes the shift round
        // halves up: 1, 2, 2 and 2 give 9 >> 2 = 2. All four bytes are added, so their order in
        // the word does not matter.
        for( int32 i = 0; i < count; ++i )
            means[i] = uint8(
                uint16( ( upper[i] & 255 ) + ( upper[i] >> 8 ) + ( lower[i] & 255 ) + ( lower[i] >> 8 ) + 2 ) >> 2 );
        std::memcpy( outA + x, means, count );
    }
}

void eim_halveBytePlane( uint8* dstA, const uint8* srcA, int32 strideA, int32 widthA, int32 heightA )
{
    // An odd last column or row is left out. The source keeps its own stride, while the result
    // rows are packed at the new width.
    const int32 width = widthA >> 1;
    for( int32 y = 0; y < heightA >> 1; ++y )
    {
        const uint8* const upper = srcA + int64( 2 * y ) * strideA;
        halveRow( upper, upper + strideA, width, dstA + int64( y ) * width );
    }
}

static uint8 mean( int32 aA, int32 bA, int32 cA, int32 dA )
{
    return uint8( ( aA + bA + cA + dA + 2 ) >> 2 );
}
static ebs_UVByte mean( const ebs_UVByte& aA, const ebs_UVByte& bA, const ebs_UVByte& cA, const ebs_UVByte& dA )
{
    return { mean( aA.u, bA.u, cA.u, dA.u ), mean( aA.v, bA.v, cA.v, dA.v ) };
}
static ebs_RGBByte mean( const ebs_RGBByte& aA, const ebs_RGBByte& bA, const ebs_RGBByte& cA, const ebs_RGBByte& dA )
{
    return { mean( aA.r, bA.r, cA.r, dA.r ), mean( aA.g, bA.g, cA.g, dA.g ), mean( aA.b, bA.b, cA.b, dA.b ) };
}

template<class Pixel>
static void halvePlane( Pixel* dstA, const Pixel* srcA, int32 strideA, int32 widthA, int32 heightA )
{
    // Same rounding as for bytes, applied to each channel by the mean() that fits the pixel.
    for( int32 y = 0; y < heightA >> 1; ++y )
    {
        const Pixel *upper = srcA + int64( 2 * y ) * strideA, *lower = upper + strideA;
        for( int32 x = 0; x < widthA >> 1; ++x, upper += 2, lower += 2 )
            *dstA++ = mean( upper[0], upper[1], lower[0], lower[1] );
    }
}

void eim_halveUVPlane( ebs_UVByte* dstA, const ebs_UVByte* srcA, int32 strideA, int32 widthA, int32 heightA )
{
    halvePlane( dstA, srcA, strideA, widthA, heightA );
}

void eim_halveRGBPlane( ebs_RGBByte* dstA, const ebs_RGBByte* srcA, int32 strideA, int32 widthA, int32 heightA )
{
    halvePlane( dstA, srcA, strideA, widthA, heightA );
}

void eim_halve( eim_ByteImage& imageA, int32 xA, int32 yA )
{
    // Halves what lies right of xA and below yA: 9 columns from 1 on leave 8 and become 4. Offsets
    // past the end give an empty image. The old width stays the stride, so the size may change
    // only after the pixels are written.
    const int32 width = std::max( imageA.width() - xA, 0 ), height = std::max( imageA.height() - yA, 0 );
    eim_halveBytePlane( imageA.data(), imageA.row( yA ) + xA, imageA.width(), width, height );
    imageA.size( width >> 1, height >> 1 );
}

void eim_averageBlocks( const eim_ByteImage& srcA, const ets_IntRect& regionA, int32 sideA, eim_ByteImage& dstA )
{
    // Blocks that do not fit whole are left out: a region 10 wide with blocks of 3 gives 3 columns
    // and ignores the tenth. sideA must be above 0, and the region must lie inside the image.
    dstA.size( regionA.width() / sideA, regionA.height() / sideA );
    const auto share = float( 1 / ( double( sideA ) * sideA ) );
    std::vector<int64> sums( size_t( dstA.width() ) );
    for( int32 y = 0; y < dstA.height(); ++y )
    {
        std::fill( sums.begin(), sums.end(), 0 );
        // The sums of a whole row of blocks grow together, line by line, so that the source is
        // read in the order of its rows.
        for( int32 line = 0; line < sideA; ++line )
        {
            const uint8* pixels = srcA.row( regionA.vecMin.y + y * sideA + line ) + regionA.vecMin.x;
            for( int64& sum : sums )
            {
                sum += std::accumulate( pixels, pixels + sideA, 0 );
                pixels += sideA;
            }
        }
        // Multiplying by the share replaces a division for each block: with blocks of 3, a sum of
        // 15 times 1/9 is 1.67 and becomes 2.
        std::transform( sums.begin(), sums.end(), dstA.row( y ),
                        [share]( int64 sumA ) { return uint8( ebs_round( float( sumA ) * share ) ); } );
    }
}

void eim_double( eim_ByteImage& imageA )
{
    // Source pixels keep their values at even columns and rows, and the places between them get
    // means, rounded up at a half. A row of 10 and 20 becomes 10, 15, 20, 20, as the last pixel
    // has no neighbour but itself.
    const int32 width = imageA.width(), height = imageA.height();
    const auto mean = []( uint8 aA, uint8 bA ) { return uint8( ( aA + bA + 1 ) >> 1 ); };
    eim_ByteImage doubled( 2 * width, 2 * height );
    for( int32 y = 0; y < height; ++y )
    {
        const uint8* const in = imageA.row( y );
        uint8* const out = doubled.row( 2 * y );
        for( int32 x = 0; x < width; ++x )
        {
            out[2 * x] = in[x];
            out[2 * x + 1] = mean( in[x], in[std::min( x + 1, width - 1 )] );
        }
        // The odd row before this one can be filled now that both its neighbours, two and four
        // widths back and ahead, are finished: the row at out - 4 * width and the row at out. The
        // first row has nothing before it.
        if( y > 0 )
            std::transform( out - 4 * width, out - 2 * width, out, out - 2 * width, mean );
    }
    // The last odd row has no row below to average with, so it repeats the one above.
    if( height > 0 )
        std::copy_n( doubled.row( 2 * height - 2 ), 2 * width, doubled.row( 2 * height - 1 ) );
    imageA = std::move( doubled );
}

void eim_undouble( eim_ByteImage& imageA )
{
    // Taking even columns and rows gives back exactly what eim_double() started from, since it
    // leaves those pixels untouched. The output trails the input, so one buffer is enough.
    const int32 width = imageA.width() >> 1, height = imageA.height() >> 1;
    uint8* out = imageA.data();
    for( int32 y = 0; y < height; ++y )
    {
        const uint8* const in = imageA.row( 2 * y );
        for( int32 x = 0; x < width; ++x )
            *out++ = in[2 * x];
    }
    imageA.size( width, height );
}

// How many positions have both neighbours within sizeA pixels.
static int32 resampledSize( int32 sizeA, uint32 stepA )
{
    // 4 pixels at a step of 65536 divide exactly into 4 positions, of which the last is given up,
    // leaving 3. At a step of 98304, or 1.5 pixels, the division gives 2 with a remainder, and
    // both stay. An empty side must remain 0 instead of turning into -1.
    const uint64 end = uint64( sizeA ) << 16;
    const uint64 count = end / stepA;
    return int32( count && count * stepA == end ? count - 1 : count );
}

// A row between two, with six bits behind the point.
ERT_CLONES static void blendRows( const uint8* __restrict upperA, const uint8* __restrict lowerA, int32 weightA,
                                  int32 countA, uint16* __restrict outA )
{
    // The weight is out of 65536. For 100 and 200 at 32768 the sum is 9830400, and >> 10 leaves
    // 9600, which is 150 * 64. The largest result is 255 * 64 = 16320, so 16 bits hold it.
    for( int32 x = 0; x < countA; ++x )
        outA[x] = uint16( ( ( upperA[x] << 16 ) + weightA * ( lowerA[x] - upperA[x] ) ) >> 10 );
}

ERT_CLONES static void blendPairs( const uint32* pairsA, const uint16* weightsA, int32 countA, uint8* __restrict outA )
{
    for( int32 x = 0; x < countA; ++x )
    {
        // The first pixel is expected in the low half of the word. The shift by 22 takes off the
        // 16 bits of the weight and the 6 of the row, and cuts the fraction: 9600 comes back as
        // 150.
        const int32 first = pairsA[x] & 0xFFFF, second = pairsA[x] >> 16;
        outA[x] = uint8( ( ( first << 16 ) + weightsA[x] * ( second - first ) ) >> 22 );
    }
}

// The pixels of such a row at steps of stepA: pairs of neighbours are fetched one by one, then blended many at a time.
static void stretchRow( const uint16* rowA, uint32 stepA, int32 countA, uint8* outA )
{
    constexpr int32 block = 256;
    // Runs on across the blocks. 64 bits leave room for the column above the 16 bits of fraction.
    uint64 position = 0;
    for( int32 x = 0; x < countA; x += block )
    {
        const int32 count = std::min( block, countA - x );
        uint32 pairs[block];
        uint16 weights[block];
        for( int32 i = 0; i < count; ++i, position += stepA )
        {
            // Copies two neighbours in one go; memcpy is used because an odd column does not lie
            // on a boundary of 32 bits.
            std::memcpy( &pairs[i], rowA + ( position >> 16 ), sizeof pairs[i] );
            // The conversion keeps the low 16 bits, which are the fraction and thus the weight of
            // the second pixel.
            weights[i] = uint16( position );
        }
        blendPairs( pairs, weights, count, outA + x );
    }
}

static uint32 stepOf( double factorA )
{
    // A factor of 1.5 becomes 98304, and larger factors give smaller images. The step is at least
    // 1, because the sizes are found by dividing by it.
    return std::max( ebs_toUInt32( factorA * 65536 ), 1u );
}

// So many positions from the first pixel on, within a border.
static void resample( const eim_ByteImage& srcA, uint32 stepA, int32 widthA, int32 heightA, eim_ByteImage& dstA,
                      ebs_ShortArr& rowBufA, int32 borderWidthA, int32 borderHeightA, uint8 borderA )
{
    const int32 fullWidth = widthA + 2 * borderWidthA;
    // The target is resized before the source is read, so the two must be different images.
    dstA.size( fullWidth, heightA + 2 * borderHeightA );
    std::fill_n( dstA.begin(), int64( fullWidth ) * borderHeightA, borderA );
    std::fill( dstA.end() - int64( fullWidth ) * borderHeightA, dstA.end(), borderA );

    // The extra place is for stretchRow(), which reads the right neighbour even at the last
    // column.
    rowBufA.size( srcA.width() + 1 ); // the last pixel repeats
    uint16* const row = reinterpret_cast<uint16*>( rowBufA.data() );
    for( int32 y = 0; y < heightA; ++y )
    {
        const uint64 position = uint64( y ) * stepA;
        // The last row is its own lower neighbour. Positions are multiplied out for each row and
        // add up no error.
        const int32 upper = int32( position >> 16 ), lower = std::min( upper + 1, srcA.height() - 1 );
        blendRows( srcA.row( upper ), srcA.row( lower ), int32( position & 0xFFFF ), srcA.width(), row );
        if( srcA.width() > 0 )
            row[srcA.width()] = row[srcA.width() - 1];

        uint8* const out = dstA.row( borderHeightA + y );
        std::fill_n( out, borderWidthA, borderA );
        stretchRow( row, stepA, widthA, out + borderWidthA );
        std::fill_n( out + borderWidthA + widthA, borderWidthA, borderA );
    }
}

void eim_resample( const eim_ByteImage& srcA, double factorA, eim_ByteImage& dstA, ebs_ShortArr& rowBufA,
                   int32 borderWidthA, int32 borderHeightA, uint8 borderA )
{
    const uint32 step = stepOf( factorA );
    resample( srcA, step, resampledSize( srcA.width(), step ), resampledSize( srcA.height(), step ), dstA, rowBufA,
              borderWidthA, borderHeightA, borderA );
}

void eim_resampleWhole( const eim_ByteImage& srcA, double factorA, eim_ByteImage& dstA, ebs_ShortArr& rowBufA )
{
    const uint32 step = stepOf( factorA );
    // Keeps the last position even when the division is exact: 4 pixels at step 65536 stay 4,
    // where eim_resample() gives 3. That position reads the repeated last column or row.
    const auto size = [step]( int32 sizeA ) { return int32( ( uint64( sizeA ) << 16 ) / step ); };
    resample( srcA, step, size( srcA.width() ), size( srcA.height() ), dstA, rowBufA, 0, 0, 0 );
}

void eim_softenBorder( uint8* pixelsA, int32 widthA, int32 heightA, int32 channelsA, const ets_IntRect& pictureA,
                       float shareA )
{
    // Written as a negation so that a share that is not a number also leaves the picture alone.
    if( !( shareA > 0 ) || pictureA.width() < 2 || pictureA.height() < 2 )
        return;
    // The share is out of 65536, and grey is the remaining part of 128 in the same scale, since
    // 8388608 is 128 * 65536. At a share of 0.5, a pixel of 200 leads to 100 + 64 = 164 and then,
    // a line further out, to 82 + 64 = 146.
    const uint32 share = ebs_toUInt32( shareA * 65536 ), grey = ebs_toUInt32( ( 1 - shareA ) * 8388608 );
    const int64 right = channelsA, down = int64( widthA ) * channelsA;
    // Makes a line of so many pixels from the one that lies towardA from it.
    const auto continueLine = [=]( uint8* lineA, int64 towardA, int32 countA, int64 stepA )
    {
        for( int32 channel = 0; channel < channelsA; ++channel )
        {
            uint8* const line = lineA + channel;
            const uint8* const from = line + towardA;
            const int64 last = ( countA - 1 ) * stepA;
            line[0] = uint8( ( share * from[0] + grey ) >> 16 );
            // Inner pixels take the mean of the two diagonal neighbours in the line before, hence
            // one more bit in the shift and grey twice. The two ends have one such neighbour at
            // most and use the pixel straight across.
            for( int64 i = stepA; i < last; i += stepA )
                line[i] = uint8( ( share * uint32( from[i - stepA] + from[i + stepA] ) + 2 * grey ) >> 17 );
            line[last] = uint8( ( share * from[last] + grey ) >> 16 );
        }
    };
    uint8* const pictureColumn = pixelsA + pictureA.vecMin.x * right;
    // Lines are made outwards from the picture, each from the one just finished, so the fading
    // builds up with distance.
    for( int32 y = pictureA.vecMin.y - 1; y >= 0; --y )
        continueLine( pictureColumn + y * down, down, pictureA.width(), right );
    for( int32 y = pictureA.vecMax.y; y < heightA; ++y )
        continueLine( pictureColumn + y * down, -down, pictureA.width(), right );
    // The sides come last and run over the full height, so that the corners grow out of the lines
    // already made above and below.
    for( int32 x = pictureA.vecMin.x - 1; x >= 0; --x )
        continueLine( pixelsA + x * right, right, heightA, down );
    for( int32 x = pictureA.vecMax.x; x < widthA; ++x )
        continueLine( pixelsA + x * right, -right, heightA, down );
}

// Each entry is the sum of the pixels above and to the left of it: rows 1 2 and 3 4 give 0 1 3 and
// 0 4 10 under a row of zeros. An entry needs just the running sum of its row and the entry above,
// so row aboveA must be complete beforehand. The squares are chosen at compile time, and squaresA
// may be null without them.
template<bool withSquares>
static void integrateRows( const eim_ByteImage& imageA, int32 firstA, int32 countA, eim_IntImage& sumsA,
                           eim_IntImage* squaresA, int32 aboveA )
{
    const int32 width = imageA.width();
    for( int32 y = 0; y < countA; ++y )
    {
        const uint8* const in = imageA.row( firstA + y );
        const int32* const above = sumsA.row( aboveA + y );
        int32* const out = sumsA.row( aboveA + y + 1 );
        const int32* const squaresAbove = withSquares ? squaresA->row( aboveA + y ) : nullptr;
        int32* const squaresOut = withSquares ? squaresA->row( aboveA + y + 1 ) : nullptr;
        int32 sum = 0, squares = 0;
        out[0] = 0;
        if( withSquares )
            squaresOut[0] = 0;
        for( int32 x = 0; x < width; ++x )
        {
            sum += in[x];
            out[x + 1] = above[x + 1] + sum;
            if( withSquares )
            {
                squares += in[x] * in[x];
                squaresOut[x + 1] = squaresAbove[x + 1] + squares;
            }
        }
    }
}

static void startTable( const eim_ByteImage& imageA, eim_IntImage& tableA )
{
    tableA.size( imageA.width() + 1, imageA.height() + 1 );
    // Clears the top row alone; integrateRows() sets the first column of each row it fills.
    std::fill_n( tableA.begin(), tableA.width(), 0 );
}

void eim_integrate( const eim_ByteImage& imageA, eim_IntImage& sumsA )
{
    startTable( imageA, sumsA );
    integrateRows<false>( imageA, 0, imageA.height(), sumsA, nullptr, 0 );
}

void eim_integrate( const eim_ByteImage& imageA, eim_IntImage& sumsA, eim_IntImage& squaresA )
{
    startTable( imageA, sumsA );
    startTable( imageA, squaresA );
    integrateRows<true>( imageA, 0, imageA.height(), sumsA, &squaresA, 0 );
}

void eim_integrateRows( const eim_ByteImage& imageA, int32 firstA, int32 countA, eim_IntImage& sumsA,
                        eim_IntImage& squaresA, int32 aboveA )
{
    // Neither sizes nor clears the tables: they must have room for rows aboveA to aboveA + countA,
    // and row aboveA must hold zeros or the sums so far. Image rows and table rows are counted
    // separately, so a table need not start at the top of the image.
    integrateRows<true>( imageA, firstA, countA, sumsA, &squaresA, aboveA );
}
