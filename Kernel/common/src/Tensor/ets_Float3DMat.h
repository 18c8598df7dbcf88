#pragma once

#include "ets_VectorMap.h"

// A matrix of 3 x 3. As a rotation it holds the pose of a head.
class ets_Float3DMat : public ets_VectorMap3D
{
    K_OBJECT( ets_Float3DMat, ets_VectorMap3D )
    ets_Float3DMat() = default;
    ets_Float3DMat( float a11, float a12, float a13, float a21, float a22, float a23, float a31, float a32, float a33 )
        : at{ { a11, a12, a13 }, { a21, a22, a23 }, { a31, a32, a33 } }
    {
    }
    static ets_Float3DMat diagonal( float xA, float yA, float zA ) { return { xA, 0, 0, 0, yA, 0, 0, 0, zA }; }
    static ets_Float3DMat identity() { return diagonal( 1, 1, 1 ); }
    void fields( ebs_Fields& f ) override;
    esm_InStream& read( esm_InStream& inA ) override; // with or without an identity

    ets_Float3DVec apply( const ets_Float3DVec& vecA ) const override
    {
        return { at[0][0] * vecA.x + at[0][1] * vecA.y + at[0][2] * vecA.z,
                 at[1][0] * vecA.x + at[1][1] * vecA.y + at[1][2] * vecA.z,
                 at[2][0] * vecA.x + at[2][1] * vecA.y + at[2][2] * vecA.z };
    }
    ets_Float3DMat& operator+=( const ets_Float3DMat& matA );
    ets_Float3DMat& operator*=( float factorA );
    using ets_VectorMap3D::operator==;
    bool operator==( const ets_Float3DMat& matA ) const; // ebs_floatEqual() for each element

    ets_Float3DVec row( int32 indexA ) const { return { at[indexA][0], at[indexA][1], at[indexA][2] }; }
    ets_Float3DVec column( int32 indexA ) const { return { at[0][indexA], at[1][indexA], at[2][indexA] }; }
    void setColumn( int32 indexA, const ets_Float3DVec& columnA );
    void normalizeColumns(); // to length 1; a zero column stays

    float det() const;
    ets_Float3DMat inverse() const; // zero when the matrix is singular
    ets_Float3DMat& invert() { return *this = inverse(); }
    void normalizeDet(); // scales to a determinant of 1 or -1; a singular matrix stays

    ets_Float3DMat& setRotationZ( double angleA );
    ets_Float3DMat& setRotation( const ets_Float3DVec& vecA );        // about the vector, by its length
    ets_Float3DMat& setTiltRotation( double azimuthA, double tiltA ); // tilts the third axis towards the azimuth

    // A rotation taken apart: how far the third axis is tilted, to which side, and the turn about it.
    float tiltAngle() const;
    float azimuthAngle() const;
    float rollAngle() const;

    float at[3][3] = {}; // row, column
};

ets_Float3DMat ets_float3DMatSum( ets_Float3DMat mat1A, const ets_Float3DMat& mat2A );
ets_Float3DMat ets_float3DMatProduct( const ets_Float3DMat& mat1A, const ets_Float3DMat& mat2A );
ets_Float3DMat ets_float3DMatScale( ets_Float3DMat matA, float factorA );

struct ets_Double3DMat
{
    bool operator==( const ets_Double3DMat& matA ) const; // ebs_doubleEqual() for each element
    void fields( ebs_Fields& f );

    double at[3][3] = {};
};
