#pragma once

#include "ebs_IntArr.h"
#include "egp_GraphMerger.h"

// Takes some nodes from one graph and some from the other. Where both have one, it goes between them.
class vlf_SelectiveGraphMerger : public egp_GraphMerger
{
    K_OBJECT( vlf_SelectiveGraphMerger, egp_GraphMerger )
    void fields( ebs_Fields& f ) override;
    void merge( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A,
                egp_SpatialGraph& outGraphA ) const override;

private:
    ebs_IntArr idArr1E;
    ebs_IntArr idArr2E;
    float matBalanceE = 0; // the share of the second graph's pose
    float nodeBalanceE = 0.5f;
};
