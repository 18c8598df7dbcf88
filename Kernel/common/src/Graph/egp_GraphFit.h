#pragma once

#include "ege_RBFMap.h"
#include "egp_SpatialGraph.h"

// How the landmarks of two graphs correspond. Nodes belong together when they have the same id, which is not below 0.
// The maps carry the first graph onto the second.
ets_Float2DAlt egp_alt2D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ets_AltType altTypeA );
ets_Float3DAlt egp_alt3D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ets_AltType altTypeA );
ets_Float3DAlt egp_rigidAlt( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA ); // of a model onto a picture

void egp_initRBFMap2D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ege_RBFMap2D& mapA,
                       ets_AltType altTypeA, ege_RBFType rbfTypeA );
void egp_initRBFMap3D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ege_RBFMap3D& mapA,
                       ets_AltType altTypeA, ege_RBFType rbfTypeA );
ege_RBFMap2D egp_rbfMap2D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ets_AltType altTypeA,
                           ege_RBFType rbfTypeA );

// 1 when the common landmarks are at the same places in the plane; towards 0 the further they are apart.
float egp_matchRatio( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A );
