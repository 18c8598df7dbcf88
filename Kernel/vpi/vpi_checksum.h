#pragma once

#include "ebs_ByteArr.h"

#include <cstring>
#include <numeric>

// The sum of the bytes that were packed ends a packed stream.
constexpr int32 vpi_sumSize = 4;

inline void vpi_putSum( const ebs_ByteArr& bytesA, uint8* outA )
{
    const uint32 sum = std::accumulate( bytesA.begin(), bytesA.end(), 0u );
    std::memcpy( outA, &sum, vpi_sumSize );
}

inline bool vpi_sumFits( const ebs_ByteArr& bytesA, const uint8* inA, const uint8* endA )
{
    uint8 sum[vpi_sumSize];
    vpi_putSum( bytesA, sum );
    return endA - inA >= vpi_sumSize && std::equal( sum, sum + vpi_sumSize, inA );
}
