#pragma once

#include "egp_GraphMerger.h"
#include "ets_FloatMat.h"

// Makes a landmark graph keep to the shapes of a model: its mean and the first of the ways in which faces differ.
class vpf_EigenShapeMap : public egp_SpatialMap
{
    K_OBJECT( vpf_EigenShapeMap, egp_SpatialMap )
    void fields( ebs_Fields& f ) override;
    using egp_SpatialMap::map;
    void map( const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const override;

    egp_SpatialGraph refGraph;
    ets_FloatVec avg;      // x0, y0, x1, y1 and so on, for the nodes of the graph
    ets_FloatMat eigenMat; // a shape in each row
    int32 subDim = -1;     // how many of them count; all unless it is above 0
};
