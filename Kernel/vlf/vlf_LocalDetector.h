#pragma once

#include "eim_IntImage.h"
#include "vde_LandmarkSearch.h"
#include "vde_LocalDetector.h"
#include "vlf_Feature.h"

// Finds landmarks by a cascade each: the mean of all places in a small window around the one where the rough graph has
// the landmark, weighted by what the cascade thinks of them.
class vlf_LocalDetector : public vde_LocalDetector
{
    K_OBJECT( vlf_LocalDetector, vde_LocalDetector )
    void fields( ebs_Fields& f ) override;
    ets_Float2DVec refPose() const override { return { specs().tilt, specs().pan }; }
    using vde_LocalDetector::process;
    float process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;

    const vlf_Feature& feature( const ebs_String& tagA ) const;
    const vlf_Specs& specs() const; // those of the first feature if there are none of its own
    const ebs_FloatArr& actArr() const { return workE->search.activities; } // of each landmark, the last time

private:
    struct Work
    {
        vde_LandmarkSearch search;
        eim_IntImage sums;
        eim_IntImage squares;
        vlf_Patch patch;
    };
    void scan( int32 indexA, const vlf_Feature& featureA ) const;
    bool nodeLines( ebs_Fields& f );
    void readFeature( esm_InStream& inA, ebs_ObjectRef& featureA );

    vlf_PatchSize patchSizeE;
    int32 scanWidthE = 0; // how far around the predicted place the patch is moved
    int32 scanHeightE = 0;
    int32 strideE = 1;       // at first
    float denseConfThrE = 0; // places with a higher score have their neighbours looked at, too
    vde_LandmarkModel modelE;
    ebs_ObjectRef featureArrE;
    float stageBaseE = 0.5f;
    float outlierDistanceE = -1; // none when it is not above 0
    ebs_StringList tagListE;
    ebs_ObjectRef specsE;
    ebs_State<Work> workE;
};
