#pragma once

#include "egp_GraphMerger.h"
#include "ets_FloatMat.h"

// Rebuilds the shape of a graph from the first shapes of a model, whose nodes are those of the reference graph. Shapes
// are x0, y0, x1, y1 and so on, and differ from the mean by sums of the rows of the matrix.
void egp_constrainShape( const egp_SpatialGraph& inGraphA, const egp_SpatialGraph& refGraphA, const ets_FloatVec& avgA,
                         const ets_FloatMat& eigenMatA, int32 countA, egp_SpatialGraph& outGraphA );

// The base of the maps that make a landmark graph keep to the shapes of a model: its mean and the first of the ways in
// which faces differ.
class egp_EigenShapeMap : public egp_SpatialMap
{
public:
    using egp_SpatialMap::operator=;
    using egp_SpatialMap::map;
    void map( const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const override;

    egp_SpatialGraph refGraph;
    ets_FloatVec avg;      // x0, y0, x1, y1 and so on, for the nodes of the graph
    ets_FloatMat eigenMat; // a shape in each row
    int32 subDim = -1;     // how many of them count; all unless it is above 0

protected:
    void shapeFields( ebs_Fields& f ); // with their version
};
