#pragma once

#include "ets_Float2DMat.h"
#include "ets_Float3DMat.h"

class ets_Float3DAlt;

// Affine maps: mat * v + vec. A new one maps everything to zero.
class ets_Float2DAlt : public ets_VectorMap2D
{
    K_OBJECT( ets_Float2DAlt, ets_VectorMap2D )
    ets_Float2DAlt() = default;
    ets_Float2DAlt( const ets_Float2DVec& vecA, const ets_Float2DMat& matA ) : mat( matA ), vec( vecA ) {}
    explicit ets_Float2DAlt( const ets_Float3DAlt& altA ) { import( altA ); }
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    ets_Float2DVec apply( const ets_Float2DVec& vecA ) const override { return mat.apply( vecA ) += vec; }
    ets_Float2DAlt then( const ets_Float2DAlt& altA ) const // this map, and the other one after it
    {
        return { altA.apply( vec ), ets_float2DMatProduct( altA.mat, mat ) };
    }
    void import( const ets_Float3DAlt& altA ); // the part in x and y
    ets_Float2DAlt& set( const ets_Float2DVec& vecA, const ets_Float2DMat& matA ) { return *this = { vecA, matA }; }
    ets_Float2DAlt& setIdentity() { return set( {}, { 1, 0, 0, 1 } ); }
    ets_Float2DAlt& setRotation( double angleA, const ets_Float2DVec& centerA );
    ets_Float2DAlt& setScale( float factorA, const ets_Float2DVec& centerA );
    ets_Float2DAlt& invert(); // a singular map becomes zero

    ets_Float2DMat mat;
    ets_Float2DVec vec;

protected:
    bool convert( const ebs_Object& objectA );

private:
    ets_Float2DAlt& setAbout( const ets_Float2DVec& centerA, const ets_Float2DMat& matA );
};

class ets_Float3DAlt : public ets_VectorMap3D
{
    K_OBJECT( ets_Float3DAlt, ets_VectorMap3D )
    ets_Float3DAlt() = default;
    ets_Float3DAlt( const ets_Float3DVec& vecA, const ets_Float3DMat& matA ) : mat( matA ), vec( vecA ) {}
    explicit ets_Float3DAlt( const ebs_Object& objectA ) { *this = objectA; }
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    ets_Float3DVec apply( const ets_Float3DVec& vecA ) const override { return mat.apply( vecA ) += vec; }
    ets_Float3DAlt then( const ets_Float3DAlt& altA ) const // as that of ets_Float2DAlt
    {
        return { altA.apply( vec ), ets_float3DMatProduct( altA.mat, mat ) };
    }
    void import( const ets_Float2DAlt& altA ); // which leaves z as it is
    ets_Float2DAlt toFloat2DAlt() const { return ets_Float2DAlt( *this ); }
    ets_Float3DAlt& set( const ets_Float3DVec& vecA, const ets_Float3DMat& matA ) { return *this = { vecA, matA }; }
    ets_Float3DAlt& setIdentity() { return set( {}, ets_Float3DMat::identity() ); }
    ets_Float3DAlt& setScale( float factorA, const ets_Float3DVec& centerA );
    ets_Float3DAlt& invert(); // as that of ets_Float2DAlt

    ets_Float3DMat mat;
    ets_Float3DVec vec;

protected:
    bool convert( const ebs_Object& objectA );
};

// The kinds of affine map that the fits find.
enum ets_AltType : int32
{
    ets_IDENTITY = 1,
    ets_TRANS,
    ets_TRANS_SCALE,
    ets_RIGID,
    ets_LINEAR,
    ets_TRANS_SCALE_XYZ,
    ets_RIGID_MIRROR,
    ets_RIGID_L2,
    ets_RIGID_MIRROR_L2
};
const class ebs_Names& ebs_names( ets_AltType );
const char* ets_string( ets_AltType altTypeA ); // fails for a value without a name
ets_AltType ets_altType( const ebs_String& stringA );
