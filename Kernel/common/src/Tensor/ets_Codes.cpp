#include "ets_Codes.h"

#include "ebs_Number.h"
#include "ets_FloatVec.h"

float ets_Codes::pack( const ets_FloatVec& vecA, int32 bitsA, ebs_ShortArr& wordsA )
{
    const float largest = vecA.size() ? std::max( vecA.max(), -vecA.min() ) : 0;
    const int32 largestCode = ( 1 << ( bitsA - 1 ) ) - 1;
    const float scale = largest > 0 ? float( largestCode ) / largest : 1;

    wordsA.size( wordCount( vecA.size(), bitsA ) );
    wordsA.fill( 0 );
    for( int32 i = 0; i < vecA.size(); ++i )
    {
        const uint32 code = uint32( ebs_round( vecA[i] * scale ) ) & ( ( 1u << bitsA ) - 1 );
        const int64 position = int64( i ) * bitsA;
        const uint32 placed = code << ( position % 16 );
        int16* const word = wordsA.data() + position / 16;
        word[0] = int16( word[0] | placed );
        if( placed >> 16 )
            word[1] = int16( placed >> 16 );
    }
    return largest / float( largestCode << ( 16 - bitsA ) );
}

// Sixteen codes fill as many words as a code has bits. At the top of 16 bits they keep their signs.
template<int32 bits>
void ets_Codes::decodeSixteens( const Word* __restrict wordsA, int32 countA, int16* __restrict valuesA )
{
    if constexpr( bits == 2 || bits == 4 || bits == 8 ) // none lies across two words: this becomes vector code
    {
        constexpr int32 perWord = 16 / bits;
        constexpr uint16 mask = uint16( 0xffff << ( 16 - bits ) );
        for( const Word* const end = wordsA + countA * bits; wordsA != end; ++wordsA, valuesA += perWord )
            for( int32 i = 0; i < perWord; ++i )
                valuesA[i] = int16( uint16( *wordsA << ( 16 - bits - i * bits ) ) & mask );
        return;
    }
    for( int32 group = 0; group < countA; ++group, wordsA += bits, valuesA += 16 )
        for( int32 i = 0; i < 16; ++i )
        {
            const int32 word = i * bits / 16, shift = i * bits % 16;
            uint32 code = uint32( wordsA[word] ) >> shift;
            if( shift + bits > 16 )
                code |= uint32( wordsA[word + 1] ) << ( 16 - shift );
            valuesA[i] = int16( code << ( 16 - bits ) );
        }
}

int32 ets_Codes::decode( int32 firstA, int16* valuesA ) const
{
    using Decoder = void ( * )( const Word* wordsA, int32 countA, int16* valuesA );
    static constexpr Decoder decoders[] = { nullptr,
                                            nullptr,
                                            decodeSixteens<2>,
                                            decodeSixteens<3>,
                                            decodeSixteens<4>,
                                            decodeSixteens<5>,
                                            decodeSixteens<6>,
                                            decodeSixteens<7>,
                                            decodeSixteens<8>,
                                            decodeSixteens<9>,
                                            decodeSixteens<10>,
                                            decodeSixteens<11>,
                                            decodeSixteens<12>,
                                            decodeSixteens<13>,
                                            decodeSixteens<14>,
                                            decodeSixteens<15>,
                                            decodeSixteens<16> };
    const int32 count = std::min( blockSize, sizeE - firstA ), whole = count / 16;
    const Word* const words = wordsE + int64( firstA ) * bitsE / 16;
    decoders[bitsE]( words, whole, valuesA );
    if( count % 16 )
    {
        Word rest[16] = {};
        std::copy( words + whole * bitsE, wordsE + wordCount( sizeE, bitsE ), rest );
        decoders[bitsE]( rest, 1, valuesA + whole * 16 );
    }
    return count;
}
