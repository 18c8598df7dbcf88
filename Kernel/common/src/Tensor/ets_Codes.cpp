/*
 * Packs floats into a gapless stream of signed codes and unpacks them a block at a time. Packing
 * scales, rounds and places one code after another; decoding finds the bytes of a block and hands
 * groups of sixteen codes to a routine compiled for their width. Widths that divide 16 are shifted
 * out of whole words, the others gathered eight at a time by byte shuffles. Either way a code ends
 * in the top bits of an int16, so codes of different widths can be multiplied alike.
 */
#include "ets_Codes.h"

#include "ebs_Number.h"
#include "ert_Clones.h"
#include "ets_FloatVec.h"

#include <cstring>
#include <utility>

float ets_Codes::pack( const ets_FloatVec& vecA, int32 bitsA, ebs_ShortArr& wordsA )
{
    // An empty or all-zero vector has no largest number: the scale is then 1, every code 0 and the
    // returned factor 0.
    const float largest = vecA.size() ? std::max( vecA.max(), -vecA.min() ) : 0;
    const int32 largestCode = ( 1 << ( bitsA - 1 ) ) - 1;
    const float scale = largest > 0 ? float( largestCode ) / largest : 1;

    wordsA.size( wordCount( vecA.size(), bitsA ) );
    wordsA.fill( 0 );
    for( int32 i = 0; i < vecA.size(); ++i )
    {
        // The mask removes the sign bits above the code, which would otherwise run into the codes
        // that follow.
        const uint32 code = uint32( ebs_round( vecA[i] * scale ) ) & ( ( 1u << bitsA ) - 1 );
        const int64 position = int64( i ) * bitsA;
        const uint32 placed = code << ( position % 16 );
        int16* const word = wordsA.data() + position / 16;
        word[0] = int16( word[0] | placed );
        // A code may cross into the next word: of 5-bit codes, number 3 begins at bit 15 and
        // leaves four bits over. Nothing has been put into that word yet, so it is assigned.
        if( placed >> 16 )
            word[1] = int16( placed >> 16 );
    }
    // With 8 bits and a largest number of 1, 0.5 becomes code 64, is decoded as 64 * 256 = 16384
    // and, divided by 127 * 256, gives 64 / 127.
    return largest / float( largestCode << ( 16 - bitsA ) );
}

#define INLINE inline __attribute__( ( always_inline ) ) // into each clone

using Pairs = uint16 __attribute__( ( vector_size( 16 ) ) );

// Eight codes fill as many bytes as one of them has bits. These are the byte in which each begins and the next one.
template<int32 bits>
static INLINE Pairs pairsOf( const uint8* bytesA )
{
    uint8 __attribute__( ( vector_size( 16 ) ) ) bytes;
    std::memcpy( &bytes, bytesA, sizeof bytes );
    constexpr auto at = []( int32 codeA ) { return codeA * bits / 8; };
    return Pairs( __builtin_shufflevector( bytes, bytes, at( 0 ), at( 0 ) + 1, at( 1 ), at( 1 ) + 1, at( 2 ),
                                           at( 2 ) + 1, at( 3 ), at( 3 ) + 1, at( 4 ), at( 4 ) + 1, at( 5 ),
                                           at( 5 ) + 1, at( 6 ), at( 6 ) + 1, at( 7 ), at( 7 ) + 1 ) );
}

