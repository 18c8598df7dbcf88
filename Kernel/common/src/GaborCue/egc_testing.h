#pragma once

#include "egc_GaborParam.h"
#include "eim_testing.h"

// What tests and benchmarks of wavelets share.
namespace egc_testing
{

inline egc_GaborParam bank( int32 levelsA = 5, int32 directionsA = 8, double precisionA = 2 )
{
    egc_GaborParam gaborParam;
    gaborParam.init( levelsA, directionsA, M_PI / 2, std::sqrt( 0.5 ), 2 * M_PI, precisionA );
    return gaborParam;
}

// With that precision, kernels hold nearly all of the wavelets.
constexpr double wholeWavelets = 5;

// A picture of waves that go on across the edges.
inline eim_ByteImage waves( int32 sizeA )
{
    const double turn = 2 * M_PI / 64;
    eim_ByteImage image( sizeA, sizeA );
    for( int32 y = 0; y < sizeA; ++y )
        for( int32 x = 0; x < sizeA; ++x )
            image.row( y )[x] =
                uint8( 128 + 30 * std::cos( turn * ( 2 * x + y ) ) + 30 * std::sin( turn * ( 3 * x - 5 * y ) ) +
                       25 * std::cos( turn * ( 9 * x + 8 * y ) ) + 20 * std::sin( turn * ( x - 12 * y ) ) );
    return image;
}

} // namespace egc_testing
