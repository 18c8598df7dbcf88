#pragma once

#include "eim_ByteImage.h"

// An ellipse in the middle of a picture, where the face is. Its radius is in percent of the half sides.
class vpi_Ellipse
{
public:
    vpi_Ellipse( const eim_ByteImage& imageA, int32 radiusA ) : widthE( imageA.width() ), heightE( imageA.height() )
    {
        stretchE = heightE ? ( widthE << 8 ) / heightE : 0;
        limitE = widthE * ( widthE * radiusA * radiusA / 10000 );
    }
    // Above 0 inside, below 0 outside.
    int64 margin( int32 xA, int32 yA ) const
    {
        // Twice the offsets from the centre, as if the picture were square.
        const int64 dx = 2 * int64( xA ) - widthE;
        const int64 dy = ( stretchE * ( 2 * int64( yA ) - heightE ) + 128 ) >> 8;
        return limitE - dy * dy - dx * dx;
    }

private:
    int64 widthE;
    int64 heightE;
    int64 stretchE; // of rows, with 8 bits behind the point
    int64 limitE;
};
