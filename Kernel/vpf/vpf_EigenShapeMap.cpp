/*
 * Keeps the settings of a shape model and has vde_constrainShape() fit graphs to it.
 */
#include "vpf_EigenShapeMap.h"

#include "ebs_Fields.h"
#include "vde_LandmarkSearch.h"

void vpf_EigenShapeMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "ref graph = ", refGraph );
    f( "avg =       ", avg );
    f( "eigen mat = ", eigenMat );
    f( "sub dim =   ", subDim );
    // The mean holds two numbers for each node, so 10 nodes need 20.
    f.check( avg.size() == 2 * refGraph.nodeCount() && ( eigenMat.height() == 0 || eigenMat.width() == avg.size() ),
             "the shapes do not fit the graph" );
}

void vpf_EigenShapeMap::map( const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const
{
    // A subDim of 0 or less stands for all rows.
    vde_constrainShape( inGraphA, refGraph, avg, eigenMat, subDim > 0 ? subDim : eigenMat.height(), outGraphA );
}
