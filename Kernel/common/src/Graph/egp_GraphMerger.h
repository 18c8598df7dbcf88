#pragma once

#include "egp_SpatialGraph.h"

// What models may do with landmark graphs. Input and output may be the same graph.

class egp_GraphMerger : public ebs_Object
{
    K_OBJECT( egp_GraphMerger )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<egp_GraphMerger>( &objectA ); }
    virtual void merge( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A,
                        egp_SpatialGraph& outGraphA ) const = 0;
    egp_SpatialGraph merge( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A ) const
    {
        egp_SpatialGraph graph;
        merge( graph1A, graph2A, graph );
        return graph;
    }
};

class egp_GraphOperator : public ebs_Object
{
    K_OBJECT( egp_GraphOperator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<egp_GraphOperator>( &objectA ); }
    virtual void operate( egp_SpatialGraph& graphA ) const = 0;
    void operate( const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const
    {
        outGraphA = inGraphA;
        operate( outGraphA );
    }
};

class egp_SpatialMap : public ebs_Object
{
    K_OBJECT( egp_SpatialMap )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<egp_SpatialMap>( &objectA ); }
    virtual void map( const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const;
    virtual void map( const egp_Graph& inGraphA, egp_SpatialGraph& outGraphA ) const; // fails for most other graphs
};
