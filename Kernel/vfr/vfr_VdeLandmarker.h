#pragma once

#include "epi_Module.h"

class egp_SpatialGraph;

// Moves the landmarks that a face finder left on the carrier onto the face.
class vfr_VdeLandmarker : public epi_Module
{
    K_OBJECT( vfr_VdeLandmarker, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    void joinDetectors();
    egp_SpatialGraph sdkGraphOn( const egp_SpatialGraph& graphA ) const;

    ebs_ObjectRef detectorE; // a vde_LocalDetector
    ebs_ObjectRef poseEstimatorE;
    ebs_ObjectRef sdkGraphE;     // the landmarks for callers from outside, placed as those that were found
    bool depthSdkGraphE = false; // turns them with the head before
    float confExpE = 1;          // changes the confidence
    bool allowColorE = false;
};
