#pragma once

#include "ert_Types.h"

#include <cmath>

// A turn in 256 steps, and the bell that fades waves out towards their ends; its last entry is 0.
struct vde_WaveTable
{
    static const vde_WaveTable& get()
    {
        static const vde_WaveTable table;
        return table;
    }
    float sin( int32 phaseA ) const { return sine[phaseA & 255]; }
    float cos( int32 phaseA ) const { return sine[( phaseA + 64 ) & 255]; }

    float sine[256];
    float envelope[257];

private:
    vde_WaveTable()
    {
        for( int32 i = 0; i < 256; ++i )
        {
            const double fromMiddle = ( i - 128 ) / 128.0;
            sine[i] = float( std::sin( i * 3.14159265358979323846 / 128 ) );
            envelope[i] = float( std::exp( -9 * fromMiddle * fromMiddle ) );
        }
        envelope[256] = 0;
    }
};
