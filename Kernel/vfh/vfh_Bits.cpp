/*
 * Counts the bits in which two strings differ and turns the count into the share that agrees. With
 * NEON, vfh_bitDist takes whole vectors first and leaves the remaining words to the plain loop,
 * which does everything elsewhere.
 */
#include "vfh_Bits.h"

#include "ert_Clones.h"
#include "vbf_Bits.h"

#include <cstring>

ERT_CLONES uint32 vfh_bitDist( const uint32* aA, const uint32* bA, int32 nA )
{
    uint32 dist = 0;
    int32 i = 0;
#if defined( __ARM_NEON )
    vbf_Words sums = {};
    for( ; i + vbf_lanes <= nA; i += vbf_lanes )
    {
        vbf_Words a, b;
        std::memcpy( &a, aA + i, sizeof a );
        std::memcpy( &b, bA + i, sizeof b );
        a ^= b;
        vbf_countBits( a );
        sums += a;
    }
    for( int32 lane = 0; lane < vbf_lanes; ++lane )
        dist += sums[lane];
#endif
    for( ; i < nA; ++i )
    {
        uint32 differing = aA[i] ^ bA[i];
        vbf_countBits( differing );
        dist += differing;
    }
    return dist;
}

float vfh_bitSim( const uint32* aA, const uint32* bA, int32 bitsA )
{
    if( bitsA <= 0 )
        return 0;
    const int32 whole = bitsA / 32, rest = bitsA % 32;
    uint32 dist = vfh_bitDist( aA, bA, whole );
    // Shifts out the bits behind the end: of 100 bits, 4 remain and move up by 28.
    if( rest > 0 )
        dist += uint32( vbf_bitCount( ( aA[whole] ^ bA[whole] ) << ( 32 - rest ) ) );
    return float( uint32( bitsA ) - dist ) / float( bitsA );
}
