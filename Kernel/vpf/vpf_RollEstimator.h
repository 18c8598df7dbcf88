#pragma once

#include "ebs_ObjectArr.h"
#include "vpf_RollSectors.h"

// Tells the roll of what a window shows: n features know it at k * 90 / n degrees, and turned by quarters they cover
// the circle.
class vpf_RollEstimator : public ebs_Object
{
    K_OBJECT( vpf_RollEstimator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vpf_RollEstimator>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    // The roll, in degrees, whose feature is the most active on a window of a table of sums: see vpf_Feature. Only
    // angles less than half the range from the middle are tried. When there are none, the result is 0 and the activity
    // -FLT_MAX.
    float estimateRoll( const uint32* iPatchA, int32 iWidthA, int32 patchWidthA, int32 patchHeightA, float invDevA,
                        float rollMidDegA, float rollRangeDegA, float* actA ) const;

    ebs_ObjectArr featureArr; // of vpf_Feature

private:
    const vpf_Feature& turnedFeature( int32 indexA ) const;

    ebs_Cache<std::vector<vpf_FeaturePtr>> turnedFeaturesE; // made when they are needed
};
