#pragma once

#include "ebs_IntArr.h"

// Strings of bits, the first of which is the lowest one of the first word.

constexpr int64 vfh_wordCount( int64 bitsA )
{
    return ( bitsA + 31 ) / 32;
}
inline const uint32* vfh_words( const ebs_IntArr& arrA )
{
    return reinterpret_cast<const uint32*>( arrA.data() );
}

uint32 vfh_bitDist( const uint32* aA, const uint32* bA, int32 nA ); // how many bits of so many words differ
inline uint32 vfh_bitDist32x32( const uint32* aA, const uint32* bA )
{
    return vfh_bitDist( aA, bA, 32 );
}

float vfh_bitSim( const uint32* aA, const uint32* bA, int32 bitsA ); // which part of so many bits agrees; 0 of none
