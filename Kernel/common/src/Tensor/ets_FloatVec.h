#pragma once

#include "ebs_ComplexArr.h"
#include "ebs_DoubleArr.h"
#include "ebs_FloatArr.h"

class ets_CompactVec;

// The feature vector of cues, maps and classifiers.
class ets_FloatVec : public ebs_FloatArr
{
    K_OBJECT( ets_FloatVec, ebs_FloatArr )
    ets_FloatVec() = default;
    explicit ets_FloatVec( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override { ebs_FloatArr::fields( f ); }

    using ebs_FloatArr::import;
    void import( const ets_CompactVec& vecA );

    // An empty vector counts as zero; sizes that differ otherwise are an error.
    ets_FloatVec& operator+=( const ets_FloatVec& floatVecA );
    ets_FloatVec& operator-=( const ets_FloatVec& floatVecA );
    ets_FloatVec& operator*=( float factorA );
    float sqrNorm() const;
    void normalize();                                      // a zero vector stays
    ets_FloatVec subVec( int32 sizeA, int32 offsA ) const; // what of these elements exists

protected:
    bool convert( const ebs_Object& objectA );
};

ets_FloatVec ets_floatVecSum( ets_FloatVec vec1A, const ets_FloatVec& vec2A );
ets_FloatVec ets_floatVecDiff( ets_FloatVec vec1A, const ets_FloatVec& vec2A );
ets_FloatVec ets_floatVecScaled( ets_FloatVec vecA, float factorA );
ets_FloatVec ets_floatVecNegated( const ets_FloatVec& vecA );
ets_FloatVec ets_floatVecNormalized( ets_FloatVec vecA );

class ets_DoubleVec : public ebs_DoubleArr
{
    K_OBJECT( ets_DoubleVec, ebs_DoubleArr )
    void fields( ebs_Fields& f ) override { ebs_DoubleArr::fields( f ); }
    ets_DoubleVec& operator-=( const ets_DoubleVec& doubleVecA ); // sizes as above
    ets_DoubleVec& operator*=( double factorA );
    void normalize(); // a zero vector stays

protected:
    bool convert( const ebs_Object& objectA );
};

ets_DoubleVec ets_doubleVecScaled( ets_DoubleVec vecA, double factorA );
ets_DoubleVec ets_doubleVecNegated( const ets_DoubleVec& vecA );

// Responses of wavelets. They become plain vectors by their magnitudes.
class ets_ComplexVec : public ebs_ComplexArr
{
    K_OBJECT( ets_ComplexVec, ebs_ComplexArr )
    void fields( ebs_Fields& f ) override { ebs_ComplexArr::fields( f ); }

protected:
    bool convert( const ebs_Object& objectA )
    {
        ebs_ComplexArr::operator=( objectA );
        return true;
    }
};

class ets_AbsPhaseVec : public ebs_AbsPhaseArr
{
    K_OBJECT( ets_AbsPhaseVec, ebs_AbsPhaseArr )
    void fields( ebs_Fields& f ) override { ebs_AbsPhaseArr::fields( f ); }

protected:
    bool convert( const ebs_Object& objectA )
    {
        ebs_AbsPhaseArr::operator=( objectA );
        return true;
    }
};
