#pragma once

#include "ebs_ShortArr.h"

class ets_FloatVec;

// Signed codes of 2 to 16 bits, packed into 16-bit words from the lowest bit up. The words may stand anywhere, those of
// stored templates among words of 32 bits.
class ets_Codes
{
public:
    static constexpr int32 blockSize = 256;

    ets_Codes( const void* wordsA, int32 sizeA, int32 bitsA )
        : wordsE( static_cast<const Word*>( wordsA ) ), sizeE( sizeA ), bitsE( bitsA )
    {
    }
    static int32 wordCount( int32 sizeA, int32 bitsA ) { return int32( int64( sizeA ) * bitsA / 16 ) + 1; }

    // Takes the nearest codes, the largest number having the largest one. Returns what a code, at the top of 16 bits,
    // is to be multiplied by.
    static float pack( const ets_FloatVec& vecA, int32 bitsA, ebs_ShortArr& wordsA );

    // The codes of a block, at the top of 16 bits, from a multiple of its size on. Returns how many there are.
    int32 decode( int32 firstA, int16* valuesA ) const;

    // The sum of what productA gives for each code and the one in its place among as many others.
    template<class Product>
    auto sumOf( const ets_Codes& othersA, const Product& productA ) const
    {
        int16 values[blockSize], others[blockSize];
        decltype( productA( 0, 0 ) ) sum = 0;
        for( int32 first = 0; first < sizeE; first += blockSize )
        {
            const int32 count = decode( first, values );
            othersA.decode( first, others );
            for( int32 i = 0; i < count; ++i )
                sum += productA( values[i], others[i] );
        }
        return sum;
    }

private:
    using Word = uint16 __attribute__( ( may_alias ) );
    template<int32 bits>
    static void decodeSixteens( const Word* wordsA, int32 countA, int16* valuesA );

    const Word* wordsE;
    int32 sizeE;
    int32 bitsE;
};
