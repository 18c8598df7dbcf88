/*
 * Defines two-dimensional vectors in float, double and int32, with the arithmetic, lengths and
 * conversions among them. Conversions between the types are explicit constructors, and import()
 * wraps them for assigning to an existing vector. Compound operators change the vector and return
 * it, and the free sum and difference functions return new values. Going to int32 drops the
 * fraction unless an ebs_FloatConvType asks for another rounding.
 */
#pragma once

#include "ebs_Number.h"

class ebs_Fields;
// Declared ahead because the three types convert into each other; constructors that need a later
// type are defined at the end.
struct ets_Double2DVec;
struct ets_Int2DVec;

// Points and offsets in the plane: in float, in double and as whole pixels. They are plain values, made and dropped in
// inner loops.
struct ets_Float2DVec
{
    ets_Float2DVec() = default;
    ets_Float2DVec( float xA, float yA ) : x( xA ), y( yA ) {}
    // Explicit, since narrowing from double can lose digits.
    explicit ets_Float2DVec( const ets_Double2DVec& vecA );
    explicit ets_Float2DVec( const ets_Int2DVec& vecA );
    ets_Float2DVec& import( const ets_Int2DVec& vecA ) { return *this = ets_Float2DVec( vecA ); }

    ets_Float2DVec& operator+=( const ets_Float2DVec& vecA )
    {
        x += vecA.x;
        y += vecA.y;
        return *this;
    }
    ets_Float2DVec& operator-=( const ets_Float2DVec& vecA )
    {
        x -= vecA.x;
        y -= vecA.y;
        return *this;
    }
    ets_Float2DVec& operator*=( float factorA )
    {
        x *= factorA;
        y *= factorA;
        return *this;
    }
    // Rounding differences that ebs_floatEqual() accepts do not count, so this is looser than the
    // == of ets_Float2DMat.
    bool operator==( const ets_Float2DVec& vecA ) const // ebs_floatEqual() for each coordinate
    {
        return ebs_floatEqual( x, vecA.x ) && ebs_floatEqual( y, vecA.y );
    }
    // The sum is formed from float operands and widened on return, so it has no more than the
    // precision of that sum; ets_Double2DVec computes in double throughout.
    double sqrNorm() const { return x * x + y * y; }
    double norm() const { return std::sqrt( sqrNorm() ); }
    double normalize(); // returns the former length; a zero vector stays
    void fields( ebs_Fields& f );

    float x = 0;
    float y = 0;
};

// The first vector comes by value and serves as the working copy; the caller's vector is
// unchanged.
inline ets_Float2DVec ets_float2DVecSum( ets_Float2DVec vec1A, const ets_Float2DVec& vec2A )
{
    return vec1A += vec2A;
}
inline ets_Float2DVec ets_float2DVecDiff( ets_Float2DVec vec1A, const ets_Float2DVec& vec2A )
{
    return vec1A -= vec2A;
}
// Stays in float, unlike ets_Double2DVec::dot().
inline float ets_float2DVecDot( const ets_Float2DVec& vec1A, const ets_Float2DVec& vec2A )
{
    return vec1A.x * vec2A.x + vec1A.y * vec2A.y;
}
// From the first to the second in radians, counter-clockwise where y points up; 0 for a zero vector.
float ets_float2DVecAngle( const ets_Float2DVec& vec1A, const ets_Float2DVec& vec2A );

struct ets_Double2DVec
{
    ets_Double2DVec() = default;
    ets_Double2DVec( double xA, double yA ) : x( xA ), y( yA ) {}
    // Every float fits a double exactly; the constructor is explicit all the same, so mixing
    // precisions has to be spelled out.
    explicit ets_Double2DVec( const ets_Float2DVec& vecA ) : x( vecA.x ), y( vecA.y ) {}
    explicit ets_Double2DVec( const ets_Int2DVec& vecA );
    ets_Double2DVec& import( const ets_Float2DVec& vecA ) { return *this = ets_Double2DVec( vecA ); }
    ets_Double2DVec& import( const ets_Int2DVec& vecA ) { return *this = ets_Double2DVec( vecA ); }

