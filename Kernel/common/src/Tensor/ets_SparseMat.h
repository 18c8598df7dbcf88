#pragma once

#include "ebs_IntArr.h"
#include "ets_FloatAlt.h"

class ets_CompactMat;

// A matrix of mostly zeros: each row keeps the run of values between its first and its last significant one.
class ets_SparseMat : public ets_VectorMap
{
    K_OBJECT( ets_SparseMat, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void free() override { size( 0, 0 ); }

    int32 width() const { return widthE; }
    int32 height() const { return heightE; }
    void size( int32 widthA, int32 heightA ); // becomes zero
    void row( int32 indexA, const ets_FloatVec& vecA );
    ets_FloatVec row( int32 indexA ) const;
    void import( const ets_FloatMat& matA );
    void import( const ets_CompactMat& matA );
    void toFloatMat( ets_FloatMat& matA ) const;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    int32 widthE = 0;
    int32 heightE = 0;
    ets_FloatVecArr vecArrE;
    ebs_IntArr offsArrE; // the column where each run begins
};

// The affine map mat * v + vec. An empty vec counts as zero.
class ets_SparseAlt : public ets_VectorMap
{
    K_OBJECT( ets_SparseAlt, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void free() override;
    void import( const ets_FloatAlt& altA );
    void toFloatAlt( ets_FloatAlt& altA ) const;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

    ets_SparseMat mat;
    ets_FloatVec vec;

protected:
    bool convert( const ebs_Object& objectA );
};
