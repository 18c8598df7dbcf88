#pragma once

#include "ebs_ShortArr.h"

class ets_FloatVec;

// Signed codes of 2 to 16 bits, packed into 16-bit words from the lowest bit up. The words may stand anywhere, those of
// stored templates among words of 32 bits.
class ets_Codes
{
public:
    static constexpr int32 blockSize = 1024;

    ets_Codes( const void* wordsA, int32 sizeA, int32 bitsA )
        : bytesE( static_cast<const uint8*>( wordsA ) ), sizeE( sizeA ), bitsE( bitsA )
    {
    }
    static int32 wordCount( int32 sizeA, int32 bitsA ) { return int32( int64( sizeA ) * bitsA / 16 ) + 1; }

    // Takes the nearest codes, the largest number having the largest one. Returns what a code, at the top of 16 bits,
    // is to be multiplied by.
    static float pack( const ets_FloatVec& vecA, int32 bitsA, ebs_ShortArr& wordsA );

    // The codes of a block, at the top of 16 bits, from a multiple of its size on. Returns how many there are.
    int32 decode( int32 firstA, int16* valuesA ) const;

    // The sum of what productA( values, others, count ) gives for the codes of each block and those in their places
    // among as many others.
    template<class Product>
    auto sumOf( const ets_Codes& othersA, const Product& productA ) const
    {
        int16 values[blockSize], others[blockSize];
        decltype( productA( values, others, 0 ) ) sum = 0;
        for( int32 first = 0; first < sizeE; first += blockSize )
        {
            const int32 count = decode( first, values );
            othersA.decode( first, others );
            sum += productA( values, others, count );
        }
        return sum;
    }

private:
    const uint8* bytesE;
    int32 sizeE;
    int32 bitsE;
};
