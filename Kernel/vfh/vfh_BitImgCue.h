#pragma once

#include "ebs_ObjectRef.h"
#include "eim_IntImage.h"
#include "evc_Cue.h"

class eim_ByteImage;

// The picture of a face in bits, which are set where it is brighter than around. Relators look for patches of one in
// another. A patch of 32 x 32 bits has a word for each row, and one of 16 x 16 a word for every two.
class vfh_BitImgCue : public evc_Cue
{
    K_OBJECT( vfh_BitImgCue, evc_Cue )
    void fields( ebs_Fields& f ) override;

    // Compares each pixel with the mean of the square around it, in which pixels beyond the border count as 0.
    void create( const eim_ByteImage& imageA, int32 radiusA );
    int32 width() const { return widthE; }
    const eim_IntImage& image() const { return imageE; } // 32 pixels in each word

    void getPatch32( int32 xA, int32 yA, uint32* arrA ) const;
    void getPatch16( int32 xA, int32 yA, uint32* arrA ) const;
    uint32 err32( int32 xA, int32 yA, const uint32* patchA ) const; // how many bits differ there
    uint32 err16( int32 xA, int32 yA, const uint32* patchA ) const;

    // The fewest bits that differ at the places of a window, and the first such place row by row. The last row and the
    // last column on which the patch would fit are left out. Without a place, all bits are set and the best one stays.
    uint32 search32( int32 xA, int32 yA, int32 dxA, int32 dyA, const uint32* patchA, int32& bestXA,
                     int32& bestYA ) const;
    uint32 search16( int32 xA, int32 yA, int32 dxA, int32 dyA, const uint32* patchA, int32& bestXA,
                     int32& bestYA ) const;

    ebs_ObjectRef refGraph; // the landmarks in it, an egp_SpatialGraph; may be empty

private:
    uint32 bitsAt( int32 xA, int32 yA ) const;
    void checkPlace( int32 xA, int32 yA, int32 sideA, const char* signatureA ) const;
    uint32 search( const ets_Int2DVec& beginA, int32 dxA, int32 dyA, int32 sideA, const uint32* patchA, int32& bestXA,
                   int32& bestYA ) const;

    int32 widthE = 0;
    eim_IntImage imageE;
};
