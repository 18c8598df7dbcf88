#pragma once

#include "vde_PoseEstimator.h"

class ets_FloatVec;
class vtp_Detection;
class vtp_Topology;

// Finds the head that explains the measured landmarks best: first how the mean face must be turned and scaled, then how
// it must be deformed. Results are errors; one above 1e30 means that there is no fit.
class vtp_TopologyFit : public vde_PoseEstimator
{
    K_OBJECT( vtp_TopologyFit, vde_PoseEstimator )
    vtp_TopologyFit() = default;
    explicit vtp_TopologyFit( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override;

    // The matrix carries the topology onto the picture, with a scale in it. The graph has positions in the picture.
    // Both stay as they were when there is no fit.
    float estimate( const vtp_Detection& detectionA, ets_Float3DMat& rigidA, egp_SpatialGraph& graphA ) const;
    float estimate( const vtp_Topology& topologyA, const vtp_Detection& detectionA, ets_Float3DMat& rigidA,
                    egp_SpatialGraph& graphA ) const; // with another topology
    ets_Float3DMat rigidMat( const vtp_Detection& detectionA ) const;
    ets_Float3DMat rigidMat( const egp_SpatialGraph& graphA ) const;
    using vde_PoseEstimator::process;
    void process( const egp_SpatialGraph& graphA, ets_Float3DMat& outPoseMatA ) const override;
    void setTopology( const vtp_Topology& topologyA, const egp_SpatialGraph& graphA ); // at the size of that graph

    // The steps: the turn, and the deformation of a topology that is turned already. The latter gives x, y and z of
    // each node; its isotropic form is quicker, but it knows no directions and flattens the face.
    static float fit( const vtp_Topology& topologyA, const vtp_Detection& detectionA, int32 iterationsA,
                      ets_Float3DMat& rigidA );
    static float fit( const vtp_Topology& topologyA, const vtp_Detection& detectionA, ets_FloatVec& pA );
    static float isotropicFit( const vtp_Topology& topologyA, const vtp_Detection& detectionA, ets_FloatVec& pA );

    ebs_ObjectRef topology;  // a vtp_Topology
    float defaultStdDev = 1; // in pixels, of the nodes of a graph
    int32 rigidIterations = 10;
    bool isIsotropic = false;
};
