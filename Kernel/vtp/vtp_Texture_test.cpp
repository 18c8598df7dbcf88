#include "vtp_Texture.h"

#include "eim_RGBByteImage.h"
#include "eim_testing.h"
#include "ets_testing.h"

using eim_testing::imageOf;
using ets_testing::expectNear;

TEST( vtp_Texture, SamplesBetweenThePixels )
{
    const auto grey = imageOf<eim_ByteImage>( 3, { 0, 100, 100, 100, 200, 200 } );
    EXPECT_NEAR( vtp_floatPixel( grey, { 0, 0 } ), 0.01 * 100 + 0.01 * 100, 1e-3 );
    EXPECT_NEAR( vtp_floatPixel( grey, { 1, 1 } ), 100, 1e-3 );
    EXPECT_NEAR( vtp_floatPixel( grey, { 9, 0.75f } ), 125, 1e-3 );
    expectNear( vtp_rgbVec( grey, { 1.5f, 0.75f } ), { 125, 125, 125 } );
    const auto colored = imageOf<eim_RGBByteImage>( 2, { { 0, 1, 2 }, { 10, 1, 2 }, { 0, 5, 2 }, { 10, 5, 2 } } );
    expectNear( vtp_rgbVec( colored, { 0.75f, 1 } ), { 2.5f, 3, 2 } );
    EXPECT_NEAR( vtp_floatPixel( colored, { 0.75f, 1 } ), 2.5, 1e-3 );
    EXPECT_EQ( vtp_floatPixel( eim_ByteImage( 1, 5 ), { 0, 0 } ), 0 );
}
