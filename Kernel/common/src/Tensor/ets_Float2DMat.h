/*
 * Declares 2 x 2 matrices in float and in double. The float one is a polymorphic map of the plane
 * that can be scaled, inverted and set to a rotation, each in place and returning itself for
 * chaining. The double one is a plain value without a base, multiplied by a vector through a free
 * function.
 */
#pragma once

#include "ets_VectorMap.h"

// A matrix of 2 x 2, row by row.
class ets_Float2DMat : public ets_VectorMap2D
{
    K_OBJECT( ets_Float2DMat, ets_VectorMap2D )
    ets_Float2DMat() = default;
    ets_Float2DMat( float xxA, float xyA, float yxA, float yyA ) : xx( xxA ), xy( xyA ), yx( yxA ), yy( yyA ) {}
    void fields( ebs_Fields& f ) override;

    ets_Float2DVec apply( const ets_Float2DVec& vecA ) const override
    {
        return { xx * vecA.x + xy * vecA.y, yx * vecA.x + yy * vecA.y };
    }
    ets_Float2DMat& operator*=( float factorA );
    using ets_VectorMap2D::operator==;
    // Unlike ets_Float3DMat, which compares with ebs_floatEqual(), this tells 1 from 1.00001f.
    bool operator==( const ets_Float2DMat& matA ) const // to the last bit
    {
        return xx == matA.xx && xy == matA.xy && yx == matA.yx && yy == matA.yy;
    }
    float det() const { return xx * yy - xy * yx; }
    ets_Float2DMat& invert(); // a singular matrix becomes zero
    // Takes radians and replaces all four elements; ( 1, 0 ) goes to ( cosine, sine ).
    ets_Float2DMat& setRotation( double angleA );

    // A default matrix is zero, not the identity; invert() relies on this for singular input.
    float xx = 0;
    float xy = 0;
    float yx = 0;
    float yy = 0;
};

ets_Float2DMat ets_float2DMatProduct( const ets_Float2DMat& mat1A, const ets_Float2DMat& mat2A );

struct ets_Double2DMat
{
    ets_Double2DMat() = default;
    ets_Double2DMat( double xxA, double xyA, double yxA, double yyA ) : xx( xxA ), xy( xyA ), yx( yxA ), yy( yyA ) {}
    void fields( ebs_Fields& f );

    double xx = 0;
    double xy = 0;
    double yx = 0;
    double yy = 0;
};

inline ets_Double2DVec ets_double2DMatVecProduct( const ets_Double2DMat& matA, const ets_Double2DVec& vecA )
{
    return { matA.xx * vecA.x + matA.xy * vecA.y, matA.yx * vecA.x + matA.yy * vecA.y };
}
