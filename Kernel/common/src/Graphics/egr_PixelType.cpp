/*
 * Names the pixel types and converts between packed pixels and channels of eight bits. The table
 * in ebs_names serves both directions between type and text, and egr_bitsPerPixel uses its check
 * for invalid types. egr_decompose and egr_compose use the same bit layouts, but short pixels,
 * grey and masks lose detail on the way.
 */
#include "egr_PixelType.h"

// The argument serves to pick the overload; its value isn't used.
const ebs_Names& ebs_names( egr_PixelType )
{
    static const ebs_Names names( "ebs_String egr_string( egr_PixelType pixelTypeA ): invalid type number '%i'",
                                  "egr_PixelType egr_pixelType( const ebs_String& stringA ): invalid string '%s'",
                                  { { egr_BIT_MASK, "egr_BIT_MASK" },
                                    { egr_BYTE_GRAY, "egr_BYTE_GRAY" },
                                    { egr_SHORT_555_RGB, "egr_SHORT_555_RGB" },
                                    { egr_SHORT_565_RGB, "egr_SHORT_565_RGB" },
                                    { egr_LONG_RGB, "egr_LONG_RGB" },
                                    { egr_LONG_ARGB, "egr_LONG_ARGB" } } );
    return names;
}

ebs_String egr_string( egr_PixelType pixelTypeA )
{
    return ebs_names( pixelTypeA ).name( pixelTypeA );
}

egr_PixelType egr_pixelType( const ebs_String& stringA )
{
    return egr_PixelType( ebs_names( egr_PixelType() ).value( stringA.text() ) );
}

int32 egr_bitsPerPixel( egr_PixelType pixelTypeA )
{
    egr_string( pixelTypeA ); // refuses what is no type
    // In the order of the enum, which has to be kept when a type is added.
    static const int32 bits[] = { 1, 8, 16, 16, 32, 32 };
    return bits[pixelTypeA];
}

// Channels are shifted up to eight bits and the cast to uint8 drops those above. The low bits stay
// 0, so white in 0x7FFF gives 248 and not 255.
void egr_decompose( egr_PixelType pixelTypeA, uint32 pixelA, uint8& redA, uint8& greenA, uint8& blueA, uint8& alphaA )
{
    alphaA = 255;
    switch( pixelTypeA )
    {
    case egr_BIT_MASK:
        redA = greenA = blueA = pixelA ? 255 : 0;
        return;
    case egr_BYTE_GRAY:
        redA = greenA = blueA = uint8( pixelA );
        return;
    case egr_SHORT_555_RGB:
        redA = uint8( pixelA >> 10 << 3 );
        greenA = uint8( pixelA >> 5 << 3 );
        blueA = uint8( pixelA << 3 );
        return;
    case egr_SHORT_565_RGB:
        redA = uint8( pixelA >> 11 << 3 );
        greenA = uint8( pixelA >> 5 << 2 );
        blueA = uint8( pixelA << 3 );
        return;
    case egr_LONG_ARGB:
        alphaA = uint8( pixelA >> 24 );
        [[fallthrough]];
    case egr_LONG_RGB:
        redA = uint8( pixelA >> 16 );
        greenA = uint8( pixelA >> 8 );
        blueA = uint8( pixelA );
        return;
    }
    ert_raiseError( "egr_decompose( egr_PixelType pixelTypeA, uint32 pixelA, uint8& redA, uint8& greenA, uint8& blueA, "
                    "uint8& alphaA ): unknown pixel type" );
}

uint32 egr_compose( egr_PixelType pixelTypeA, uint8 redA, uint8 greenA, uint8 blueA, uint8 alphaA )
{
    switch( pixelTypeA )
    {
    case egr_BIT_MASK:
        // The product has to exceed 128 cubed, so a channel of 0 gives 0 whatever the others are:
        // pure red is 0, while 255, 255, 40 is 1.
        return redA * greenA * blueA > 128 * 128 * 128;
    case egr_BYTE_GRAY:
        // The plain mean: pure red gives 85.
        return ( redA + greenA + blueA ) / 3;
    case egr_SHORT_555_RGB:
        return redA >> 3 << 10 | greenA >> 3 << 5 | blueA >> 3;
    case egr_SHORT_565_RGB:
        return redA >> 3 << 11 | greenA >> 2 << 5 | blueA >> 3;
    case egr_LONG_RGB:
        return redA << 16 | greenA << 8 | blueA;
    case egr_LONG_ARGB:
        return uint32( alphaA ) << 24 | redA << 16 | greenA << 8 | blueA;
    }
    // A number outside the enum gives 0 here, whereas egr_decompose raises an error.
    return 0;
}