    ets_Double2DVec& operator+=( const ets_Double2DVec& vecA )
    {
        x += vecA.x;
        y += vecA.y;
        return *this;
    }
    ets_Double2DVec& operator*=( double factorA )
    {
        x *= factorA;
        y *= factorA;
        return *this;
    }
    double dot( const ets_Double2DVec& vecA ) const { return x * vecA.x + y * vecA.y; }
    double sqrNorm() const { return dot( *this ); }
    double norm() const { return std::sqrt( sqrNorm() ); }
    double normalize(); // as that of ets_Float2DVec
    void fields( ebs_Fields& f );

    double x = 0;
    double y = 0;
};

inline ets_Double2DVec ets_double2DVecSum( const ets_Double2DVec& vec1A, const ets_Double2DVec& vec2A )
{
    return { vec1A.x + vec2A.x, vec1A.y + vec2A.y };
}
inline ets_Double2DVec ets_double2DVecDiff( const ets_Double2DVec& vec1A, const ets_Double2DVec& vec2A )
{
    return { vec1A.x - vec2A.x, vec1A.y - vec2A.y };
}

// How a float coordinate becomes a whole pixel.
enum ebs_FloatConvType : int32
{
    // Counting starts at 1, so a zero names no conversion and makes import() raise an error.
    ebs_NEAREST = 1, // halves go up
    ebs_DOWN,
    ebs_UP
};

struct ets_Int2DVec
{
    ets_Int2DVec() = default;
    ets_Int2DVec( int32 xA, int32 yA ) : x( xA ), y( yA ) {}
    // Drops the fraction toward zero, so 2.7 becomes 2 and -2.7 becomes -2; neither is rounded to
    // the nearest pixel.
    explicit ets_Int2DVec( const ets_Double2DVec& vecA ) : x( ebs_toInt32( vecA.x ) ), y( ebs_toInt32( vecA.y ) ) {}
    explicit ets_Int2DVec( const ets_Float2DVec& vecA ) : x( ebs_toInt32( vecA.x ) ), y( ebs_toInt32( vecA.y ) ) {}
    ets_Int2DVec& import( const ets_Double2DVec& vecA ) { return *this = ets_Int2DVec( vecA ); } // toward zero
    ets_Int2DVec& import( const ets_Float2DVec& vecA ) { return *this = ets_Int2DVec( vecA ); }
    // Rounds as told, where the overload without a type truncates: -2.7 becomes -3 with
    // ebs_NEAREST, but -2 without a type.
    ets_Int2DVec& import( const ets_Float2DVec& float2DVecA, ebs_FloatConvType convTypeA );

    ets_Int2DVec& operator+=( const ets_Int2DVec& vecA )
    {
        x += vecA.x;
        y += vecA.y;
        return *this;
    }
    ets_Int2DVec& operator-=( const ets_Int2DVec& vecA )
    {
        x -= vecA.x;
        y -= vecA.y;
        return *this;
    }
    // Scales in double and truncates only the result: ( 3, -3 ) times 0.5 is ( 1.5, -1.5 ) and
    // becomes ( 1, -1 ). Scaling by an int32 factor first would lose the half.
    ets_Int2DVec& operator*=( double factorA ) { return *this = ets_Int2DVec( ets_Double2DVec( *this ) *= factorA ); }
    // Products and sum are int32, so callers must keep them below 2^31; ( 40000, 40000 ) with
    // itself would need 3200000000.
    int32 dot( const ets_Int2DVec& vecA ) const { return x * vecA.x + y * vecA.y; }
    // Returns double, but the range of the int32 dot() applies.
    double sqrNorm() const { return dot( *this ); }
    void fields( ebs_Fields& f );

    int32 x = 0;
    int32 y = 0;
};

// These bodies read members of the later types and so have to follow their definitions.
inline ets_Float2DVec::ets_Float2DVec( const ets_Double2DVec& vecA ) : x( float( vecA.x ) ), y( float( vecA.y ) ) {}
// A float holds whole numbers exactly up to 2^24; beyond that, 16777217 becomes 16777216.
inline ets_Float2DVec::ets_Float2DVec( const ets_Int2DVec& vecA ) : x( float( vecA.x ) ), y( float( vecA.y ) ) {}
inline ets_Double2DVec::ets_Double2DVec( const ets_Int2DVec& vecA ) : x( vecA.x ), y( vecA.y ) {}
