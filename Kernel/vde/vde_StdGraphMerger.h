#pragma once

#include "egp_GraphMerger.h"

// Joins two estimates of the landmarks of a face. A balance of 0 is the first one, 1 the second.
class vde_StdGraphMerger : public egp_GraphMerger
{
    K_OBJECT( vde_StdGraphMerger, egp_GraphMerger )
    void fields( ebs_Fields& f ) override;
    void merge( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A,
                egp_SpatialGraph& outGraphA ) const override;

    bool useUnmatched1 = true; // whether to take the landmarks that only the first one has
    bool useUnmatched2 = false;
    float matBalance = 0; // of the poses
    float nodeBalance = 0.5f;
};
