#pragma once

#include "eim_IntImage.h"

#include <cmath>

// Windows of an image in its tables of sums, which eim_integrate() makes. These are of int32, but hold sums that wrap
// around as unsigned numbers do.

inline const uint32* vpf_tableAt( const eim_IntImage& tableA, int32 xA, int32 yA )
{
    return reinterpret_cast<const uint32*>( tableA.row( yA ) ) + xA;
}

// The sum over the window at the table's position, whose lower corners are that far below.
inline uint32 vpf_windowSum( const uint32* tableA, int64 belowA, int32 widthA )
{
    return tableA[0] - tableA[widthA] - tableA[belowA] + tableA[belowA + widthA];
}

// The variance of a window, times the square of the number of its pixels.
inline float vpf_scaledVariance( uint32 sumA, uint32 squaresA, float pixelsA )
{
    return float( squaresA ) * pixelsA - float( sumA ) * float( sumA );
}
inline float vpf_invDev( float varianceA, float pixelsA ) // 1 / the deviation
{
    return float( pixelsA / std::sqrt( double( varianceA ) ) );
}

struct vpf_Window
{
    vpf_Window( const eim_IntImage& sumsA, const eim_IntImage& squaresA, int32 xA, int32 yA, int32 widthA,
                int32 heightA )
        : corner( vpf_tableAt( sumsA, xA, yA ) ), pixels( float( widthA ) * float( heightA ) )
    {
        const int64 below = int64( heightA ) * sumsA.width();
        variance = vpf_scaledVariance( vpf_windowSum( corner, below, widthA ),
                                       vpf_windowSum( vpf_tableAt( squaresA, xA, yA ), below, widthA ), pixels );
    }
    float invDev() const { return variance > 0 ? vpf_invDev( variance, pixels ) : 0; }

    const uint32* corner; // in the table of sums
    float pixels;         // their number
    float variance;       // times the square of that
};
