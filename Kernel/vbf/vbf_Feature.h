#pragma once

#include "ebs_Object.h"

// Judges a patch of a bit image, in which a pixel is a bit that is set where it is brighter than its surroundings. The
// more the patch looks like what the feature knows, the larger is its activity.
class vbf_Feature : public ebs_Object
{
    K_OBJECT( vbf_Feature )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vbf_Feature>( &objectA ); }

    virtual int32 patchWidth() const = 0;
    virtual int32 patchHeight() const = 0;
    // The patch is a word for each column, of which bit 0 is the top row.
    virtual float activity( const uint32* patchA ) const = 0;
};

// One that stores the size of its patch.
class vbf_PatchFeature : public vbf_Feature
{
public:
    using vbf_Feature::operator=;
    int32 patchWidth() const override { return patchWidthE; }
    int32 patchHeight() const override { return patchHeightE; }
    void patchSize( int32 widthA, int32 heightA );

protected:
    void patchFields( ebs_Fields& f, bool isNarrowA = false ); // tags come in two widths
    int32 patchWidthE = 0;
    int32 patchHeightE = 0;
};

// Which surroundings: a bit is set where the mean of a square around the pixel is above that of a larger one. The
// squares reach that far to each side.
class vbf_BitParam : public ebs_Object
{
    K_OBJECT( vbf_BitParam )
    vbf_BitParam() = default;
    vbf_BitParam( int32 outerRadiusA, int32 innerRadiusA ) : outerRadius( outerRadiusA ), innerRadius( innerRadiusA ) {}
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    int32 outerRadius = 1;
    int32 innerRadius = 0;
};
