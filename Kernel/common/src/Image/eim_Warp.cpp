/*
 * Resamples a picture through an affine map, taking each pixel of the result from the source
 * position that the inverted map gives. The entry points at the end lead into warp, which checks
 * the sides, lets halved put a smaller copy into the buffer and rewrite the map to it, and then
 * has each row filled by blending four neighbours or by taking the nearest pixel. When source and
 * result are one image, the source must have reached the buffer before the result is resized.
 */
#include "eim_Warp.h"

#include "eim_checkSide.h"
#include "eim_Scaling.h"
#include "ert_Clones.h"

namespace
{

// A map from positions in the result to those in the source, with 16 bits behind the point. 64 bits hold every sum.
struct FixedMap
{
    // Takes the map from source to result and keeps its inverse. Each entry passes through int32,
    // so the steps can later be narrowed to that type without loss.
    explicit FixedMap( const ets_Float2DAlt& altA )
    {
        const auto fixed = []( float valueA ) { return ebs_toInt32( valueA * 65536 + 0.5f ); };
        const ets_Float2DAlt inverse = eim_inverseAlt( altA );
        xx = fixed( inverse.mat.xx );
        xy = fixed( inverse.mat.xy );
        yx = fixed( inverse.mat.yx );
        yy = fixed( inverse.mat.yy );
        x = fixed( inverse.vec.x );
        y = fixed( inverse.vec.y );
    }
    int64 xAt( int32 columnA, int32 rowA ) const { return x + columnA * xx + rowA * xy; }
    int64 yAt( int32 columnA, int32 rowA ) const { return y + columnA * yx + rowA * yy; }

