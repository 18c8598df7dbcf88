/*
 * Slides a patch of bits over a bit image and finds the place where the fewest bits differ.
 * vfh_searchBits goes through the places column by column: ColumnPair fetches the words once for
 * up to 32 neighbouring columns, shiftColumns lines them up with x, and leastError counts for
 * vbf_lanes places below one another at a time. The buffers for rows and errors are vbf_lanes
 * longer than the places need, since whole vectors are loaded and stored past the last place.
 */
#include "vfh_BitSearch.h"

#include "ert_Clones.h"
#include "vbf_Bits.h"

#include <cstring>
#include <vector>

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
        // This digit still holds what earlier halves left in it, so three words of equal weight
        // meet here. Their sum bit stays in the digit, and the majority of the three goes up as
        // the carry, worth twice as much.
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
        // The digits must start at zero, as addDiffering adds to them. With 5 levels and all 32
        // words differing, only the highest digit is set, and 32 bits << 5 gives 1024.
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

ERT_CLONES static uint32 leastError32( const uint32* rowsA, const uint32* patchA, int32 countA, uint32* errorsA )
{
    return leastError<5, 1>( rowsA, patchA, countA, errorsA );
}
ERT_CLONES static uint32 leastError16( const uint32* rowsA, const uint32* patchA, int32 countA, uint32* errorsA )
{
    return leastError<3, 2>( rowsA, patchA, countA, errorsA );
}

// A column of words, and the one to its right.
struct ColumnPair
{
    ColumnPair( const eim_IntImage& imageA, int32 columnA, int32 yA, int32 countA )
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

ERT_CLONES static void shiftColumns( const uint32* __restrict leftA, const uint32* __restrict rightA, int32 shiftA,
                                     int32 countA, uint32* __restrict rowsA )
{
    // The right word is shifted in two steps because a shift by 32 is undefined: at shift 0 it
    // drops out altogether, at shift 5 it moves up by 27.
    for( int32 i = 0; i < countA; ++i )
        rowsA[i] = leftA[i] >> shiftA | rightA[i] << 1 << ( 31 - shiftA );
}

uint32 vfh_searchBits( const eim_IntImage& imageA, const ets_IntRect& placesA, int32 sideA, const uint32* patchA,
                       vfh_Order orderA, ets_Int2DVec& bestA )
{
    uint32 best = ~0u;
    if( placesA.width() <= 0 || placesA.height() <= 0 )
        return best;
    const int32 count = placesA.height(), rowCount = count + sideA - 1;
    std::vector<uint32> rows( size_t( rowCount + vbf_lanes ) ), errors( size_t( count + vbf_lanes ) );
    for( int32 x = placesA.vecMin.x; x < placesA.vecMax.x; )
    {
        const ColumnPair columns( imageA, x / 32, placesA.vecMin.y, rowCount );
        for( const int32 end = std::min( x / 32 * 32 + 32, placesA.vecMax.x ); x < end; ++x )
        {
            shiftColumns( columns.left.data(), columns.right.data(), x % 32, rowCount, rows.data() );
            // Packs each row with the one below into a word, as the patch has them, so
            // leastError16 steps two rows at a time. Going upwards, rows[i + 1] is still unpacked
            // when it is read.
            if( sideA == 16 )
                for( int32 i = 0; i < rowCount; ++i )
                    rows[i] = ( rows[i] & 0xFFFF ) | rows[i + 1] << 16;
            const uint32 least =
                ( sideA == 16 ? leastError16 : leastError32 )( rows.data(), patchA, count, errors.data() );
            // Columns are visited from left to right, so in column order an equal result further
            // right never wins. In row order it wins only if it lies higher up.
            if( least > best || ( least == best && orderA == vfh_COLUMNS ) )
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
