#pragma once

#include "ebs_ObjectArr.h"
#include "vde_LandmarkSearch.h"
#include "vde_LocalDetector.h"
#include "vpf_LocalScanner.h"

// Finds landmarks by a patch feature each: the place of the highest activity in a small window around the place where
// the rough graph has the landmark.
class vpf_LocalDetector : public vde_LocalDetector
{
    K_OBJECT( vpf_LocalDetector, vde_LocalDetector )
    vpf_LocalDetector() = default;
    explicit vpf_LocalDetector( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override;
    ets_Float2DVec refPose() const override { return ets_xy( refPoseE ); }
    using vde_LocalDetector::process;
    float process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;
    const ebs_FloatArr& actArr() const { return workE->search.activities; } // of each landmark, the last time

    // Joins detectors for other landmarks of the same model and with the same windows.
    void create( const ebs_ObjectCollection& detectorArrA );
    void merge( const vde_LocalDetector& detectorA );

protected:
    bool convert( const ebs_Object& objectA ); // from a collection of detectors

private:
    struct Features
    {
        bool isReady = false;
        ebs_ObjectRef compact; // all of them, if these are asked for
        ert_TmplArr<const vpf_Feature*> arr;
    };
    struct Work
    {
        vde_LandmarkSearch search;
        vpf_LocalScanner scanner;
    };
    const ert_TmplArr<const vpf_Feature*>& features() const;
    void scan( int32 indexA, const vpf_Feature& featureA ) const;
    void oldShapeMap( ebs_Fields& f );
    void prune();

    int32 patchWidthE = 0;
    int32 patchHeightE = 0;
    int32 scanWidthE = 0; // how far around the predicted place the patch is moved
    int32 scanHeightE = 0;
    vde_LandmarkModel modelE;
    ebs_ObjectRef featureArrE;
    float outlierDistanceE = -1; // none when it is not above 0
    ebs_StringList labelListE;
    ebs_StringList featureTagListE;
    ebs_StringList secondLabelListE;
    bool weightedPositionE = false; // the mean of all good places in place of the best one
    bool compactFeaturesE = false;
    float minContrastE = 0; // the least standard deviation of a patch
    ets_Float3DVec refPoseE;
    ebs_Cache<Features> featuresE;
    ebs_State<Work> workE;
};
