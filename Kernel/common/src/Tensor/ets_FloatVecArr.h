#pragma once

#include "ets_FloatVec.h"
#include "ets_VectorMap.h"

// Rows of numbers: lists of feature vectors, and the matrices that derive from them.
class ets_FloatVecArr : public ets_VectorMap, public ert_TmplArr<ets_FloatVec>
{
    K_OBJECT( ets_FloatVecArr, ets_VectorMap )
    ets_FloatVecArr() = default;
    explicit ets_FloatVecArr( int32 sizeA ) { size( sizeA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
    bool operator==( const ebs_Object& objectA ) const override; // row by row, nearly
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override; // fails; matrices map
};

class ets_DoubleVecArr : public ebs_Object, public ert_TmplArr<ets_DoubleVec>
{
    K_OBJECT( ets_DoubleVecArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
    bool operator==( const ebs_Object& objectA ) const override; // as above
};
