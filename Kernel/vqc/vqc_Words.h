#pragma once

#include "ert_Types.h"

#include <cstring>

// How the words of a template guard themselves. Sizes and indexes are in words.

uint32 vqc_wordSum( const uint32* dataA, int32 sizeA );
uint32 vqc_wordParity( uint32 wordA ); // 1 when the number of set bits is odd

// A float travels as the word of its bits.
inline uint32 vqc_toWord( float valueA )
{
    uint32 word;
    std::memcpy( &word, &valueA, sizeof word );
    return word;
}
inline float vqc_toFloat( uint32 wordA )
{
    float value;
    std::memcpy( &value, &wordA, sizeof value );
    return value;
}

// Completes the checksum by the word at that index.
void vqc_checksumSetup( uint32* dataA, int32 sizeA, int32 idxA );

// A Hamming code finds one flipped bit. Two words hold it, the second one with the opposite sign, which leaves the
// checksum as it is; it covers all others.
constexpr int32 vqc_parityWord = 4; // the first of them in a template
enum vqc_HammingResult : int32
{
    vqc_SOUND,
    vqc_ONE_BIT,      // which can be mended
    vqc_DAMAGED,      // more than that
    vqc_OUT_OF_RANGE, // the index of one of the two, or of the bit
};
uint32 vqc_hammingParity( const uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA );
void vqc_hammingSetup( uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA );
vqc_HammingResult vqc_hammingCheck( const uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA );
vqc_HammingResult vqc_hammingRepair( uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA );
