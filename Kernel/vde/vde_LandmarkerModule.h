#pragma once

#include "epi_Module.h"

class egp_SpatialGraph;

// Moves the landmarks that a face finder left on the carrier onto the face, and tells what follows from them: the pose,
// the light, the surface, a box.
class vde_LandmarkerModule : public epi_Module
{
    K_OBJECT( vde_LandmarkerModule, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    void estimate( const eim_Image& imageA, egp_SpatialGraph& graphA ) const;
    void setToolkitRecords( const egp_SpatialGraph& graphA ) const;

    bool allowColorE = false;
    ebs_ObjectRef localDetectorE; // the only one that must be there
    ebs_ObjectRef graphOperatorE;
    ebs_ObjectRef poseEstimatorE;
    ebs_ObjectRef lightEstimatorE;
    ebs_ObjectRef surfaceEstimatorE;
    ebs_ObjectRef confMapE;  // changes the confidence
    ebs_ObjectRef sdkGraphE; // the landmarks for callers from outside, placed as those that were found
    ebs_ObjectRef boxParamE;
};
