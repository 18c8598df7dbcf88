#pragma once

#include "ebs_Object.h"

class egp_SpatialGraph;
class vpf_Sample;

// Judges a patch of grey pixels of a fixed size by one number, its activity: the larger, the more the patch looks like
// what the feature knows. Grey values count relative to the mean and the standard deviation of the patch, so that
// neither brightness nor contrast matter.
class vpf_Feature : public ebs_Object
{
    K_OBJECT( vpf_Feature )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vpf_Feature>( &objectA ); }

    virtual int32 patchWidth() const = 0;
    virtual int32 patchHeight() const = 0;
    // Fails when the patch is larger than a window of that size: the feature would read beyond it.
    void checkFits( int32 widthA, int32 heightA ) const;
    virtual bool hasGraph() const { return false; }
    virtual const egp_SpatialGraph& graph() const; // landmarks within the patch
    virtual bool supportsRoll() const { return false; }

    // Of the window whose upper left corner is iPatchA in a table of sums, whose rows have iWidthA entries: one more
    // than the image has pixels, as eim_integrate() makes it. invDevA is 1 / the standard deviation.
    virtual float activity( const uint32* iPatchA, int32 iWidthA, float invDevA ) const;
    // The same for windows side by side, of which the first begins at iPatchA. One whose 1 / deviation is 0 is not
    // judged and gets -1.
    virtual void activities( const uint32* iPatchA, int32 iWidthA, const float* invDevsA, int32 countA,
                             float* activitiesA ) const;
    // Of pixels whose rows are imageWidthA apart, with their mean and 1 / their standard deviation.
    virtual float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const = 0;
    float activity( const uint8* patchA, int32 imageWidthA ) const;
    float activity( const vpf_Sample& sampleA ) const;

    // The same feature for a pattern that is turned by a quarter or mirrored: mirrorX() exchanges left and right.
    virtual void rotateRight90();
    virtual void rotateLeft90();
    virtual void mirrorX();
    virtual void mirrorY();
};

// One that stores the size of its patch.
class vpf_PatchFeature : public vpf_Feature
{
public:
    using vpf_Feature::operator=;
    int32 patchWidth() const override { return patchWidthE; }
    int32 patchHeight() const override { return patchHeightE; }
    void patchSize( int32 widthA, int32 heightA );
    using vpf_Feature::activity;

protected:
    int64 pixelCount() const { return int64( patchWidthE ) * patchHeightE; }
    void patchFields( ebs_Fields& f );

    int32 patchWidthE = 0;
    int32 patchHeightE = 0;
};
