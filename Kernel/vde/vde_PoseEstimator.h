#pragma once

#include "ebs_ObjectRef.h"

class egp_SpatialGraph;
class eim_ByteImage;
class eim_Image;
class ets_Float3DMat;

// Tells the pose of a head from its landmarks, as a matrix: see vde_Pose.h. The form without an image is the one that a
// class must have if it needs none.
class vde_PoseEstimator : public ebs_Object
{
    K_OBJECT( vde_PoseEstimator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_PoseEstimator>( &objectA ); }
    virtual void process( const egp_SpatialGraph& graphA, ets_Float3DMat& outPoseMatA ) const;
    virtual void process( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA,
                          ets_Float3DMat& outPoseMatA ) const;
    virtual void process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_Float3DMat& outPoseMatA ) const;
};

// By how a model of a head must be turned to look like the landmarks.
class vde_LinearPoseEstimator : public vde_PoseEstimator
{
    K_OBJECT( vde_LinearPoseEstimator, vde_PoseEstimator )
    void fields( ebs_Fields& f ) override;
    using vde_PoseEstimator::process;
    void process( const egp_SpatialGraph& graphA, ets_Float3DMat& outPoseMatA ) const override;

    ebs_ObjectRef refGraph; // a landmark graph with depths
};
