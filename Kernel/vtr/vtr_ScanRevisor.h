#pragma once

#include "vde_BoxParam.h"
#include "vde_RefDistance.h"
#include "vtr_Revisor.h"

// Searches the face with the detector of the tracker, near where it was, at about that size and in about that pose.
class vtr_ScanRevisor : public vtr_Revisor
{
    K_OBJECT( vtr_ScanRevisor, vtr_Revisor )
    void fields( ebs_Fields& f ) override;

    bool needsDetector() const override { return true; }
    vde_Detector* detector() const override { return *detectorE; }
    void setDetector( vde_Detector* detectorA ) override { *detectorE = detectorA; }
    float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;
    bool setSensitivity( float sensitivityA ) override;

private:
    vde_BoxParam regionE;
    vde_RefDistance refDistanceE; // its nodes, which tell the size of a face
    float sizeRatioE = 0;         // between the largest and the smallest size
    float rollRangeE = 0;         // the width in degrees
    float panRangeE = 0;
    float sensitivityE = 0;
    ebs_Cache<vde_Detector*> detectorE;
};
