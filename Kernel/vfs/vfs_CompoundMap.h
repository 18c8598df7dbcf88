#pragma once

#include "ebs_IntArr.h"
#include "ebs_ObjectArr.h"
#include "ets_FloatVecArr.h"

// Vector maps that are made of others.

// The results of two maps, each of a range of the vector, one behind the other.
class vfs_SplitMap : public ets_VectorMap
{
    K_OBJECT( vfs_SplitMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    int32 offs1E = 0;
    int32 size1E = 0;
    int32 offs2E = 0;
    int32 size2E = 0;
    ebs_ObjectRef map1E; // both may be missing
    ebs_ObjectRef map2E;
    ebs_Cache<int32> outSizeE; // of the last result
};

// The same for any number of ranges, which cover the vector in their order.
class vfs_LocalMapArr : public ets_VectorMap
{
    K_OBJECT( vfs_LocalMapArr, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void free() override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    ebs_IntArr sizeArrE;
    ebs_ObjectArr mapArrE; // a range without a map gives nothing
    ebs_Cache<int32> outSizeE;
};

// The mean of two maps, Q and R, with the weight that a scalar map gives to Q.
class vfs_BiMap : public ets_VectorMap
{
    K_OBJECT( vfs_BiMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void free() override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    ebs_ObjectRef scalarMapE;
    ebs_ObjectRef mapQE;
    ebs_ObjectRef mapRE;
    ebs_ObjectRef weightPreMapE; // these may be missing: what the scalar map gets
    ebs_ObjectRef mainPreMapE;   // and what Q and R get
};

// Many maps, each with a prototype: the more alike the vector and the prototype, the more its result counts.
class vfs_KernelMap : public ets_VectorMap
{
    K_OBJECT( vfs_KernelMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void free() override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    ebs_FloatArr weights( const ets_FloatVec& inVecA ) const; // of the maps

    ets_FloatVecArr vecArrE;  // the prototypes
    ebs_ObjectArr kernelArrE; // how they are compared; the last one serves all further ones
    ebs_ObjectArr mapArrE;
    bool sphericE = false;       // all results have length 1
    bool additiveE = true;       // they are added; else they stand one behind the other
    ebs_ObjectRef mainPreMapE;   // what the maps get; this and all below may be missing
    ebs_ObjectRef weightPreMapE; // what the kernels get
    ebs_ObjectRef fixedMapE;     // one more map, whose weight does not depend on the vector
    float fixedWeightE = 1;
    float bypassWeightE = 0; // of what the maps get
};
