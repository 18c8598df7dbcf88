#include "ets_FloatVec.h"

#include "ebs_DotProduct.h"
#include "ets_CompactVec.h"

#include <cmath>

// These say it in words of their own.
template<class Vec>
[[noreturn]] static void refuse( const Vec& vecA, const ebs_Object& objectA )
{
    const char* const name = vecA.record().name();
    ert_raiseError( "%s& %s::operator=( const ebs_Object& objectA ): cannot convert class '%s&' into '%s&'", name, name,
                    objectA.classId().name(), name );
}

void ets_FloatVec::import( const ets_CompactVec& vecA )
{
    vecA.toFloatVec( *this );
}
bool ets_FloatVec::convert( const ebs_Object& objectA )
{
    if( !ebs_import<ets_DoubleVec, ets_ComplexVec, ets_AbsPhaseVec, ets_CompactVec>( *this, objectA ) )
        refuse( *this, objectA );
    return true;
}
bool ets_DoubleVec::convert( const ebs_Object& objectA )
{
    if( !ebs_import<ets_FloatVec, ets_ComplexVec, ets_AbsPhaseVec>( *this, objectA ) )
        refuse( *this, objectA );
    return true;
}

template<class Vec, class Number>
static void scale( Vec& vecA, Number factorA )
{
    for( Number& element : vecA )
        element *= factorA;
}

// Adds a vector so many times, an empty one standing for zero.
template<class Vec, class Number>
static void add( Vec& vecA, const Vec& otherA, Number factorA, const char* signatureA, const char* argumentA )
{
    if( otherA.size() == 0 )
        return;
    if( vecA.size() == 0 )
    {
        vecA = otherA;
        scale( vecA, factorA );
        return;
    }
    if( otherA.size() != vecA.size() )
        ert_raiseError( "%s:\n%s.sizeE (%i) != sizeE (%i)", signatureA, argumentA, otherA.size(), vecA.size() );
    for( int32 i = 0; i < vecA.size(); ++i )
        vecA[i] += factorA * otherA[i];
}

ets_FloatVec& ets_FloatVec::operator+=( const ets_FloatVec& floatVecA )
{
    add( *this, floatVecA, 1.0f, "ets_FloatVec& ets_FloatVec::operator+=( const ets_FloatVec& floatVecA )",
         "floatVecA" );
    return *this;
}
ets_FloatVec& ets_FloatVec::operator-=( const ets_FloatVec& floatVecA )
{
    add( *this, floatVecA, -1.0f, "ets_FloatVec& ets_FloatVec::operator-=( const ets_FloatVec& floatVecA )",
         "floatVecA" );
    return *this;
}
ets_DoubleVec& ets_DoubleVec::operator-=( const ets_DoubleVec& doubleVecA )
{
    add( *this, doubleVecA, -1.0, "ets_DoubleVec& ets_DoubleVec::operator-=( const ets_DoubleVec& doubleVecA )",
         "doubleVecA" );
    return *this;
}

ets_FloatVec& ets_FloatVec::operator*=( float factorA )
{
    scale( *this, factorA );
    return *this;
}
ets_DoubleVec& ets_DoubleVec::operator*=( double factorA )
{
    scale( *this, factorA );
    return *this;
}

float ets_FloatVec::sqrNorm() const
{
    return ebs_dotProduct( data(), data(), size() );
}

void ets_FloatVec::normalize()
{
    const float length = std::sqrt( sqrNorm() );
    if( length != 0 )
        *this *= 1 / length;
}
void ets_DoubleVec::normalize()
{
    const double length = std::sqrt( ebs_dotProduct( data(), data(), size() ) );
    if( length != 0 )
        *this *= 1 / length;
}

ets_FloatVec ets_FloatVec::subVec( int32 sizeA, int32 offsA ) const
{
    const int32 offs = std::clamp( offsA, 0, size() );
    ets_FloatVec vec;
    vec.size( std::clamp( sizeA, 0, size() - offs ) );
    std::copy_n( begin() + offs, vec.size(), vec.begin() );
    return vec;
}

ets_FloatVec ets_floatVecSum( ets_FloatVec vec1A, const ets_FloatVec& vec2A )
{
    return vec1A += vec2A;
}
ets_FloatVec ets_floatVecDiff( ets_FloatVec vec1A, const ets_FloatVec& vec2A )
{
    return vec1A -= vec2A;
}
ets_FloatVec ets_floatVecScaled( ets_FloatVec vecA, float factorA )
{
    return vecA *= factorA;
}
ets_FloatVec ets_floatVecNegated( const ets_FloatVec& vecA )
{
    return ets_floatVecScaled( vecA, -1 );
}
ets_FloatVec ets_floatVecNormalized( ets_FloatVec vecA )
{
    vecA.normalize();
    return vecA;
}
ets_DoubleVec ets_doubleVecScaled( ets_DoubleVec vecA, double factorA )
{
    return vecA *= factorA;
}
ets_DoubleVec ets_doubleVecNegated( const ets_DoubleVec& vecA )
{
    return ets_doubleVecScaled( vecA, -1 );
}