// Factors bring the codes to the top of 16 bits, where they keep their signs; below them stands what lies beside them.
// Those of up to ten bits never reach a third byte.
template<int32 bits>
static INLINE Pairs eightCodes( const uint8* bytesA )
{
    constexpr int32 room = bits <= 10 ? 16 - bits : 8;
    // A multiplication shifts each lane by its own distance. Code 1 of 5 bits begins at bit 5 of
    // its pair; the factor 1 << 6 moves it to bit 11, so that it ends at bit 15.
    constexpr auto factor = []( int32 codeA ) { return uint16( 1 << ( room - codeA * bits % 8 ) ); };
    constexpr Pairs factors = { factor( 0 ), factor( 1 ), factor( 2 ), factor( 3 ),
                                factor( 4 ), factor( 5 ), factor( 6 ), factor( 7 ) };
    const Pairs pairs = pairsOf<bits>( bytesA );
    if constexpr( bits <= 10 )
        return pairs * factors;
    else
    {
        // Code 1 of 12 bits begins in the middle of byte 1. Its low four bits come from there and
        // land in bits 4 to 7, the other eight come from byte 2 and land in bits 8 to 15.
        const Pairs lower = ( pairs & 255 ) * factors, upper = pairsOf<bits>( bytesA + 1 ) * factors;
        return lower >> ( bits - 8 ) | upper << ( 16 - bits );
    }
}

// Sixteen codes fill as many words as one of them has bits.
template<int32 bits>
static INLINE void decodeSixteens( const uint8* __restrict bytesA, int32 countA, int16* __restrict valuesA )
{
    constexpr uint16 mask = uint16( 0xffff << ( 16 - bits ) );
    if constexpr( 16 % bits == 0 ) // none lies across two words
    {
        using Word __attribute__( ( may_alias ) ) = uint16;
        constexpr int32 perWord = 16 / bits;
        const Word* words = reinterpret_cast<const Word*>( bytesA );
        for( const Word* const end = words + countA * bits; words != end; ++words, valuesA += perWord )
            for( int32 i = 0; i < perWord; ++i )
                valuesA[i] = int16( uint16( *words << ( 16 - bits - i * bits ) ) & mask );
    }
    else
        for( int32 sixteen = 0; sixteen < countA; ++sixteen )
            for( int32 half = 0; half < 2; ++half, bytesA += bits, valuesA += 8 )
            {
                const Pairs codes = eightCodes<bits>( bytesA ) & mask;
                std::memcpy( valuesA, &codes, sizeof codes );
            }
}

// Turns the run-time width into a template argument: the sequence 0 to 14 stands for 2 to 16 bits,
// and only the matching width decodes.
template<int32... bits>
static INLINE void decodeAny( const uint8* bytesA, int32 bitsA, int32 countA, int16* valuesA,
                              std::integer_sequence<int32, bits...> )
{
    ( ( bitsA == bits + 2 ? decodeSixteens<bits + 2>( bytesA, countA, valuesA ) : void() ), ... );
}
ERT_CLONES static void decodeSixteens( const uint8* bytesA, int32 bitsA, int32 countA, int16* valuesA )
{
    decodeAny( bytesA, bitsA, countA, valuesA, std::make_integer_sequence<int32, 15>() );
}

int32 ets_Codes::decode( int32 firstA, int16* valuesA ) const
{
    // The worst case is 15 bits: the second eight begin at byte 15, and their upper bytes are
    // loaded from 16 up to 31.
    constexpr int32 reach = 32; // bytes that may be read from the first one of sixteen codes on
    const int32 count = std::min( blockSize, sizeE - firstA ), sixteens = ( count + 15 ) / 16;
    const uint8* const bytes = bytesE + int64( firstA ) * bitsE / 8;
    const int64 byteCount = 2 * int64( wordCount( sizeE - firstA, bitsE ) );
    // Only groups with the full reach inside the packed words are decoded in place.
    const int32 inner = int32( std::min<int64>( sixteens, std::max<int64>( byteCount - reach, 0 ) / ( 2 * bitsE ) ) );
    decodeSixteens( bytes, bitsE, inner, valuesA );
    if( inner < sixteens )
    {
        // Fewer than 64 bytes are left here, and the last group may read 32 from its start, so 96
        // suffice. Whole groups are written: for 17 codes valuesA needs room for 32.
        uint8 last[3 * reach] = {};
        std::copy( bytes + 2 * bitsE * inner, bytes + byteCount, last );
        decodeSixteens( last, bitsE, sixteens - inner, valuesA + 16 * inner );
    }
    return count;
}
