#pragma once

#include "ege_RBFMap.h"
#include "egp_SpatialGraph.h"
#include "ets_Triangle3D.h"

// The surface of a face: triangles between vertices in space, with y down and z away from the viewer. A triangle faces
// the viewer when its corners go round clockwise in the picture. Changes of the surface tell whether they were made.
class vtp_Mesh : public ebs_Object
{
    K_OBJECT( vtp_Mesh )
    vtp_Mesh() = default;
    explicit vtp_Mesh( const ebs_Object& objectA ) { *this = objectA; }
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtp_Mesh>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override;

    // The new vertex is the last one, without a partner. Those that take a point extend the surface from the triangle
    // there to the point p2: over a gap that it lies in, or beyond the border.
    virtual void splitEdge( const ets_Int2DVec& edgeA, const ets_Float3DVec& positionA, int32 idA );
    virtual void splitTriangle( int32 indexA, const ets_Float3DVec& positionA, int32 idA );
    virtual bool extend( const ets_Float2DVec& p1A, const ets_Float2DVec& p2A, int32 idA );
    virtual bool removeVertex( int32 indexA ); // the last one takes its index

    ets_Triangle3D triangle( int32 indexA ) const;
    int32 triangleAt( const ets_Float2DVec& pointA ) const; // the first that faces the viewer; -1 when there is none
    bool mirrorTriangle( int32 indexA, ets_Int3DVec& triangleA ) const; // of the partners; false when one is missing
    float distance( int32 id1A, int32 id2A ) const;                     // of two landmarks
    ets_FloatRect boundingRect() const;
    ets_Float3DVec centroid() const;

    void translate( const ets_Float3DVec& vecA );
    void transform( const ets_Float3DAlt& altA );
    void transform( const ets_Float3DMat& matA, const ets_Float3DVec& centerA = {} );
    void transform( float factorA, const ets_Float3DVec& centerA = {} );
    void transform( const ege_RBFMap3D& mapA );
    ege_RBFMap3D warp( const egp_SpatialGraph& graphA );     // onto the landmarks of a face; returns how
    egp_SpatialGraph createGraph( bool allA = false ) const; // of the landmarks, or of all vertices with their edges

    static ets_Float3DVec normal( const ets_Triangle3D& triangleA );               // as long as twice the area
    static bool commonSurface( const ets_Int3DVec& t1A, const ets_Int3DVec& t2A ); // neighbours that face one side

    ets_Float3DVecArr positions;
    ebs_IntArr ids;      // of the landmarks that the vertices are, or -1
    ebs_IntArr symmetry; // the index of each vertex's partner on the other side, or -1
    ets_Int3DVecArr triangles;
    ets_Float3DAlt principalAlt = ets_Float3DAlt().setIdentity(); // where the mesh went from where it was made

private:
    int32 addVertex( const ets_Float3DVec& positionA, int32 idA );
    bool isBorder( int32 index1A, int32 index2A ) const;
    bool bridge( const ets_Int3DVec& t1A, const ets_Int3DVec& t2A );
    bool addTip( const ets_Int3DVec& triangleA, const ets_Float2DVec& p1A, const ets_Float2DVec& p2A, int32 idA );
};
