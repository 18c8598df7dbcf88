#pragma once

#include "ebs_ObjectArr.h"
#include "egp_SpatialGraph.h"

class eim_ByteImage;

// Looks at a face for what tells men from women. Its sign tells the class, and its size how sure that is.
class vgc_GenderFeature : public ebs_Object
{
public:
    using ebs_Object::operator=;
    virtual float evaluate( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA ) const = 0;

protected:
    egp_SpatialGraph refGraphE; // where the landmarks belong in the patch or picture that it looks at
};

// One that lets a vpf_Feature judge a patch. Its value lies between -1 and 1.
class vgc_PatchGenderFeature : public vgc_GenderFeature
{
public:
    using vgc_GenderFeature::operator=;

protected:
    vgc_PatchGenderFeature( int32 widthA, int32 heightA ) : patchWidthE( widthA ), patchHeightE( heightA ) {}

    void patchFields( ebs_Fields& f );
    float judge( const uint8* patchA, int32 rowWidthA ) const; // pixels whose rows are so far apart

    ebs_ObjectArr featureArrE; // the first one counts
    int32 patchWidthE;
    int32 patchHeightE;
};
