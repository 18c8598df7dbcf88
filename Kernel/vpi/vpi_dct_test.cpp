/*
 * Holds the integer transforms against a cosine sum in floating point, for one block of
 * pseudo-random samples from -128 to 127. The forward result feeds the inverse transforms. The
 * block forms must equal the ones for 8 values run over rows and then columns, and the pixel form
 * must equal the clamped integer form.
 */
#include "vpi_dct.h"

#include <algorithm>
#include <cmath>
#include <gmock/gmock.h>

using testing::ElementsAreArray;

TEST( vpi_dct, IsTheCosineTransform )
{
    int32 samples[64], values[64], back[64];
    uint32 random = 1;
    for( int32& sample : samples )
        sample = int32( ( random = random * 1664525 + 1013904223 ) >> 24 ) - 128;
    vpi_fdct8x8( samples, values );
    vpi_idct8x8( values, back );
    const auto cosine = []( int32 placeA, int32 frequencyA )
    { return std::cos( ( 2 * placeA + 1 ) * frequencyA * std::acos( -1 ) / 16 ); };
    for( int32 u = 0; u < 8; ++u )
        for( int32 v = 0; v < 8; ++v )
        {
            double sum = 0;
            for( int32 i = 0; i < 64; ++i )
                sum += samples[i] * cosine( i % 8, u ) * cosine( i / 8, v );
            EXPECT_NEAR( values[8 * u + v], sum, 8 ) << u << " " << v;
        }
    for( int32 i = 0; i < 64; ++i )
        EXPECT_NEAR( back[i], samples[i], 4 ) << i;

    // A block is its rows and then its columns.
    const auto byLines = []( void ( *transformA )( const int32*, int32* ), const int32* blockA )
    {
        int32 rows[64];
        std::vector<int32> columns( 64 );
        for( int32 i = 0; i < 8; ++i )
        {
            int32 row[8];
            transformA( blockA + 8 * i, row );
            // Stored crosswise, so that the second pass finds each column as eight neighbours and
            // its results come out in the swapped order, whichever direction is tested.
            for( int32 j = 0; j < 8; ++j )
                rows[i + 8 * j] = row[j];
        }
        for( int32 i = 0; i < 8; ++i )
            transformA( rows + 8 * i, columns.data() + 8 * i );
        return columns;
    };
    EXPECT_THAT( values, ElementsAreArray( byLines( vpi_fdct, samples ) ) );
    EXPECT_THAT( back, ElementsAreArray( byLines( vpi_idct, values ) ) );
    uint8 pixels[64];
    // The first value is the sum of 64 samples, so this lifts each sample by about 100, and those
    // above 27 or so reach the upper clamp.
    values[0] += 64 * 100;
    vpi_idct8x8( values, back );
    vpi_idct8x8( values, pixels );
    for( int32 i = 0; i < 64; ++i )
        EXPECT_EQ( pixels[i], std::clamp( back[i] + 128, 0, 255 ) ) << i;
}