    int64 xx, xy, yx, yy; // by column and by row
    int64 x, y;           // of the first pixel
};

// A view that owns nothing, into the source image or the buffer. Rows are packed, so the width is
// also the distance between them.
template<class Pixel>
struct Plane
{
    const Pixel* pixels;
    int32 width;
    int32 height;
    const Pixel* row( int32 yA ) const { return pixels + int64( yA ) * width; }
};

uint32 largerOf( int64 aA, int64 bA )
{
    return uint32( std::max( std::abs( aA ), std::abs( bA ) ) );
}

// How often the source is to be halved so that no step goes over more of its pixels than the threshold.
int32 halvingsFor( const FixedMap& mapA, float thresholdA )
{
    if( !( thresholdA > 0 ) )
        return 0;
    const uint32 threshold = ebs_toUInt32( thresholdA * 65536 );
    // Columns and rows each count with the larger part of their step, and the smaller of the two
    // decides, so a map that passes the threshold in one direction only is not halved. A step of 4
    // against a threshold of 2 is 262144 against 131072: one halving makes them equal, which is
    // enough.
    const uint32 step = std::min( largerOf( mapA.xx, mapA.yx ), largerOf( mapA.xy, mapA.yy ) );
    int32 count = 0;
    while( count < 32 && step >> count > threshold )
        ++count;
    return count;
}

// Halving leaves two pixels at least.
int32 halvingsWithin( int32 countA, int32 sizeA )
{
    // Counts over 31 are dropped unshifted, as such a shift is undefined. A side of 64 turns 6
    // into 5, since 64 >> 5 is 2; a side of 3 allows none.
    while( countA > 0 && ( countA > 31 || sizeA >> countA < 2 ) )
        --countA;
    return countA;
}

// The pixels that the positions between two extremes touch.
void touched( int64 leastA, int64 greatestA, int32 sizeA, int32& firstA, int32& endA )
{
    // The shift floors, and the + 2 takes in the right neighbour of the greatest position and the
    // place behind it: positions from 0 to 40 touch pixels 0 up to 42. Both ends clamp to the same
    // value when everything lies outside.
    firstA = int32( std::clamp<int64>( leastA >> 16, 0, sizeA ) );
    endA = int32( std::clamp<int64>( ( greatestA >> 16 ) + 2, 0, sizeA ) );
}

void halvePlane( uint8* dstA, const uint8* srcA, int32 strideA, int32 widthA, int32 heightA )
{
    eim_halveBytePlane( dstA, srcA, strideA, widthA, heightA );
}
void halvePlane( ebs_UVByte* dstA, const ebs_UVByte* srcA, int32 strideA, int32 widthA, int32 heightA )
{
    eim_halveUVPlane( dstA, srcA, strideA, widthA, heightA );
}

// The buffer as room for so many pixels.
template<class Pixel>
Pixel* roomFor( int64 countA, ebs_ByteArr& bufA )
{
    bufA.size( bufA.checkedSize( countA * int64( sizeof( Pixel ) ) ) );
    return reinterpret_cast<Pixel*>( bufA.data() );
}

// Halves what the map covers of the source into the buffer and lets the map read there. The source itself when there is
// nothing to halve.
template<class Pixel>
Plane<Pixel> halved( const Plane<Pixel>& sourceA, FixedMap& mapA, int32 widthA, int32 heightA, float thresholdA,
                     ebs_ByteArr& bufA )
{
    int32 count = halvingsWithin( halvingsWithin( halvingsFor( mapA, thresholdA ), sourceA.width ), sourceA.height );
    if( !count )
        return sourceA;
    // An affine map has its extremes at the corners; one column and one row behind the last are
    // included. The list form of minmax returns values, not references to the temporaries.
    const auto x =
        std::minmax( { mapA.x, mapA.xAt( widthA, 0 ), mapA.xAt( 0, heightA ), mapA.xAt( widthA, heightA ) } );
    const auto y =
        std::minmax( { mapA.y, mapA.yAt( widthA, 0 ), mapA.yAt( 0, heightA ), mapA.yAt( widthA, heightA ) } );
    int32 left, right, top, bottom;
    touched( x.first, x.second, sourceA.width, left, right );
    touched( y.first, y.second, sourceA.height, top, bottom );
    int32 width = right - left, height = bottom - top;
    // What is touched may be much smaller than the source, down to nothing, and then allows fewer
    // halvings. On this way out the map is still unchanged.
    count = halvingsWithin( halvingsWithin( count, width ), height );
    if( !count )
        return sourceA;

    // Room for the first halving will do, as later ones are smaller and write over their own
    // input.
    Pixel* const out = roomFor<Pixel>( int64( width >> 1 ) * ( height >> 1 ), bufA );
    const Pixel* in = sourceA.row( top ) + left;
    int32 stride = sourceA.width;
    for( int32 i = 0; i < count; ++i )
    {
        halvePlane( out, in, stride, width, height );
        in = out;
        stride = width >>= 1;
        height >>= 1;
    }
    // The corner is counted in unhalved pixels and has to go before the shift: position 18 with
    // left at 10 becomes 4 after one halving, and a step of 4 becomes 2.
    mapA.x -= int64( left ) << 16;
    mapA.y -= int64( top ) << 16;
    for( int64* value : { &mapA.xx, &mapA.xy, &mapA.yx, &mapA.yy, &mapA.x, &mapA.y } )
        *value >>= count;
    return { out, width, height };
}

// The columns of a row at which a position that moves by stepA lies in 0 up to endA.
void narrow( int64 positionA, int64 stepA, int64 endA, int64& firstA, int64& behindA )
{
    // Division rounds towards zero, which is already up for negative values: 7 / 2 becomes 4, -7 /
    // 2 stays -3.
    const auto ceiling = []( int64 a, int64 b ) { return a / b + ( a % b > 0 ); }; // b > 0
    if( stepA > 0 )
    {
        // The bounds are narrowed from what they hold, so calls for x and y leave the columns that
        // satisfy both. From -5 in steps of 2 with an end of 10, columns 3 up to 8 are kept, at
        // positions 1 to 9.
        firstA = std::max( firstA, ceiling( -positionA, stepA ) );
        behindA = std::min( behindA, ceiling( endA - positionA, stepA ) );
    }
    else if( stepA < 0 )
    {
        // Falling positions come in from endA and leave below 0: from 12 in steps of -3 with an
        // end of 10, columns 1 up to 5 are kept.
        firstA = std::max( firstA, ceiling( positionA - endA + 1, -stepA ) );
        behindA = std::min( behindA, ceiling( positionA + 1, -stepA ) );
    }
    else if( positionA < 0 || positionA >= endA )
        behindA = firstA;
}

// One position between the pixels, wherever it lies.
struct Neighbours
{
    Neighbours( int64 positionA, int32 sizeA )
    {
        const int64 index = positionA >> 16;
        // Needs a pixel on both sides. Otherwise both neighbours become the same border pixel with
        // weight 0, also on the last pixel itself and with a size of 1. In a row of 50, position
        // 1.5 gives 1, 2 and 32768.
        const bool isInside = index >= 0 && index < sizeA - 1;
        first = isInside ? int32( index ) : index < 0 ? 0 : sizeA - 1;
        second = isInside ? first + 1 : first;
        weight = isInside ? int32( positionA & 0xFFFF ) : 0;
    }
    int32 first, second, weight;
};

// The weight belongs to the second value; these leave 4 and no bits behind the point.
inline int32 blendedColumns( int32 firstA, int32 secondA, int32 weightA )
{
    // The 2048 is half of what the shift drops. 10 and 20 with weight 32768 give 240, which is 15
    // in sixteenths; the most is 4080.
    return ( ( firstA << 16 ) + weightA * ( secondA - firstA ) + 2048 ) >> 12;
}
inline uint8 blendedRows( int32 firstA, int32 secondA, int32 weightA )
{
    return uint8( ( ( firstA << 16 ) + weightA * ( secondA - firstA ) + 524288 ) >> 20 );
}

// Along a border only one direction is blended, and rounded once.
inline uint8 blendedBorder( int32 firstA, int32 secondA, int32 weightA )
{
    return uint8( ( ( firstA << 16 ) + weightA * ( secondA - firstA ) + 32768 ) >> 16 );
}

uint8 blended( uint8 upper1A, uint8 upper2A, uint8 lower1A, uint8 lower2A, const Neighbours& columnA,
               const Neighbours& rowA )
{
    // With both rows the same, blending downwards changes nothing. At a corner the column weight
    // is 0 too, and the pixel comes out as it is.
    if( rowA.first == rowA.second )
        return blendedBorder( upper1A, upper2A, columnA.weight );
    if( columnA.first == columnA.second )
        return blendedBorder( upper1A, lower1A, rowA.weight );
    return blendedRows( blendedColumns( upper1A, upper2A, columnA.weight ),
                        blendedColumns( lower1A, lower2A, columnA.weight ), rowA.weight );
}
ebs_UVByte blended( const ebs_UVByte& upper1A, const ebs_UVByte& upper2A, const ebs_UVByte& lower1A,
                    const ebs_UVByte& lower2A, const Neighbours& columnA, const Neighbours& rowA )
{
    return { blended( upper1A.u, upper2A.u, lower1A.u, lower2A.u, columnA, rowA ),
             blended( upper1A.v, upper2A.v, lower1A.v, lower2A.v, columnA, rowA ) };
}

constexpr int32 block = 256;

// Pixels fetched for a part of a row: their neighbours, and the weights of the right and the lower ones.
struct Fetched
{
    uint8 upper1[block], upper2[block], lower1[block], lower2[block];
    uint16 columnWeights[block], rowWeights[block];
};

// Reads plain arrays without branches, so that the loop can be vectorised. The arithmetic has to
// stay that of blended for pixels inside.
ERT_CLONES void blendFetched( const Fetched& fetchedA, int32 countA, uint8* outA )
{
    for( int32 i = 0; i < countA; ++i )
    {
        const int32 columnWeight = fetchedA.columnWeights[i];
        outA[i] = blendedRows( blendedColumns( fetchedA.upper1[i], fetchedA.upper2[i], columnWeight ),
                               blendedColumns( fetchedA.lower1[i], fetchedA.lower2[i], columnWeight ),
                               fetchedA.rowWeights[i] );
    }
}

// Positions whose neighbours all lie in the source.
void blendInside( const Plane<uint8>& sourceA, int64 xA, int64 yA, const FixedMap& mapA, int32 countA, uint8* outA )
{
    // No position read here reaches ( 32768 - 1 ) << 16, the limit that the checked sides set, so
    // 32 bits hold each one. Where countA is 0, the start may lie anywhere and is not used.
    int32 x = int32( xA ), y = int32( yA );
    const int32 stepX = int32( mapA.xx ), stepY = int32( mapA.yx );
    for( int32 done = 0; done < countA; done += block )
    {
        const int32 count = std::min( block, countA - done );
        Fetched fetched;
        for( int32 i = 0; i < count; ++i, x += stepX, y += stepY )
        {
            const uint8* const upper = sourceA.row( y >> 16 ) + ( x >> 16 );
            const uint8* const lower = upper + sourceA.width;
            fetched.upper1[i] = upper[0];
            fetched.upper2[i] = upper[1];
            fetched.lower1[i] = lower[0];
            fetched.lower2[i] = lower[1];
            // The low 16 bits are the fraction.
            fetched.columnWeights[i] = uint16( x );
            fetched.rowWeights[i] = uint16( y );
        }
        blendFetched( fetched, count, outA + done );
    }
}

template<class Pixel>
Pixel blendedAt( const Plane<Pixel>& sourceA, int64 xA, int64 yA )
{
    const Neighbours column( xA, sourceA.width ), row( yA, sourceA.height );
    const Pixel *const upper = sourceA.row( row.first ), *const lower = sourceA.row( row.second );
    return blended( upper[column.first], upper[column.second], lower[column.first], lower[column.second], column, row );
}

// Part of a row, from a position on.
template<class Pixel>
void blendAnywhere( const Plane<Pixel>& sourceA, int64 xA, int64 yA, const FixedMap& mapA, int64 countA, Pixel* outA )
{
    for( int64 i = 0; i < countA; ++i )
        outA[i] = blendedAt( sourceA, xA + i * mapA.xx, yA + i * mapA.yx );
}

void interpolateRow( const Plane<uint8>& sourceA, const FixedMap& mapA, int32 rowA, int32 widthA, uint8* outA )
{
    const int64 x = mapA.xAt( 0, rowA ), y = mapA.yAt( 0, rowA );
    int64 first = 0, behind = widthA;
    // One pixel less than the sides, because blendInside reads right and lower neighbours
    // unchecked. A side of 1 leaves nothing inside.
    narrow( x, mapA.xx, int64( sourceA.width - 1 ) << 16, first, behind );
    narrow( y, mapA.yx, int64( sourceA.height - 1 ) << 16, first, behind );
    // The first call below then does the whole row, and the two others get a count of 0.
    if( first >= behind )
        first = behind = widthA;
    // Starting at -20 in steps of 1, a row of 300 over a source 90 wide has 20 columns before, 89
    // inside and 191 behind, if y stays inside.
    blendAnywhere( sourceA, x, y, mapA, first, outA );
    blendInside( sourceA, x + first * mapA.xx, y + first * mapA.yx, mapA, int32( behind - first ), outA + first );
    blendAnywhere( sourceA, x + behind * mapA.xx, y + behind * mapA.yx, mapA, widthA - behind, outA + behind );
}

void interpolateRow( const Plane<ebs_UVByte>& sourceA, const FixedMap& mapA, int32 rowA, int32 widthA,
                     ebs_UVByte* outA )
{
    blendAnywhere( sourceA, mapA.xAt( 0, rowA ), mapA.yAt( 0, rowA ), mapA, widthA, outA );
}

void replicateRow( const Plane<uint8>& sourceA, const FixedMap& mapA, int32 rowA, int32 widthA, uint8* outA )
{
    // Halves go up: 2.5 is 163840, 5 after the first shift and 3 after the second. The clamp works
    // on 64 bits, so far positions do not wrap when cast.
    const auto nearest = []( int64 positionA, int32 sizeA )
    { return int32( std::clamp<int64>( ( ( positionA >> 15 ) + 1 ) >> 1, 0, sizeA - 1 ) ); };
    int64 x = mapA.xAt( 0, rowA ), y = mapA.yAt( 0, rowA );
    for( int32 i = 0; i < widthA; ++i, x += mapA.xx, y += mapA.yx )
        outA[i] = sourceA.row( nearest( y, sourceA.height ) )[nearest( x, sourceA.width )];
}

template<class Image, class FillRow>
void warp( Image& dstImageA, const Image& srcImageA, const ets_Float2DAlt& altA, int32 widthA, int32 heightA,
           ebs_ByteArr& bufA, float scaleThresholdA, const char* signatureA, const FillRow& fillRowA )
{
    using Pixel = typename Image::value_type;
    for( const auto& [name, side] :
         { std::pair( "srcImageA.width()", srcImageA.width() ), std::pair( "srcImageA.height()", srcImageA.height() ),
           std::pair( "widthA", widthA ), std::pair( "heightA", heightA ) } )
        if( side > 0 ) // an empty picture is in order here
            eim_checkSide( signatureA, name, side );
    // Without an inverse there is no position to read, and without pixels no border to go on with.
    if( !srcImageA.size() || altA.mat.det() == 0 )
    {
        dstImageA.size( widthA, heightA );
        dstImageA.fill( Pixel{} );
        return;
    }

    FixedMap map( altA );
    const Plane<Pixel> whole = { srcImageA.data(), srcImageA.width(), srcImageA.height() };
    Plane<Pixel> source = halved( whole, map, widthA, heightA, scaleThresholdA, bufA );
    // Equal pixel pointers mean that nothing was halved and the buffer is still free. Otherwise
    // the source is in the buffer already, and the result may overwrite the image.
    if( &dstImageA == &srcImageA && source.pixels == whole.pixels )
    {
        Pixel* const copy = roomFor<Pixel>( srcImageA.size(), bufA );
        std::copy( srcImageA.begin(), srcImageA.end(), copy );
        source.pixels = copy;
    }
    // Only now, since sizing and filling may destroy the pixels of a shared image.
    dstImageA.size( widthA, heightA );
    for( int32 y = 0; y < dstImageA.height(); ++y )
        fillRowA( source, map, y, widthA, dstImageA.row( y ) );
}

// An overloaded function cannot be deduced as a template argument from its name; in the lambda the
// pixel type of the plane picks the overload.
const auto interpolate = []( const auto& sourceA, const FixedMap& mapA, int32 rowA, int32 widthA, auto* outA )
{ interpolateRow( sourceA, mapA, rowA, widthA, outA ); };

} // namespace

