#pragma once

#include "egp_SpatialGraph.h"
#include "ets_testing.h"

#include <vector>

// What tests of graphs share.
namespace egp_testing
{

// Nodes with their ids.
inline egp_SpatialGraph graphOf( std::initializer_list<std::pair<int32, ets_Float3DVec>> nodesA )
{
    egp_SpatialGraph graph;
    for( const auto& [id, position] : nodesA )
    {
        egp_SpatialNode& node = graph.addNode();
        node.id = id;
        node.position = position;
    }
    return graph;
}

// Eyes, nose and mouth.
inline egp_SpatialGraph face()
{
    return graphOf(
        { { 1, { 0, 0, 1 } }, { 2, { 40, 0, 2 } }, { 3, { 20, 25, 9 } }, { 4, { 5, 45, 4 } }, { 5, { 38, 44, 3 } } } );
}

// Nodes with the ids 0, 1, 2 and so on.
inline egp_SpatialGraph graphAt( const std::vector<ets_Float3DVec>& positionsA )
{
    egp_SpatialGraph graph;
    for( const ets_Float3DVec& position : positionsA )
    {
        egp_SpatialNode& node = graph.addNode();
        node.id = graph.nodeCount() - 1;
        node.position = position;
    }
    return graph;
}

} // namespace egp_testing
