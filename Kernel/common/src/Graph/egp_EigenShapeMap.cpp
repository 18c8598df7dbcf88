#include "egp_EigenShapeMap.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"

void egp_constrainShape( const egp_SpatialGraph& inGraphA, const egp_SpatialGraph& refGraphA, const ets_FloatVec& avgA,
                         const ets_FloatMat& eigenMatA, int32 countA, egp_SpatialGraph& outGraphA )
{
    const ets_Float2DAlt alt = egp_alt2D( inGraphA, refGraphA, ets_RIGID_MIRROR );
    egp_SpatialGraph aligned = inGraphA;
    aligned.map( alt );
    ege_Cluster2D points = refGraphA.cluster2D();
    points.map( egp_rbfMap2D( refGraphA, aligned, ets_RIGID_MIRROR, ege_RBF_LINEAR ) );

    if( avgA.size() != 2 * points.size() || ( eigenMatA.height() && eigenMatA.width() != avgA.size() ) )
        ert_raiseError( "egp_constrainShape: %i nodes do not fit shapes of %i and %i values", points.size(),
                        avgA.size(), eigenMatA.width() );
    ets_FloatVec shape;
    for( const ets_Float2DVec& point : points )
    {
        shape.append( point.x );
        shape.append( point.y );
    }
    const ets_FloatVec coefficients = ets_floatMatVecProduct( eigenMatA, ets_floatVecDiff( shape, avgA ) );
    shape = avgA;
    for( int32 i = 0; i < std::min( countA, coefficients.size() ); ++i )
        shape += ets_floatVecScaled( eigenMatA[i], coefficients[i] );

    for( int32 i = 0; i < points.size(); ++i )
        points[i] = { shape[2 * i], shape[2 * i + 1] };
    points.map( ets_Float2DAlt( alt ).invert() );
    egp_SpatialGraph graph = refGraphA;
    graph.setPositions( points );
    outGraphA = graph;
}

void egp_EigenShapeMap::shapeFields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    f( "ref graph = ", refGraph );
    f( "avg =       ", avg );
    f( "eigen mat = ", eigenMat );
    f( "sub dim =   ", subDim );
    f.check( avg.size() == 2 * refGraph.nodeCount() && ( eigenMat.height() == 0 || eigenMat.width() == avg.size() ),
             "the shapes do not fit the graph" );
}

void egp_EigenShapeMap::map( const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const
{
    egp_constrainShape( inGraphA, refGraph, avg, eigenMat, subDim > 0 ? subDim : eigenMat.height(), outGraphA );
}
