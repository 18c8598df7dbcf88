#pragma once

#include "ebs_IntArr.h"
#include "ebs_ObjectArr.h"
#include "ets_Codes.h"
#include "ets_FloatVec.h"
#include "ets_VectorMap.h"

// A vector of signed codes of 2 to 16 bits with one factor, packed into 16-bit words from the lowest bit up. Products
// are computed from the codes, without an expanded copy.
class ets_CompactVec : public ebs_Object
{
    K_OBJECT( ets_CompactVec )
    ets_CompactVec() = default;
    ets_CompactVec( const ets_FloatVec& vecA, int32 bitsA ) { create( vecA, bitsA ); }
    void fields( ebs_Fields& f ) override;
    void free() override;
    bool operator==( const ebs_Object& objectA ) const override;

    int32 size() const { return sizeE; }
    int32 bits() const { return bitsE; }
    void create( const ets_FloatVec& vecA, int32 bitsA );
    void toFloatVec( ets_FloatVec& vecA ) const;
    float operator*( const ets_CompactVec& vecA ) const;
    float dot( const float* vecA ) const; // with size() numbers

protected:
    bool convert( const ebs_Object& objectA );

private:
    ets_Codes codes() const { return { dataArrE.data(), sizeE, bitsE }; }

    int32 sizeE = 0;
    int32 bitsE = 8;
    float bwdFactorE = 0; // a value is its code, shifted to the top of 16 bits, times this
    ebs_ShortArr dataArrE;
};

// A matrix of compact rows, each of which stands at a column of its own among zeros.
class ets_CompactMat : public ets_VectorMap
{
    K_OBJECT( ets_CompactMat, ets_VectorMap )
    void fields( ebs_Fields& f ) override;

    int32 width() const { return widthE; }
    int32 height() const { return heightE; }
    const ets_CompactVec& row( int32 indexA ) const { return *rows()[indexA]; }
    int32 offs( int32 indexA ) const { return offsArrE[indexA]; }
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    using Rows = ert_TmplArr<const ets_CompactVec*>;
    const Rows& rows() const;

    int32 widthE = 0;
    int32 heightE = 0;
    ebs_ObjectArr vecArrE;
    ebs_IntArr offsArrE;
    ebs_Cache<Rows> rowsE;
};

// The affine map mat * v + vec. An empty vec counts as zero.
class ets_CompactAlt : public ets_VectorMap
{
    K_OBJECT( ets_CompactAlt, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

    ets_CompactMat mat;
    ets_FloatVec vec;
};
