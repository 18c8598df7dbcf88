#pragma once

#include "ege_Cluster2D.h"

class ets_VectorMap3D;

// What has a place in space.
class ege_Object3D : public ebs_Object
{
    K_OBJECT( ege_Object3D )
    void fields( ebs_Fields& f ) override;
    virtual ets_Float3DVec center() const = 0;
    virtual void translate( const ets_Float3DVec& vecA ) = 0;
    virtual void scale( float factorA, const ets_Float3DVec& centerA ) = 0;
    virtual void map( const ets_VectorMap3D& mapA ) = 0;
    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const;
    void paint( const egr_Graphics& graphicsA, const ets_Int2DVec& vecA ) const { paint( graphicsA, vecA.x, vecA.y ); }
};

// Points in order: two clusters correspond point by point.
class ege_Cluster3D : public ege_Object3D, public ert_TmplArr<ets_Float3DVec>
{
    K_OBJECT( ege_Cluster3D, ege_Object3D )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
    bool operator==( const ebs_Object& objectA ) const override;
    void import( const ege_Cluster2D& clusterA ); // with z = 0

    using ert_TmplArr<ets_Float3DVec>::append;
    void append( const ege_Cluster3D& clusterA );
    void setPoint( int32 indexA, const ege_Cluster3D& clusterA, int32 srcIndexA )
    {
        ( *this )[indexA] = clusterA[srcIndexA];
    }
    // Along x first, then along y, then along z.
    void grid( float x0A, float y0A, float z0A, int32 nxA, int32 nyA, int32 nzA, float dxA, float dyA, float dzA );
    void grid( float x0A, float y0A, float z0A, int32 nxA, int32 nyA, int32 nzA, float dA )
    {
        grid( x0A, y0A, z0A, nxA, nyA, nzA, dA, dA, dA );
    }

    ets_Float3DVec center() const override;
    void translate( const ets_Float3DVec& vecA ) override;
    void scale( float factorA, const ets_Float3DVec& centerA ) override;
    void map( const ets_VectorMap3D& mapA ) override;
    using ege_Object3D::paint;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;

    ets_Float3DAlt alt( const ege_Cluster3D& clusterA, ets_AltType altTypeA ) const; // as that of ege_Cluster2D

protected:
    bool convert( const ebs_Object& objectA );
};

class ege_Cluster3DArr : public ert_TmplArr<ege_Cluster3D>, public ebs_Object
{
    K_OBJECT( ege_Cluster3DArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
    bool operator==( const ebs_Object& objectA ) const override;
};

// The scaled rotation and shift whose x and y carry the points of a model onto its picture.
ets_Float3DAlt ege_rigidAlt( const ege_Cluster3D& srcA, const ege_Cluster2D& dstA );
