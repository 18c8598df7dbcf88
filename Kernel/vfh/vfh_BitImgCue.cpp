/*
 * Turns a grey image into one bit per pixel, 32 to a word with the leftmost pixel in the lowest
 * bit, and compares patches by counting the bits that differ. create() fills the words, from which
 * patches are read at any column, across two words if need be. The searches clip their window to
 * the image and leave the comparing to vfh_searchBits().
 */
#include "vfh_BitImgCue.h"

#include "ebs_Fields.h"
#include "eim_Scaling.h"
#include "vfh_Bits.h"
#include "vfh_BitSearch.h"

void vfh_BitImgCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width = ", widthE );
    f( "image = ", imageE );
    f( "ref graph = ", refGraph );
    f.check( widthE >= 0 && vfh_wordCount( widthE ) <= imageE.width(), "the image is narrower than its width" );
}

void vfh_BitImgCue::create( const eim_ByteImage& imageA, int32 radiusA )
{
    // At 2047 the square has 4095 * 4095 = 16769025 pixels, and 255 times that, 4276101375, still
    // fits into uint32 though not into int32.
    constexpr int32 maxRadius = 2047; // the sum of a larger square may not fit
    if( radiusA < 0 || radiusA > maxRadius )
        ert_raiseError( "%s:\nradiusA (%i) is out of range",
                        "void vfh_BitImgCue::create( const eim_ByteImage& imageA, int32 radiusA )", radiusA );
    const int32 width = imageA.width(), height = imageA.height();
    // The area is that of the whole square even at the border, where fewer pixels are summed. In
    // an even picture with radius 1, a corner pixel g is thus set, as 9 * g > 4 * g, and one
    // further inside is not, as 9 * g equals the sum.
    const auto area = uint32( ( 2 * radiusA + 1 ) * ( 2 * radiusA + 1 ) );
    eim_IntImage sums;
    eim_integrate( imageA, sums );
    widthE = width;
    imageE.size( int32( vfh_wordCount( width ) ), height );
    // The bits are only ORed in below, so the words must start at 0. Those beyond the width in the
    // last word stay 0.
    imageE.fill( 0 );
    for( int32 y = 0; y < height; ++y )
    {
        const int32* const above = sums.row( std::max( y - radiusA, 0 ) );
        const int32* const below = sums.row( std::min( y + radiusA + 1, height ) );
        for( int32 x = 0; x < width; ++x )
        {
            const int32 left = std::max( x - radiusA, 0 ), right = std::min( x + radiusA + 1, width );
            // The sum of a rectangle from four corners of the integral image, which has a row and
            // a column more than the picture; right and bottom are exclusive.
            const auto sum = uint32( below[right] - below[left] - above[right] + above[left] );
            imageE.row( y )[x / 32] |= int32( uint32( area * imageA.row( y )[x] > sum ) << x % 32 );
        }
    }
}

// From xA on; beyond the last word they are 0.
uint32 vfh_BitImgCue::bitsAt( int32 xA, int32 yA ) const
{
    const int32* const words = imageE.row( yA ) + xA / 32;
    // With both words in 64 bits, a shift by 0 needs no special case. From x = 5 on, bits 5 to 31
    // of the first word are followed by bits 0 to 4 of the next. The casts to uint32 keep a set
    // top bit from spreading.
    const uint64 next = xA / 32 + 1 < imageE.width() ? uint32( words[1] ) : 0;
    return uint32( ( next << 32 | uint32( words[0] ) ) >> xA % 32 );
}

void vfh_BitImgCue::checkPlace( int32 xA, int32 yA, int32 sideA, const char* signatureA ) const
{
    if( yA < 0 || yA > imageE.height() - sideA )
        ert_raiseError( "%s:yA (%i) is out of range", signatureA, yA );
    // Columns count up to the end of the last word, not to the width: a picture 37 pixels wide has
    // 64 of them.
    if( xA < 0 || xA > int64( imageE.width() ) * 32 - sideA )
        ert_raiseError( "%s:xA (%i) is out of range", signatureA, xA );
}

void vfh_BitImgCue::getPatch32( int32 xA, int32 yA, uint32* arrA ) const
{
    checkPlace( xA, yA, 32, "void vfh_BitImgCue::getPatch32( int32 xA, int32 yA, uint32* arrA ) const" );
    for( int32 i = 0; i < 32; ++i )
        arrA[i] = bitsAt( xA, yA + i );
}

void vfh_BitImgCue::getPatch16( int32 xA, int32 yA, uint32* arrA ) const
{
    checkPlace( xA, yA, 16, "void vfh_BitImgCue::getPatch16( int32 xA, int32 yA, uint32* arrA ) const" );
    // The even row goes into the lower half of the word and the odd one into the upper half.
    for( int32 i = 0; i < 8; ++i )
        arrA[i] = ( bitsAt( xA, yA + 2 * i ) & 0xFFFF ) | bitsAt( xA, yA + 2 * i + 1 ) << 16;
}

uint32 vfh_BitImgCue::err32( int32 xA, int32 yA, const uint32* patchA ) const
{
    checkPlace( xA, yA, 32, "uint32 vfh_BitImgCue::err32( int32 xA, int32 yA, const uint32* patchA ) const" );
    uint32 patch[32];
    getPatch32( xA, yA, patch );
    return vfh_bitDist32x32( patch, patchA );
}

uint32 vfh_BitImgCue::err16( int32 xA, int32 yA, const uint32* patchA ) const
{
    uint32 patch[8];
    getPatch16( xA, yA, patch );
    return vfh_bitDist( patch, patchA, 8 );
}

uint32 vfh_BitImgCue::search( const ets_Int2DVec& beginA, int32 dxA, int32 dyA, int32 sideA, const uint32* patchA,
                              int32& bestXA, int32& bestYA ) const
{
    // The end is exclusive, so with 128 columns and a side of 32 the last x tried is 95. It is
    // counted from the beginning before clipping: from -10 with a count of 50, the places are 0 to
    // 39.
    const auto end = [sideA]( int32 firstA, int32 countA, int64 sizeA )
    { return int32( std::min( int64( firstA ) + countA, sizeA - sideA ) ); };
    const ets_IntRect places( std::max( beginA.x, 0 ), std::max( beginA.y, 0 ),
                              end( beginA.x, dxA, imageE.width() * int64( 32 ) ),
                              end( beginA.y, dyA, imageE.height() ) );
    ets_Int2DVec best( bestXA, bestYA );
    const uint32 error = vfh_searchBits( imageE, places, sideA, patchA, vfh_ROWS, best );
    bestXA = best.x;
    bestYA = best.y;
    return error;
}

uint32 vfh_BitImgCue::search32( int32 xA, int32 yA, int32 dxA, int32 dyA, const uint32* patchA, int32& bestXA,
                                int32& bestYA ) const
{
    return search( { xA, yA }, dxA, dyA, 32, patchA, bestXA, bestYA );
}

uint32 vfh_BitImgCue::search16( int32 xA, int32 yA, int32 dxA, int32 dyA, const uint32* patchA, int32& bestXA,
                                int32& bestYA ) const
{
    return search( { xA, yA }, dxA, dyA, 16, patchA, bestXA, bestYA );
}
