#pragma once

#include "ebs_IntArr.h"
#include "ebs_IntAssoc.h"
#include "ebs_ObjectList.h"
#include "vde_LocalDetector.h"

// Local detectors that are made of others.

// One after the other: each refines what the one before it found.
class vde_LocalDetectorSequence : public vde_LocalDetector
{
    K_OBJECT( vde_LocalDetectorSequence, vde_LocalDetector )
    void fields( ebs_Fields& f ) override;
    ets_Float2DVec refPose() const override;
    using vde_LocalDetector::process;
    float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;

    ebs_ObjectList sequence;
};

// All on the same input. The fusion method tells what becomes of their results: "max conf" or nothing takes the surest
// one, "append nodes" all nodes, "fuse graphs" the mean position of each landmark, weighted by the confidence.
class vde_LocalDetectorPrlArr : public vde_LocalDetector
{
    K_OBJECT( vde_LocalDetectorPrlArr, vde_LocalDetector )
    void fields( ebs_Fields& f ) override;
    void free() override { arr.release(); }
    ets_Float2DVec refPose() const override;
    using vde_LocalDetector::process;
    float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;

    ebs_ObjectRef arr; // a collection
    ebs_String fusionMethod;
};

// Runs a detector only on heads whose pose is close to what it is made for. With pan symmetry it also sees those that
// are turned to the other side, as if in a mirror: left and right landmarks exchange their ids.
class vde_LocalPoseDetector : public vde_LocalDetector
{
    K_OBJECT( vde_LocalPoseDetector, vde_LocalDetector )
    void fields( ebs_Fields& f ) override;
    ets_Float2DVec refPose() const override;
    using vde_LocalDetector::process;
    float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;

    // The pairs of landmarks that are called the same but for "Left" and "Right", one id after the other.
    ebs_IntArr idMap( const ebs_IntAssoc& assocA ) const;
    void mirrorNodeIds( egp_SpatialGraph& graphA ) const;

    ebs_ObjectRef detector;
    ebs_ObjectRef nodeIdMap; // such pairs; data may hold the names and ids instead
    bool enforcePanSymmetry = false;
    float tiltDev = 0; // how far a pose may be off, in degrees
    float panDev = 0;
};
