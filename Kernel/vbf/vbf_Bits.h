#pragma once

#include "ert_Types.h"

#include <cstring>
#if defined( __ARM_NEON )
#include <arm_neon.h>
#endif

// Words of eight neighbours, side by side in one register.
using vbf_Words = uint32 __attribute__( ( vector_size( 32 ) ) );
inline constexpr int32 vbf_lanes = 8;

// The number of bits that are set. It takes words side by side too.
template<class Words>
inline void vbf_countBits( Words& wordsA )
{
    wordsA = wordsA - ( ( wordsA >> 1 ) & 0x55555555u );
    wordsA = ( wordsA & 0x33333333u ) + ( ( wordsA >> 2 ) & 0x33333333u );
    wordsA = ( wordsA + ( wordsA >> 4 ) ) & 0x0F0F0F0Fu;
    wordsA = wordsA + ( wordsA >> 8 );
    wordsA = ( wordsA + ( wordsA >> 16 ) ) & 0x3Fu;
}
#if defined( __ARM_NEON )
// The processor counts those of bytes.
inline void vbf_countBits( vbf_Words& wordsA )
{
    uint32x4_t halves[2];
    std::memcpy( halves, &wordsA, sizeof halves );
    for( uint32x4_t& half : halves )
        half = vpaddlq_u16( vpaddlq_u8( vcntq_u8( vreinterpretq_u8_u32( half ) ) ) );
    std::memcpy( &wordsA, halves, sizeof halves );
}
#endif
inline int32 vbf_bitCount( uint32 wordA )
{
    vbf_countBits( wordA );
    return int32( wordA );
}
