#pragma once

#include "ebs_ObjectRef.h"
#include "ebs_ShortArr.h"
#include "vde_Turn.h"
#include "vpf_Feature.h"

class vpf_RectFeature;

// A vpf_RectFeature with stages in whole numbers: one stream of 16 bits that is read from begin to end. It is made by
// assignment, gives the same results up to rounding, and works on tables of sums only. Sums may overflow where the
// pixels differ by less than 1.
class vpf_CompactRectFeature : public vpf_PatchFeature
{
    K_OBJECT( vpf_CompactRectFeature, vpf_Feature )
    vpf_CompactRectFeature() = default;
    explicit vpf_CompactRectFeature( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override;

    using vpf_Feature::activity;
    float activity( const uint32* iPatchA, int32 iWidthA, float invDevA ) const override;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    void rotateRight90() override { turn( vde_RIGHT, "void vpf_CompactRectFeature::rotateRight90()" ); }
    void rotateLeft90() override { turn( vde_LEFT, "void vpf_CompactRectFeature::rotateLeft90()" ); }
    void mirrorX() override { turn( vde_MIRROR_X, "void vpf_CompactRectFeature::mirrorX()" ); }
    void mirrorY() override { turn( vde_MIRROR_Y, "void vpf_CompactRectFeature::mirrorY()" ); }

protected:
    bool convert( const ebs_Object& objectA );

private:
    void compile( const vpf_RectFeature& featureA );
    void turn( vde_Turn turnA, const char* functionA );
    bool isSound() const;

    int32 tblSizeE = 0;
    // The factor of 1 / the deviation and the number of stages; for each stage the number of its weak features; for
    // each of these the number of rectangles, x, y, width, height and weight of each, a threshold and the table.
    ebs_ShortArr dataE;
    float actAdjustE = 0; // from the sum of table entries to the activity
};

// Makes the rectangle features compact, be it one or a collection of features. Those without stages stay as they are.
void vpf_compactFeatures( ebs_ObjectRef& refA );
