#pragma once

#include "ert_Types.h"

// The cosine transform of 8 values and its inverse, in integers: the first result is the sum of the values.
void vpi_fdct( const int32* inA, int32* outA );
void vpi_idct( const int32* inA, int32* outA );

// The same for a block of 8 x 8, rows first. The forward one takes 8 * y + x to 8 * u + v, where u is the frequency
// along x, and the inverse one takes it back.
void vpi_fdct8x8( const int32* inA, int32* outA );
void vpi_idct8x8( const int32* inA, int32* outA );
void vpi_idct8x8( const int32* inA, uint8* outA ); // as pixels, which are 128 more
