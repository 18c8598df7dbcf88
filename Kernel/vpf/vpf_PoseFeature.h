#pragma once

#include "ebs_ObjectList.h"
#include "egp_SpatialGraph.h"
#include "vpf_RollSectors.h"

class vde_DetInfo;
class vde_DetInfoArr;
class vpf_SatScanner;

// A channel of a detector: heads turned to one side, at any roll. It holds n vpf_PyramidSatFeature, which know them at
// k * 90 / n degrees.
class vpf_PoseFeature : public vpf_Feature
{
    K_OBJECT( vpf_PoseFeature, vpf_Feature )
    void fields( ebs_Fields& f ) override;

    int32 patchWidth() const override;
    int32 patchHeight() const override;
    bool supportsRoll() const override { return pyramidFeatureList.size() > 0; }
    void mirrorX() override; // the heads that are turned to the other side

    // It takes a scanner to use it.
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    // As those of vpf_SatFeature and vpf_PyramidSatFeature; only detections of the same pose are merged.
    void scanScale( const vpf_SatScanner& scannerA, float rollStartA, float rollWidthA, float overlapThrA,
                    float minVarA, vde_DetInfoArr& hitsA, vde_DetInfo& bestA ) const;
    void setGraphId( ebs_ObjectList& graphListA );
    void compactFeatures();

    ebs_ObjectList pyramidFeatureList;
    ebs_ObjectRef rollEstimatorRef; // a vpf_RollEstimator or none

    // What a detector needs to know about the channel.
    int32 refId1 = 0; // the landmarks whose distance is the size of a face
    int32 refId2 = 1;
    egp_SpatialGraph refGraph;
    int32 hitLimit = 3;               // how many windows must show a face
    bool mirrorXFlag = false;         // whether a mirrored channel is to be added
    float refDistanceScaleFactor = 1; // of the smallest size

private:
    struct Sectors
    {
        float rollStart, rollWidth;
        std::vector<std::pair<float, vpf_FeaturePtr>> features; // with their angles
    };
    const Sectors& sectors( float rollStartA, float rollWidthA ) const;
    void check( const char* functionA ) const;

    ebs_Cache<Sectors> sectorsE;
};
