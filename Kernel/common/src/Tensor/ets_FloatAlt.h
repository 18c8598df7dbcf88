#pragma once

#include "ets_FloatMat.h"

class ets_CompactAlt;
class ets_SparseAlt;

// The affine map mat * v + vec in any dimension. An empty vec counts as zero.
class ets_FloatAlt : public ets_VectorMap
{
    K_OBJECT( ets_FloatAlt, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void free() override;
    void import( const ets_SparseAlt& altA );
    void import( const ets_CompactAlt& altA );
    bool operator==( const ebs_Object& objectA ) const override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

    ets_FloatMat mat;
    ets_FloatVec vec;

protected:
    bool convert( const ebs_Object& objectA );
};
