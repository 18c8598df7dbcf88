#pragma once

#include "eim_ByteImage.h"
#include "eim_IntImage.h"

class vbf_BitParam;

// An image of bits: one is set where a pixel is brighter than its surroundings, as vbf_BitParam tells them. It is made
// for features that look at a column of 32 rows at once.
class vbf_BitImage
{
public:
    // The image has a border, whose bits are 0. Pixels outside the rest count as 0. Messages name the function.
    void create( const eim_ByteImage& imageA, int32 borderWidthA, int32 borderHeightA, const vbf_BitParam& paramA,
                 const char* functionA );
    static bool holdsBox( int32 widthA, int32 heightA, const vbf_BitParam& paramA ); // or the image is too small

    // The columns from xA on, with row yA as bit 0; rows below the image are 0.
    void columnWords( int32 xA, int32 yA, int32 countA, uint32* wordsA ) const;

private:
    eim_IntImage wordsE; // 32 rows in each word
    eim_ByteImage pixelsE;
    eim_IntImage sumsE;
};
