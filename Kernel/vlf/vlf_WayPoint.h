#pragma once

#include "ebs_ObjectStack.h"
#include "ets_Float2DVec.h"
#include "vde_PoseEstimator.h"

// A place that a search came to, and what was found there.
class vlf_WayPoint : public ebs_Object
{
    K_OBJECT( vlf_WayPoint )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_WayPoint>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    using ebs_Object::reset;
    void reset( const ets_Float2DVec& posA ); // keeps scale and pose

    ets_Float2DVec pos;
    float activity = 0;
    int32 stage = 0;
    int32 status = 0;
    float confidence = 0;
    float lScale = 0;
    float roll = 0;
    float tilt = 0;
    float pan = 0;
    ebs_State<ebs_ObjectStack> objectStack; // scratch objects of whoever searches
};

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
