#pragma once

#include "ebs_FloatArr.h"
#include "ebs_IntArr.h"
#include "ebs_ObjectList.h"
#include "ets_Float2DVecArr.h"
#include "vpf_Feature.h"

class vde_DetInfo;
class vde_DetInfoArr;
class vpf_SatScanner;

// Classifiers for several poses of a head at one angle of roll, with the landmarks of each and a cheaper one that tells
// where to look closely.
class vpf_PyramidSatFeature : public vpf_Feature
{
    K_OBJECT( vpf_PyramidSatFeature, vpf_Feature )
    void fields( ebs_Fields& f ) override;

    int32 patchWidth() const override;
    int32 patchHeight() const override;
    bool supportsRoll() const override { return bool( mainFeatureRef.as<ebs_ObjectCollection>() ); }
    void rotateRight90() override { turn( &vpf_Feature::rotateRight90 ); }
    void rotateLeft90() override { turn( &vpf_Feature::rotateLeft90 ); }
    // One that is made for the roll r is then made for 90 - r, which takes a turn. Its poses tell whether it does, or
    // whoever knows its roll better.
    void mirrorX() override;
    void mirrorX( bool isTurnedA );

    // It takes a scanner to use it.
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    // Adds the heads at the current scale. The best candidate goes to bestA if its activity is higher.
    void scanScale( const vpf_SatScanner& scannerA, float rollA, float minVarA, vde_DetInfoArr& hitsA,
                    vde_DetInfo& bestA ) const;
    void setGraphId( ebs_ObjectList& graphListA ); // adds its landmarks; detections tell their places as the group
    void compactFeatures();                        // makes its rectangle features compact

    int32 preScanStride = 1; // see vpf_SatFeature
    float preScanActivity = 0;
    ebs_ObjectRef preFeatureRef;    // a vpf_Feature or none
    ebs_ObjectRef mainFeatureRef;   // a vpf_Feature or a collection of them
    ets_Float3DVecArr mainPoseList; // for each of them: tilt, pan and roll in degrees
    ebs_ObjectList mainGraphList;   // an egp_SpatialGraph within the patch
    ebs_FloatArr mainWeightArr;     // a factor of its activity; 1 when their number is another one

private:
    int32 mainCount() const;
    ebs_ObjectPtr mainFeature( int32 indexA ) const;
    void check() const;
    void turn( void ( vpf_Feature::*turnA )() );

    ebs_IntArr graphIdsE;
};
