#pragma once

#include "ebs_ObjectRef.h"
#include "vpf_RollSectors.h"

class vde_DetInfo;
class vde_DetInfoArr;
class vpf_SatScanner;

// All that a scanner needs to find one view of a head: the classifier or, for heads with any roll, n of them that know
// it at k * 90 / n degrees; a cheaper one that tells where to look closely; landmarks; and an estimator for the exact
// roll.
class vpf_SatFeature : public vpf_Feature
{
    K_OBJECT( vpf_SatFeature, vpf_Feature )
    void fields( ebs_Fields& f ) override;

    int32 patchWidth() const override;
    int32 patchHeight() const override;
    bool hasGraph() const override { return bool( graphRef ); }
    const egp_SpatialGraph& graph() const override;
    bool supportsRoll() const override { return mainFeatureRef && rollFeatures() > 0; }
    int32 rollFeatures() const; // n, or 0 when there is one classifier without regard to roll
    void mirrorX() override;

    // It takes a scanner to use it.
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    // Finds the view at the current scale and puts it into hitsA, where overlapping ones are merged. The best candidate
    // that was seen goes to bestA if its activity is higher.
    void scanScale( const vpf_SatScanner& scannerA, float rollStartA, float rollWidthA, float overlapThrA,
                    float minVarA, vde_DetInfoArr& hitsA, vde_DetInfo& bestA ) const;
    void compactFeatures(); // makes its rectangle features compact

    int32 preScanStride = 1; // the distance between the places where the pre-feature looks; from 2 on
    float preScanActivity = 0;
    ebs_ObjectRef graphRef;         // an egp_SpatialGraph or none
    ebs_ObjectRef preFeatureRef;    // vpf_Feature, or a collection, or none
    ebs_ObjectRef mainFeatureRef;   // the same, but not none
    ebs_ObjectRef rollEstimatorRef; // a vpf_RollEstimator or none

private:
    // A classifier turned to an angle of roll.
    struct Sector
    {
        float angle;
        vpf_FeaturePtr main, pre;
    };
    struct Sectors
    {
        float rollStart, rollWidth;
        std::vector<Sector> sectors; // none before they are made
    };
    const std::vector<Sector>& sectors( float rollStartA, float rollWidthA ) const;

    ebs_Cache<Sectors> sectorsE;
};
