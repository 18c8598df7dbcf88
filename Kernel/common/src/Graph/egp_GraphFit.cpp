#include "egp_GraphFit.h"

namespace
{

// The landmarks that two graphs have in common, in the order of the first one.
struct Common
{
    Common( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A ) : graph1( graph1A ), graph2( graph2A )
    {
        for( int32 i = 0; i < graph1A.nodeCount(); ++i )
        {
            const egp_SpatialNode& node = graph1A.node( i );
            const int32 other = node.id < 0 || !node.isIn( egp_ALL ) ? -1 : graph2A.nodeIndex( node.id );
            if( other < 0 )
                continue;
            indices1.append( i );
            indices2.append( other );
        }
    }
    ege_Cluster2D first2D() const { return graph1.cluster2D( indices1 ); }
    ege_Cluster2D second2D() const { return graph2.cluster2D( indices2 ); }
    ege_Cluster3D first3D() const { return graph1.cluster3D( indices1 ); }
    ege_Cluster3D second3D() const { return graph2.cluster3D( indices2 ); }

    const egp_SpatialGraph& graph1;
    const egp_SpatialGraph& graph2;
    ebs_IntArr indices1;
    ebs_IntArr indices2;
};

template<class Map, class Cluster>
void initMap( Map& mapA, const Cluster& srcA, const Cluster& dstA, ets_AltType altTypeA, ege_RBFType rbfTypeA )
{
    mapA.rbfType( rbfTypeA );
    mapA.altType( altTypeA );
    mapA.srcCluster( srcA, true );
    mapA.dstCluster( dstA, true );
    mapA.init();
}

} // namespace

ets_Float2DAlt egp_alt2D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ets_AltType altTypeA )
{
    const Common common( srcA, dstA );
    return common.first2D().alt( common.second2D(), altTypeA );
}
ets_Float3DAlt egp_alt3D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ets_AltType altTypeA )
{
    const Common common( srcA, dstA );
    return common.first3D().alt( common.second3D(), altTypeA );
}
ets_Float3DAlt egp_rigidAlt( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA )
{
    const Common common( srcA, dstA );
    return ege_rigidAlt( common.first3D(), common.second2D() );
}

void egp_initRBFMap2D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ege_RBFMap2D& mapA,
                       ets_AltType altTypeA, ege_RBFType rbfTypeA )
{
    const Common common( srcA, dstA );
    initMap( mapA, common.first2D(), common.second2D(), altTypeA, rbfTypeA );
}
void egp_initRBFMap3D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ege_RBFMap3D& mapA,
                       ets_AltType altTypeA, ege_RBFType rbfTypeA )
{
    const Common common( srcA, dstA );
    initMap( mapA, common.first3D(), common.second3D(), altTypeA, rbfTypeA );
}
ege_RBFMap2D egp_rbfMap2D( const egp_SpatialGraph& srcA, const egp_SpatialGraph& dstA, ets_AltType altTypeA,
                           ege_RBFType rbfTypeA )
{
    ege_RBFMap2D map;
    egp_initRBFMap2D( srcA, dstA, map, altTypeA, rbfTypeA );
    return map;
}

float egp_matchRatio( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A )
{
    const Common common( graph1A, graph2A );
    const ege_Cluster2D points1 = common.first2D(), points2 = common.second2D();
    const float radius = std::min( points1.rmsRadius(), points2.rmsRadius() );
    if( radius < 1e-10f )
        return 0;
    float sum = 0;
    for( int32 i = 0; i < points1.size(); ++i )
        sum += float( ets_float2DVecDiff( points1[i], points2[i] ).sqrNorm() );
    return radius / ( std::sqrt( sum / float( points1.size() ) ) + radius );
}
