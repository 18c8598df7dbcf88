#pragma once

#include "ets_FloatVec.h"
#include "ets_VectorMap.h"

// The simple steps between a patch of a face and its feature vector. Compound maps are in vfs_CompoundMap.h.

class vfs_IdentityMap : public ets_VectorMap
{
    K_OBJECT( vfs_IdentityMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override { outVecA = inVecA; }
};

class vfs_TransVecMap : public ets_VectorMap
{
    K_OBJECT( vfs_TransVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    ets_FloatVec vecE; // is added
};

// Some elements in a row.
class vfs_SubVecMap : public ets_VectorMap
{
    K_OBJECT( vfs_SubVecMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    int32 offsetE = 0;
    int32 sizeE = -1; // -1: up to the end
};

// The hyperspherical coordinates of a vector: its angles, of which the last one goes all the way round, and its length.
// Or back from there.
class vfs_PolarMap : public ets_VectorMap
{
    K_OBJECT( vfs_PolarMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    bool toPolarE = true;
};
