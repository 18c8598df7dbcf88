#pragma once

#include "ege_Object2D.h"
#include "ets_Float2DAlt.h"
#include "ets_FloatRect.h"
#include "ets_FloatVec.h"

class ege_Cluster3D;

// Points in order: two clusters correspond point by point.
class ege_Cluster2D : public ege_Object2D, public ert_TmplArr<ets_Float2DVec>
{
    K_OBJECT( ege_Cluster2D, ege_Object2D )
    ege_Cluster2D() = default;
    explicit ege_Cluster2D( const ege_Cluster3D& clusterA ) { import( clusterA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { size( 0 ); }
    bool operator==( const ebs_Object& objectA ) const override;
    void import( const ege_Cluster3D& clusterA ); // x and y

    int32 size() const { return ert_TmplArr<ets_Float2DVec>::size(); }
    virtual void size( int32 sizeA ) { ert_TmplArr<ets_Float2DVec>::size( sizeA ); }
    virtual void append( const ets_Float2DVec& vecA ) { ert_TmplArr<ets_Float2DVec>::append( vecA ); }
    virtual void append( const ege_Cluster2D& clusterA );
    virtual void setPoint( int32 indexA, const ege_Cluster2D& clusterA, int32 srcIndexA );
    // Row by row, from a corner or all over a rectangle.
    void grid( float x0A, float y0A, int32 nxA, int32 nyA, float dxA, float dyA );
    void grid( float x0A, float y0A, int32 nxA, int32 nyA, float dA ) { grid( x0A, y0A, nxA, nyA, dA, dA ); }
    void grid( int32 nxA, int32 nyA, const ets_FloatRect& rectA );

    ets_Float2DVec center() const override;
    void translate( const ets_Float2DVec& vecA ) override;
    void scale( float factorA, const ets_Float2DVec& centerA ) override;
    void rotate( float angleA, const ets_Float2DVec& centerA ) override;
    void map( const ets_VectorMap2D& mapA ) override;
    void rescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float tgtWidthA,
                  float tgtHeightA ) override;
    void invRescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float srcWidthA,
                     float srcHeightA ) override;
    using ege_Object2D::paint;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;

    ets_FloatRect boundingBox() const; // zero without points
    float rmsRadius() const;           // the root of the mean squared distance from the centre

    // The map of that kind that carries these points onto those of the other cluster, which has as many. Few points are
    // fitted by a simpler kind, and a linear map only moves points in a line. The rigid kinds scale by the ratio of the
    // spreads, those with L2 by least squares.
    ets_Float2DAlt alt( const ege_Cluster2D& clusterA, ets_AltType altTypeA ) const;

protected:
    bool convert( const ebs_Object& objectA );
};

// Points with a radius each.
class ege_BallCluster2D : public ege_Cluster2D
{
    K_OBJECT( ege_BallCluster2D, ege_Cluster2D )
    void fields( ebs_Fields& f ) override;

    using ege_Cluster2D::size;
    void size( int32 sizeA ) override; // new points have the radius 0
    void append( const ets_Float2DVec& vecA ) override;
    void append( const ege_Cluster2D& clusterA ) override;
    void setPoint( int32 indexA, const ege_Cluster2D& clusterA, int32 srcIndexA ) override;

    void scale( float factorA, const ets_Float2DVec& centerA ) override;
    void scale( float factorA ) { scale( factorA, center() ); }
    void map( const ets_VectorMap2D& mapA ) override; // scales the radii if the map is an affine one
    void rescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float tgtWidthA,
                  float tgtHeightA ) override;
    void invRescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float srcWidthA,
                     float srcHeightA ) override;
    using ege_Cluster2D::paint;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;

    ets_FloatVec radiusArr;

protected:
    bool convert( const ebs_Object& objectA );
};

class ege_Cluster2DArr : public ert_TmplArr<ege_Cluster2D>, public ebs_Object
{
    K_OBJECT( ege_Cluster2DArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
    bool operator==( const ebs_Object& objectA ) const override;
};
