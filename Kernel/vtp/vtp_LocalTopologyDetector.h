#pragma once

#include "ebs_ObjectSSet.h"
#include "ets_Float3DVec.h"
#include "vde_LocalDetector.h"
#include "vde_RefDistance.h"

class ebs_IntAssoc;

// Finds landmarks in steps within a crop of the face at one size. A step is a vtp_Detector, which adds measurements, a
// vtp_TopologyFit, which makes them a head, or the text "reset detection", which drops them. With a symmetry map the
// detectors that allow it also look at the mirrored crop.
class vtp_LocalTopologyDetector : public vde_LocalDetector
{
    K_OBJECT( vtp_LocalTopologyDetector, vde_LocalDetector )
    void fields( ebs_Fields& f ) override;
    using vde_LocalDetector::process;
    float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;

    ebs_ObjectRef topology;
    ebs_ObjectRef poseEstimator;                               // of the graph that comes in; may be missing
    ebs_ObjectRef cropDistance{ vde_RefDistance( 0, 1, 40 ) }; // the size of the face in the crop
    ets_Float3DVec cropOffset;                                 // of its middle from that of the topology
    int32 cropWidth = 200;
    int32 cropHeight = 200;
    ebs_ObjectRef symmetryMap; // an ebs_ObjectISet; data may hold the names and ids of the landmarks instead
    ebs_ObjectRef sequence;    // an ebs_ObjectArr of the steps; data may pair a detector with a set of settings for it
};

// The landmarks that are called the same but for "Left" and "Right", each under the id of its partner.
ebs_ObjectISet vtp_symmetryMap( const ebs_IntAssoc& nodeRegistryA );
void vtp_mapGraphIds( egp_SpatialGraph& graphA, const ebs_ObjectISet& mapA );
void vtp_mirrorGraph( egp_SpatialGraph& graphA, int32 widthA, const ebs_ObjectISet& mapA ); // as in the mirrored image
