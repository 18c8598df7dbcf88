#pragma once

#include "ert_Types.h"

// A number in four bytes that lie strideA apart, the lowest first. It is moved so that small ones of either sign are
// bytes near 128, as most other bytes of coded planes are.
inline void vpi_putOffsetInt32( int32 valueA, uint8* bytesA, int32 strideA )
{
    const uint32 moved = uint32( valueA ) + 0x80808080;
    for( int32 i = 0; i < 4; ++i )
        bytesA[int64( i ) * strideA] = uint8( moved >> 8 * i );
}

inline int32 vpi_getOffsetInt32( const uint8* bytesA, int32 strideA )
{
    uint32 moved = 0;
    for( int32 i = 0; i < 4; ++i )
        moved |= uint32( bytesA[int64( i ) * strideA] ) << 8 * i;
    return int32( moved - 0x80808080 );
}