void eim_filterWarpInterpolation( eim_ByteImage& dstImageA, const eim_ByteImage& srcImageA, const ets_Float2DAlt& altA,
                                  int32 widthA, int32 heightA, ebs_ByteArr& bufA, float scaleThresholdA )
{
    warp( dstImageA, srcImageA, altA, widthA, heightA, bufA, scaleThresholdA,
          "void eim_filterWarpInterpolation( eim_ByteImage& dstImageA, const eim_ByteImage& srcImageA, const "
          "ets_Float2DAlt& altA, int32 widthA, int32 heightA, ebs_ByteArr& bufA, float scaleThresholdA )",
          interpolate );
}

void eim_filterWarpInterpolation( eim_UVByteImage& dstImageA, const eim_UVByteImage& srcImageA,
                                  const ets_Float2DAlt& altA, int32 widthA, int32 heightA, ebs_ByteArr& bufA,
                                  float scaleThresholdA )
{
    warp( dstImageA, srcImageA, altA, widthA, heightA, bufA, scaleThresholdA,
          "void eim_filterWarpInterpolation( eim_UVByteImage& dstImageA, const eim_UVByteImage& srcImageA, const "
          "ets_Float2DAlt& altA, int32 widthA, int32 heightA, ebs_ByteArr& bufA, float scaleThresholdA )",
          interpolate );
}

