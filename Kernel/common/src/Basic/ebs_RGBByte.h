#pragma once

#include "ert_Types.h"

class esm_InStream;
class esm_OutStream;

// Pixels. Images hold many of them, so new ones are not initialised, as numbers aren't.
struct ebs_RGBByte
{
    uint8 gray() const { return uint8( ( 19596 * r + 38469 * g + 7471 * b + 32768 ) >> 16 ); }
    void toFloats( float ( &rgbA )[3] ) const;

    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA );

    uint8 r, g, b;
};

struct ebs_UVByte
{
    bool operator==( const ebs_UVByte& otherA ) const { return u == otherA.u && v == otherA.v; }

    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA );

    uint8 u, v;
};
