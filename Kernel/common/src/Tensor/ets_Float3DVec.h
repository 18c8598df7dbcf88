/*
 * Defines three-dimensional vectors in float and double, and an index triple that only stores its
 * numbers. The float type carries lengths, comparison and the dot and cross products, while the
 * double type has the compound arithmetic alone. A plane vector turns into a float one implicitly
 * and ets_xy() leads back, so 2D and 3D code can be mixed.
 */
#pragma once

#include "ets_Float2DVec.h"

// Needed for the converting constructor, whose body follows once this type is complete.
struct ets_Double3DVec;

// Points and offsets in space: in float and in double, and triples of indices.
struct ets_Float3DVec
{
    ets_Float3DVec() = default;
    ets_Float3DVec( float xA, float yA, float zA ) : x( xA ), y( yA ), z( zA ) {}
    // Implicit on purpose of use: a plane point can be passed where a space point is expected, and
    // z keeps its default of 0.
    ets_Float3DVec( const ets_Float2DVec& vecA ) : x( vecA.x ), y( vecA.y ) {}
    explicit ets_Float3DVec( const ets_Double3DVec& vecA );
    ets_Float3DVec& import( const ets_Double3DVec& vecA ) { return *this = ets_Float3DVec( vecA ); }

    ets_Float3DVec& operator+=( const ets_Float3DVec& vecA )
    {
        x += vecA.x;
        y += vecA.y;
        z += vecA.z;
        return *this;
    }
    ets_Float3DVec& operator-=( const ets_Float3DVec& vecA )
    {
        x -= vecA.x;
        y -= vecA.y;
        z -= vecA.z;
        return *this;
    }
    ets_Float3DVec& operator*=( float factorA )
    {
        x *= factorA;
        y *= factorA;
        z *= factorA;
        return *this;
    }
    // Each coordinate is compared by itself, so a difference in one is enough to make the vectors
    // unequal.
    bool operator==( const ets_Float3DVec& vecA ) const // ebs_floatEqual() for each coordinate
    {
        return ebs_floatEqual( x, vecA.x ) && ebs_floatEqual( y, vecA.y ) && ebs_floatEqual( z, vecA.z );
    }
    // As in ets_Float2DVec, summed in float and widened on return.
    double sqrNorm() const { return x * x + y * y + z * z; }
    double norm() const { return std::sqrt( sqrNorm() ); }
    // Returns the vector itself for chaining, whereas ets_Float2DVec::normalize() returns the
    // former length.
    ets_Float3DVec& normalize(); // a zero vector stays
    // Works on a copy, so it can be called on constants and temporaries such as a matrix column.
    ets_Float3DVec normalized() const { return ets_Float3DVec( *this ).normalize(); }
    void fields( ebs_Fields& f );

    float x = 0;
    float y = 0;
    float z = 0;
};

// Drops z without any projection or scaling; a plain function, so it can also be handed to an
// algorithm as the conversion.
inline ets_Float2DVec ets_xy( const ets_Float3DVec& vecA )
{
    return { vecA.x, vecA.y };
}
inline ets_Float3DVec ets_float3DVecSum( ets_Float3DVec vec1A, const ets_Float3DVec& vec2A )
{
    return vec1A += vec2A;
}
// First minus second, so it points from vec2A to vec1A.
inline ets_Float3DVec ets_float3DVecDiff( ets_Float3DVec vec1A, const ets_Float3DVec& vec2A )
{
    return vec1A -= vec2A;
}
inline float ets_float3DVecDot( const ets_Float3DVec& vec1A, const ets_Float3DVec& vec2A )
{
    return vec1A.x * vec2A.x + vec1A.y * vec2A.y + vec1A.z * vec2A.z;
}
// Perpendicular to both arguments, and its sign flips when they are swapped: ( 1, 0, 0 ) and ( 0,
// 1, 0 ) give ( 0, 0, 1 ). Parallel vectors give zero in exact arithmetic.
inline ets_Float3DVec ets_float3DVecCross( const ets_Float3DVec& vec1A, const ets_Float3DVec& vec2A )
{
    return { vec1A.y * vec2A.z - vec1A.z * vec2A.y, vec1A.z * vec2A.x - vec1A.x * vec2A.z,
             vec1A.x * vec2A.y - vec1A.y * vec2A.x };
}

struct ets_Double3DVec
{
    ets_Double3DVec() = default;
    ets_Double3DVec( double xA, double yA, double zA ) : x( xA ), y( yA ), z( zA ) {}
    // Lossless, but explicit like the way back, so that a change of precision shows in the code.
    explicit ets_Double3DVec( const ets_Float3DVec& vecA ) : x( vecA.x ), y( vecA.y ), z( vecA.z ) {}

    ets_Double3DVec& operator+=( const ets_Double3DVec& vecA )
    {
        x += vecA.x;
        y += vecA.y;
        z += vecA.z;
        return *this;
    }
    ets_Double3DVec& operator-=( const ets_Double3DVec& vecA )
    {
        x -= vecA.x;
        y -= vecA.y;
        z -= vecA.z;
        return *this;
    }
    ets_Double3DVec& operator*=( double factorA )
    {
        x *= factorA;
        y *= factorA;
        z *= factorA;
        return *this;
    }
    void fields( ebs_Fields& f );

    double x = 0;
    double y = 0;
    double z = 0;
};

struct ets_Int3DVec
{
    ets_Int3DVec() = default;
    ets_Int3DVec( int32 xA, int32 yA, int32 zA ) : x( xA ), y( yA ), z( zA ) {}
    void fields( ebs_Fields& f );

    int32 x = 0;
    int32 y = 0;
    int32 z = 0;
};

// Narrows each coordinate by itself; digits beyond float precision are lost.
inline ets_Float3DVec::ets_Float3DVec( const ets_Double3DVec& vecA )
    : x( float( vecA.x ) ), y( float( vecA.y ) ), z( float( vecA.z ) )
{
}
