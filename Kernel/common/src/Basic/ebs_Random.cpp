#include "ebs_Random.h"

#include "ebs_Number.h"

// The "minimal standard" of Park and Miller.
static constexpr uint32 modulus = 2147483647;

int32 ebs_random( int32 seedA )
{
    const uint64 seed = std::clamp( uint32( seedA ), 1u, modulus - 1 );
    return int32( seed * 16807 % modulus );
}

double ebs_randomDouble( double xA )
{
    const uint32 seed = ebs_toUInt32( std::floor( 0.5 + xA * modulus ) );
    return ebs_random( int32( seed ) ) * ( 1.0 / modulus );
}
