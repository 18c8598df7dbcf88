#include "vfh_BitImgCue.h"

#include "ebs_Fields.h"
#include "eim_Clones.h"
#include "eim_Scaling.h"
#include "vbf_Bits.h"
#include "vfh_Bits.h"

#include <cstring>
#include <vector>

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
    constexpr int32 maxRadius = 2047; // the sum of a larger square may not fit
    if( radiusA < 0 || radiusA > maxRadius )
        ert_raiseError( "%s:\nradiusA (%i) is out of range",
                        "void vfh_BitImgCue::create( const eim_ByteImage& imageA, int32 radiusA )", radiusA );
    const int32 width = imageA.width(), height = imageA.height();
    const auto area = uint32( ( 2 * radiusA + 1 ) * ( 2 * radiusA + 1 ) );
    eim_IntImage sums;
    eim_integrate( imageA, sums );
    widthE = width;
    imageE.size( int32( vfh_wordCount( width ) ), height );
    imageE.fill( 0 );
    for( int32 y = 0; y < height; ++y )
    {
        const int32* const above = sums.row( std::max( y - radiusA, 0 ) );
        const int32* const below = sums.row( std::min( y + radiusA + 1, height ) );
        for( int32 x = 0; x < width; ++x )
        {
            const int32 left = std::max( x - radiusA, 0 ), right = std::min( x + radiusA + 1, width );
            const auto sum = uint32( below[right] - below[left] - above[right] + above[left] );
            imageE.row( y )[x / 32] |= int32( uint32( area * imageA.row( y )[x] > sum ) << x % 32 );
        }
    }
}

// From xA on; beyond the last word they are 0.
uint32 vfh_BitImgCue::bitsAt( int32 xA, int32 yA ) const
{
    const int32* const words = imageE.row( yA ) + xA / 32;
    const uint64 next = xA / 32 + 1 < imageE.width() ? uint32( words[1] ) : 0;
    return uint32( ( next << 32 | uint32( words[0] ) ) >> xA % 32 );
}

template<int32 side>
void vfh_BitImgCue::checkPlace( int32 xA, int32 yA, const char* signatureA ) const
{
    if( yA < 0 || yA > imageE.height() - side )
        ert_raiseError( "%s:yA (%i) is out of range", signatureA, yA );
    if( xA < 0 || xA > int64( imageE.width() ) * 32 - side )
        ert_raiseError( "%s:xA (%i) is out of range", signatureA, xA );
}

void vfh_BitImgCue::getPatch32( int32 xA, int32 yA, uint32* arrA ) const
{
    checkPlace<32>( xA, yA, "void vfh_BitImgCue::getPatch32( int32 xA, int32 yA, uint32* arrA ) const" );
    for( int32 i = 0; i < 32; ++i )
        arrA[i] = bitsAt( xA, yA + i );
}

void vfh_BitImgCue::getPatch16( int32 xA, int32 yA, uint32* arrA ) const
{
    checkPlace<16>( xA, yA, "void vfh_BitImgCue::getPatch16( int32 xA, int32 yA, uint32* arrA ) const" );
    for( int32 i = 0; i < 8; ++i )
        arrA[i] = ( bitsAt( xA, yA + 2 * i ) & 0xFFFF ) | bitsAt( xA, yA + 2 * i + 1 ) << 16;
}

