#pragma once

#include "ebs_ObjectArr.h"
#include "ets_FloatMat.h"

// The sum of the rows of a matrix, each times its product with the vector: with orthonormal rows, what of the vector
// lies in their space.
class vfs_Projector : public ets_VectorMap
{
    K_OBJECT( vfs_Projector, ets_VectorMap )
    vfs_Projector() = default;
    explicit vfs_Projector( const ebs_Object& objectA ) { *this = objectA; } // also the matrix alone
    void fields( ebs_Fields& f ) override;
    void free() override { altE.free(); }
    void import( const ets_FloatMat& matA ) { altE = matA; }
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

protected:
    bool convert( const ebs_Object& objectA ) { return ebs_import<ets_FloatMat>( *this, objectA ); }

private:
    ets_FloatMat altE;
};

// The same for single directions, each with a factor of its own. What lies outside of their space may be kept too, or
// be all that is kept.
class vfs_LdpMap : public ets_VectorMap
{
    K_OBJECT( vfs_LdpMap, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

private:
    int32 inDim() const; // of the vectors that it maps

    ebs_ObjectArr vecArrE;       // of ets_FloatVec and ets_CompactVec
    ebs_FloatArr diagArrE;       // the factors; none stand for 1
    bool complementaryE = false; // the vector without the projection
    ets_FloatVec vecE;           // added to the result
    bool bijectiveE = false;     // the projection and the rest
};
