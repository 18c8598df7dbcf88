#pragma once

#include "egp_SpatialGraph.h"

// How well two graphs match, from 0 to 1.
class egp_GraphMetric : public ebs_Object
{
    K_OBJECT( egp_GraphMetric )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<egp_GraphMetric>( &objectA ); }
    virtual float sim( const egp_Graph& graph1A, const egp_Graph& graph2A ) const = 0;
};

// By the places of the common landmarks: egp_matchRatio().
class egp_StdGraphMetric : public egp_GraphMetric
{
    K_OBJECT( egp_StdGraphMetric, egp_GraphMetric )
    void fields( ebs_Fields& f ) override;
    float sim( const egp_Graph& graph1A, const egp_Graph& graph2A ) const override;
};
