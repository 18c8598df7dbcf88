#pragma once

#include "ege_Cluster3D.h"
#include "egp_RawGraph.h"
#include "ets_FloatPolygon.h"

class eim_Image;

class egp_SpatialNode : public egp_RawNode
{
    K_OBJECT( egp_SpatialNode, egp_RawNode )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    ets_Float3DVec position;

protected:
    bool convert( const ebs_Object& objectA );
};

// The landmarks of a face: each node has a place in the image, with z as its depth, and the principal matrix tells how
// the head is turned. Operations with a mask work on the nodes of those groups; the matrix follows when these are all
// nodes. Where a source graph comes first, the result goes into this graph, which may be the source.
class egp_SpatialGraph : public egp_RawGraph
{
    K_COPIED( egp_SpatialGraph, egp_RawGraph )
    egp_SpatialGraph() : egp_SpatialGraph( egp_SpatialNode::record() ) {}
    egp_SpatialGraph( const egp_SpatialGraph& graphA ) : egp_SpatialGraph() { *this = graphA; }
    explicit egp_SpatialGraph( const ebs_Object& objectA ) : egp_SpatialGraph() { *this = objectA; }
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override;

    egp_SpatialNode& node( int32 indexA ) { return static_cast<egp_SpatialNode&>( nodesE[indexA] ); }
    const egp_SpatialNode& node( int32 indexA ) const { return static_cast<egp_SpatialNode&>( nodesE[indexA] ); }
    egp_SpatialNode& addNode() { return static_cast<egp_SpatialNode&>( egp_RawGraph::addNode() ); }

    ets_Float3DVec centroid( const ebs_Flags& maskA = egp_ALL ) const;
    ets_FloatRect boundingBox( const ebs_Flags& maskA = egp_ALL ) const;
    ege_Cluster2D cluster2D( const ebs_Flags& maskA = egp_ALL ) const; // x and y, in the order of the nodes
    ege_Cluster2D cluster2D( const ebs_IntArr& indexArrA ) const;
    ege_Cluster3D cluster3D( const ebs_IntArr& indexArrA ) const;
    ets_FloatPolygon convexHull() const;
    float rollAngle() const; // of the head, in radians

    void setPosition( int32 indexA, const ets_Float3DVec& vecA ) { node( indexA ).position = vecA; }
    void setPositions( const ege_Cluster2D& clusterA ); // with z = 0; as many points as nodes, at least
    void translate( const ets_Float3DVec& vecA, const ebs_Flags& maskA = egp_ALL );
    void map( const ets_VectorMap2D& mapA, const ebs_Flags& maskA = egp_ALL ); // sets z to 0
    void map( const ets_VectorMap3D& mapA, const ebs_Flags& maskA = egp_ALL );

    void transform( const ets_Float3DAlt& altA, const egp_SpatialGraph& graphA, const ebs_Flags& maskA = egp_ALL );
    void transform( const ets_Float3DAlt& altA, const ebs_Flags& maskA = egp_ALL ) { transform( altA, *this, maskA ); }
    void rotate( const ets_Float3DMat& matA, const ets_Float3DVec& centerA, const egp_SpatialGraph& graphA,
                 const ebs_Flags& maskA = egp_ALL );
    void rotateZ( double angleA, const ets_Float3DVec& centerA, const egp_SpatialGraph& graphA,
                  const ebs_Flags& maskA = egp_ALL );
    void scale( float factorA, const ets_Float3DVec& centerA, const egp_SpatialGraph& graphA,
                const ebs_Flags& maskA = egp_ALL );
    // As seen in an image of that size that shows the section.
    void rescale( const egp_SpatialGraph& graphA, const ets_IntRect& sectionA, int32 widthA, int32 heightA );

    // Moves a graph as the selected nodes moved between two others: the closer a node is to one of them, the more it
    // follows that one.
    void alignGroups( const egp_SpatialGraph& graphA, const egp_SpatialGraph& fromA, const egp_SpatialGraph& toA,
                      const ebs_Flags& maskA );
    // Sets z from a depth image: the mean of the nearest pixels that are not 0, at least so many, times the factor.
    void sampleDepth( const eim_Image& imageA, float factorA, int32 minCountA );
    // The matrix that carries one set of points onto another best. Where the others are a picture, which has no depth,
    // its third row is what makes it a pose.
    static ets_Float3DMat rotationFit( const ets_Float3DVecArr& srcA, const ets_Float3DVecArr& dstA, bool isPictureA );

    using egp_RawGraph::paint;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const override;
    void paint( const egr_Graphics& graphicsA ) const { paint( graphicsA, 0, 0 ); }
    void paintAxes( int32 xA, int32 yA, const egr_Graphics& graphicsA ) const;

    ets_Float3DMat principalMat = ets_Float3DMat::identity();
    ebs_String spatialTag; // as rawTag

protected:
    explicit egp_SpatialGraph( const ebs_ClassId& nodeClassIdA ) : egp_RawGraph( nodeClassIdA ) {}
    bool convert( const ebs_Object& objectA );

private:
    template<class Move>
    bool move( const ebs_Flags& maskA, const Move& moveA );
    void readLists( ebs_Fields& f );
    void writeLists( ebs_Fields& f );
};
