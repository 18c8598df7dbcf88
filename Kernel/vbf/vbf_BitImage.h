#pragma once

#include "eim_ByteImage.h"
#include "eim_IntImage.h"
#include "vde_PatchWalk.h"

#include <vector>

class vbf_BitParam;

// An image of bits: one is set where a pixel is brighter than its surroundings, as vbf_BitParam tells them. It is made
// for features that look at a column of 32 rows at once.
class vbf_BitImage
{
public:
    // The image has a border, whose bits are 0. Pixels outside the rest count as 0. Messages name the function.
    void create( const eim_ByteImage& imageA, int32 borderWidthA, int32 borderHeightA, const vbf_BitParam& bitParamA,
                 const char* functionA );
    static bool holdsBox( int32 widthA, int32 heightA, const vbf_BitParam& bitParamA ); // or the image is too small

    // The columns of the region from the patch on, with the patch's first row as bit 0; rows below the image are 0.
    const uint32* patch( const vde_PatchWalk& walkA )
    {
        const ets_IntRect& region = walkA.region();
        if( walkA.place().y != rowYE || region.vecMin.x != rowStartE || region.vecMax.x != rowEndE )
            createRow( walkA );
        return rowE.data() + ( walkA.place().x - rowStartE );
    }

private:
    void createRow( const vde_PatchWalk& walkA );
    void columnWords( int32 xA, int32 yA, int32 countA, uint32* wordsA ) const;

    eim_IntImage wordsE; // 32 rows in each word
    eim_ByteImage pixelsE;
    eim_IntImage sumsE;
    std::vector<uint32> rowE; // the columns that patches of the last row begin with
    int32 rowYE = -1;         // there is none
    int32 rowStartE = 0;
    int32 rowEndE = 0;
};
