#pragma once

#include "egp_SpatialGraph.h"
#include "epi_Module.h"

// Finds out how a head is turned: compares landmarks in a picture with those of a head in space. Each triangle of
// landmarks gives two poses; the one that fits all landmarks best wins, or the mean of all that fit well enough.
class epi_PoseEst : public epi_Module
{
    K_OBJECT( epi_PoseEst, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override;
    void free() override;

protected:
    void inProcess() const override;

private:
    // A triangle of the reference in its own plane.
    struct Triangle
    {
        ets_Int3DVec nodes;
        ets_Float2DMat inPlane; // its sides from the first corner, as columns
        ets_Float3DMat frame;   // takes the head's space to that plane
    };
    struct Pose
    {
        ets_Float3DMat mat;
        float scale;
    };
    class Estimation;

    const egp_SpatialGraph& reference() const;
    const std::vector<Triangle>& triangles() const;
    egp_SpatialGraph& resultGraph() const;

    epi_DCRID inGraphIdE = epi_MAIN_SPATIAL_GRAPH;
    epi_DCRID outGraphIdE = epi_MAIN_SPATIAL_GRAPH;
    ebs_Flags selectGroupMaskE = 0xFFFFFFFF;     // the landmarks that triangles are made of
    ebs_Flags evaluationGroupMaskE = 0xFFFFFFFF; // those that tell how well a pose fits
    epi_PoseEstMode poseEstimationModeE = epi_LINEAR_RANSAC;
    ebs_ObjectFRef referenceGraphE;
    ets_Int3DVecArr triangleArrE;           // places of nodes in the reference
    float maximalAverageNodeDeviationE = 0; // above 0, poses that fit so well are averaged
    ebs_Cache<std::vector<Triangle>> trianglesE;
};