// Halving applies here too, so with a threshold set the nearest pixel may be that of a halved
// copy.
void eim_filterWarpPixelReplication( eim_ByteImage& dstImageA, const eim_ByteImage& srcImageA,
                                     const ets_Float2DAlt& altA, int32 widthA, int32 heightA, ebs_ByteArr& bufA,
                                     float scaleThresholdA )
{
    warp( dstImageA, srcImageA, altA, widthA, heightA, bufA, scaleThresholdA,
          "void eim_filterWarpPixelReplication( eim_ByteImage& dstImageA, const eim_ByteImage& srcImageA, const "
          "ets_Float2DAlt& altA, int32 widthA, int32 heightA, ebs_ByteArr& bufA, float scaleThresholdA )",
          replicateRow );
}

void eim_filterWarp( eim_ByteImage& dstImageA, const eim_ByteImage& srcImageA, const ets_Float2DAlt& altA, int32 widthA,
                     int32 heightA, ebs_ByteArr& bufA, float scaleThresholdA, bool interpolateA )
{
    if( interpolateA )
        eim_filterWarpInterpolation( dstImageA, srcImageA, altA, widthA, heightA, bufA, scaleThresholdA );
    else
        eim_filterWarpPixelReplication( dstImageA, srcImageA, altA, widthA, heightA, bufA, scaleThresholdA );
}

void eim_filterWarp( eim_UVByteImage& dstImageA, const eim_UVByteImage& srcImageA, const ets_Float2DAlt& altA,
                     int32 widthA, int32 heightA, ebs_ByteArr& bufA, float scaleThresholdA, bool interpolateA )
{
    if( !interpolateA )
        ert_raiseError( "%s:\nPixel replication is not implemented for this image type. Use interpolation.",
                        "void eim_filterWarp( eim_UVByteImage& dstImageA, .... )" );
    eim_filterWarpInterpolation( dstImageA, srcImageA, altA, widthA, heightA, bufA, scaleThresholdA );
}
