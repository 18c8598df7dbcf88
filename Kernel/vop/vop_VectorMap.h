#pragma once

#include "ebs_ObjectArr.h"
#include "ets_FloatVec.h"
#include "ets_VectorMap.h"

// What models make of feature vectors before they compare or classify them. Vectors that a map cannot take are refused.

class vop_IdentityVecMap : public ets_VectorMap
{
    K_OBJECT( vop_IdentityVecMap, ets_VectorMap )
    void fields( ebs_Fields& ) override {}
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override { outVecA = inVecA; }
};

class vop_AddVecMap : public ets_VectorMap
{
    K_OBJECT( vop_AddVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    ets_FloatVec vecE;
};

class vop_ScaleVecMap : public ets_VectorMap
{
    K_OBJECT( vop_ScaleVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    float factorE = 1;
};

// Scales vectors to length 1; one that is next to zero stays.
class vop_L2NormVecMap : public ets_VectorMap
{
    K_OBJECT( vop_L2NormVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;
};

// Some elements in a row.
class vop_SubVecMap : public ets_VectorMap
{
    K_OBJECT( vop_SubVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

protected:
    int32 offsE = 0;
    int32 sizeE = -1; // -1: up to the end
};

// All products of up to two elements: 1, a, aa, ab, b, bb.
class vop_SquVecMap : public ets_VectorMap
{
    K_OBJECT( vop_SquVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;
};

// The same for up to three: 1, a, aa, aaa, aab, ab, abb, b, bb, bbb.
class vop_CubVecMap : public ets_VectorMap
{
    K_OBJECT( vop_CubVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;
};

// The means of elements that stand so far apart, each in one pair.
class vop_PairAvgVecMap : public ets_VectorMap
{
    K_OBJECT( vop_PairAvgVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    float average( float aA, float bA ) const;

    int32 offsE = -1;     // -1: half the vector
    bool phsAvgE = false; // whether they are angles in radians
};

// Where a vector lies in a sub space, whose orthonormal axes are the rows of a matrix; or what of it lies outside.
class vop_PrjVecMap : public ets_VectorMap
{
    K_OBJECT( vop_PrjVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

protected:
    ebs_ObjectRef subSpaceE; // an ets_FloatMat or ets_CompactMat
    bool intoSubSpaceE = true;
    ets_FloatVec adjVecE; // added to the result
};

// The spectrum of a vector that is a square picture: the magnitudes of the frequencies from f min up to f max, in
// radians per pixel.
class vop_Fd2AbsVecMap : public ets_VectorMap
{
    K_OBJECT( vop_Fd2AbsVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    int32 widthE = -1; // -1: the root of the vector's size
    float fMinE = 0;
    float fMaxE = 3.1415927f;
};

// The base of the maps that are made of others.
class vop_VecMapArr : public ets_VectorMap
{
public:
    using ets_VectorMap::operator=;

protected:
    void mapFields( ebs_Fields& f ); // with their version

    ebs_ObjectArr vecMapArrE;
};

class vop_VecMapArrChnVecMap : public vop_VecMapArr // one after the other
{
    K_OBJECT( vop_VecMapArrChnVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override { mapFields( f ); }
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;
};

class vop_VecMapPrlArrVecMap : public vop_VecMapArr // all on the same vector, the results side by side
{
    K_OBJECT( vop_VecMapPrlArrVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override { mapFields( f ); }
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;
};
