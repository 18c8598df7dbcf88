#pragma once

#include "vde_Feature.h"
#include "vde_RefDistance.h"

class eim_ByteImage;
class eim_IntImage;

class vlf_Specs : public ebs_Object, public vde_PoseSpecs
{
    K_OBJECT( vlf_Specs )
    vlf_Specs() { scaleDev = -1; }
    void fields( ebs_Fields& f ) override;
    void mirror( float angleA ); // fails for any other angle

    vde_RefDistance refDistance;
};

class vlf_Patch : public ebs_Object, public vde_Patch
{
    K_OBJECT( vlf_Patch )
    static constexpr int32 sumsPerCorner = 1;
    vlf_Patch() = default;
    vlf_Patch( int32 widthA, int32 heightA, int32 imgWidthA, int32 imgHeightA, int32 intWidthA );
    void fields( ebs_Fields& f ) override;

    void attach( const eim_ByteImage& imageA, eim_IntImage& sumsA, eim_IntImage& squaresA ); // fills both; all of it
    bool move( int32 dxA, int32 dyA ); // false when that would leave the image
    bool stepRight() { return move( 1, 0 ); }
    bool moveTo( int32 xA, int32 yA ) { return move( xA - x, yA - y ); }

    int32 stride = 1;
    const uint8* pixels = nullptr; // at the patch
};

class vlf_Opinion : public ebs_Object, public vde_Opinion
{
    K_OBJECT( vlf_Opinion )
    void fields( ebs_Fields& f ) override;
    double score() const;                 // the stages passed, and the confidence from 0 to 1
    int32 missing( int32 stagesA ) const; // of so many; at least 0
    // The confidence. That of a rejected patch is multiplied by baseA for each stage that it lacks.
    float weight( int32 stagesA, float baseA ) const;

    int32 hit = 1;
};

class vlf_PatchSize : public ebs_Object
{
    K_OBJECT( vlf_PatchSize )
    vlf_PatchSize() = default;
    vlf_PatchSize( int32 widthA, int32 heightA ) : width( widthA ), height( heightA ) {}
    esm_InStream& read( esm_InStream& inA ) override; // also "(24,24)"
    void fields( ebs_Fields& f ) override;

    int32 width = 0;
    int32 height = 0;
};

// Features that look at grey images.
class vlf_Feature : public vde_Feature<vlf_Feature, vlf_Patch, vlf_Opinion, vlf_Specs>
{
    K_OBJECT( vlf_Feature, vde_Feature )
};
