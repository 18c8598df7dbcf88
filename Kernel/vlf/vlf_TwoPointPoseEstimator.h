#pragma once

#include "vde_PoseEstimator.h"

// Tells the pose of a head by the direction from one point to another, each found by a model of its own.
class vlf_TwoPointPoseEstimator : public vde_PoseEstimator
{
    K_OBJECT( vlf_TwoPointPoseEstimator, vde_PoseEstimator )
    void fields( ebs_Fields& f ) override;
    using vde_PoseEstimator::process;
    void process( const egp_SpatialGraph& graphA, ets_Float3DMat& outPoseMatA ) const override;

private:
    ebs_ObjectRef graph1E; // landmark graphs with depths
    ebs_ObjectRef graph2E;
    int32 id1E = 0;
    int32 id2E = 0;
    bool sphericZCorrectionE = false; // takes the depth from the length that the direction must have
};