uint32 vfh_BitImgCue::err32( int32 xA, int32 yA, const uint32* patchA ) const
{
    checkPlace<32>( xA, yA, "uint32 vfh_BitImgCue::err32( int32 xA, int32 yA, const uint32* patchA ) const" );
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

// Counts for each bit how many words of a patch differ in it, at eight places below one another side by side. A number
// of 2 to the power of levels words is added up without carrying through: its digits of base 2 stand apart, the highest
// one in the carry.
template<int32 levels, int32 step>
[[gnu::always_inline]] inline void addDiffering( const uint32* rowsA, const uint32* patchA, vbf_Words* digitsA,
                                                 vbf_Words& carryA )
{
    if constexpr( levels == 0 )
    {
        std::memcpy( &carryA, rowsA, sizeof carryA );
        carryA ^= *patchA;
    }
    else
    {
        constexpr int32 half = 1 << ( levels - 1 );
        vbf_Words first, second;
        addDiffering<levels - 1, step>( rowsA, patchA, digitsA, first );
        addDiffering<levels - 1, step>( rowsA + half * step, patchA + half, digitsA, second );
        vbf_Words& digit = digitsA[levels - 1];
        const vbf_Words odd = first ^ second;
        carryA = ( first & second ) | ( odd & digit );
        digit ^= odd;
    }
}

template<int32 levels, int32 step>
[[gnu::always_inline]] inline uint32 leastError( const uint32* rowsA, const uint32* patchA, int32 countA,
                                                 uint32* errorsA )
{
    for( int32 i = 0; i < countA; i += vbf_lanes )
    {
        vbf_Words digits[levels + 1] = {}, errors = {};
        addDiffering<levels, step>( rowsA + i, patchA, digits, digits[levels] );
        for( int32 level = 0; level <= levels; ++level )
        {
            vbf_countBits( digits[level] );
            errors += digits[level] << level;
        }
        std::memcpy( errorsA + i, &errors, sizeof errors );
    }
    uint32 least = ~0u;
    for( int32 i = 0; i < countA; ++i )
        least = std::min( least, errorsA[i] );
    return least;
}

EIM_CLONES static uint32 leastError32( const uint32* rowsA, const uint32* patchA, int32 countA, uint32* errorsA )
{
    return leastError<5, 1>( rowsA, patchA, countA, errorsA );
}
EIM_CLONES static uint32 leastError16( const uint32* rowsA, const uint32* patchA, int32 countA, uint32* errorsA )
{
    return leastError<3, 2>( rowsA, patchA, countA, errorsA );
}

// A column of words, and the one to its right.
struct Columns
{
    Columns( const eim_IntImage& imageA, int32 columnA, int32 yA, int32 countA )
        : left( size_t( countA ) ), right( size_t( countA ) )
    {
        for( int32 i = 0; i < countA; ++i )
        {
            const int32* const words = imageA.row( yA + i ) + columnA;
            left[size_t( i )] = uint32( words[0] );
            right[size_t( i )] = columnA + 1 < imageA.width() ? uint32( words[1] ) : 0;
        }
    }
    std::vector<uint32> left, right;
};

EIM_CLONES static void shiftColumns( const uint32* __restrict leftA, const uint32* __restrict rightA, int32 shiftA,
                                     int32 countA, uint32* __restrict rowsA )
{
    for( int32 i = 0; i < countA; ++i )
        rowsA[i] = leftA[i] >> shiftA | rightA[i] << 1 << ( 31 - shiftA );
}

template<int32 side>
uint32 vfh_BitImgCue::search( const ets_IntRect& placesA, const uint32* patchA, bool byRowsA,
                              ets_Int2DVec& bestA ) const
{
    uint32 best = ~0u;
    if( placesA.width() <= 0 || placesA.height() <= 0 )
        return best;
    const int32 count = placesA.height(), rowCount = count + side - 1;
    std::vector<uint32> rows( size_t( rowCount + vbf_lanes ) ), errors( size_t( count + vbf_lanes ) );
    for( int32 x = placesA.vecMin.x; x < placesA.vecMax.x; )
    {
        const Columns columns( imageE, x / 32, placesA.vecMin.y, rowCount );
        for( const int32 end = std::min( x / 32 * 32 + 32, placesA.vecMax.x ); x < end; ++x )
        {
            shiftColumns( columns.left.data(), columns.right.data(), x % 32, rowCount, rows.data() );
            if( side == 16 )
                for( int32 i = 0; i < rowCount; ++i )
                    rows[i] = ( rows[i] & 0xFFFF ) | rows[i + 1] << 16;
            const uint32 least =
                ( side == 16 ? leastError16 : leastError32 )( rows.data(), patchA, count, errors.data() );
            if( least > best || ( least == best && !byRowsA ) )
                continue;
            const auto found = std::find( errors.begin(), errors.end(), least );
            const int32 y = placesA.vecMin.y + int32( found - errors.begin() );
            if( least < best || y < bestA.y )
                bestA = { x, y };
            best = least;
        }
    }
    return best;
}

template<int32 side>
uint32 vfh_BitImgCue::searchWindow( int32 xA, int32 yA, int32 dxA, int32 dyA, const uint32* patchA, int32& bestXA,
                                    int32& bestYA ) const
{
    const auto end = []( int32 beginA, int32 countA, int64 sizeA )
    { return int32( std::min( int64( beginA ) + countA, sizeA - side ) ); };
    ets_Int2DVec best( bestXA, bestYA );
    const uint32 error =
        search<side>( { std::max( xA, 0 ), std::max( yA, 0 ), end( xA, dxA, imageE.width() * int64( 32 ) ),
                        end( yA, dyA, imageE.height() ) },
                      patchA, true, best );
    bestXA = best.x;
    bestYA = best.y;
    return error;
}

uint32 vfh_BitImgCue::search32( int32 xA, int32 yA, int32 dxA, int32 dyA, const uint32* patchA, int32& bestXA,
                                int32& bestYA ) const
{
    return searchWindow<32>( xA, yA, dxA, dyA, patchA, bestXA, bestYA );
}

uint32 vfh_BitImgCue::search16( int32 xA, int32 yA, int32 dxA, int32 dyA, const uint32* patchA, int32& bestXA,
                                int32& bestYA ) const
{
    return searchWindow<16>( xA, yA, dxA, dyA, patchA, bestXA, bestYA );
}

uint32 vfh_BitImgCue::searchColumns32( const ets_IntRect& placesA, const uint32* patchA, ets_Int2DVec& bestA ) const
{
    return search<32>( placesA, patchA, false, bestA );
}
