#pragma once

#include "ebs_Object.h"
#include "eim_IntImage.h"
#include "vde_PatchWalk.h"

class eim_ByteImage;
class vpf_Feature;

// Walks a patch over a region of an image and judges each place by a feature.
class vpf_LocalScanner : public ebs_Object
{
    K_OBJECT( vpf_LocalScanner )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vpf_LocalScanner>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    void setPatchSize( int32 widthA, int32 heightA );
    void setImage( const eim_ByteImage& imageA );                                      // the region is all of it
    void setRegion( const ets_IntRect& regionA ) { workE->walk.setRegion( regionA ); } // starts at its corner
    bool next( int32 stepA ) { return workE->walk.next( stepA ); }                     // row by row; false at the end
    const ets_Int2DVec& position() const { return workE->walk.place(); }
    // -1 where the patch reaches beyond the image, or where the variance of its pixels, times their squared number,
    // does not exceed the limit. The feature must not be larger than the patch.
    float evaluate( const vpf_Feature& featureA, float limitA ) const;

private:
    struct Work
    {
        eim_IntImage sums;
        eim_IntImage squares;
        vde_PatchWalk walk;
    };
    int32 patchWidthE = 24;
    int32 patchHeightE = 24;
    ebs_Cache<Work> workE;
};
