#include "ets_VectorMap.h"

#include "ets_FloatVec.h"

ets_FloatVec ets_VectorMap::map( const ets_FloatVec& inVecA ) const
{
    ets_FloatVec outVec;
    map( inVecA, outVec );
    return outVec;
}

void ets_VectorMap2D::applyRow( int32 yA, int32 countA, ets_Float2DVec* outA ) const
{
    for( int32 x = 0; x < countA; ++x )
        outA[x] = apply( { float( x ), float( yA ) } );
}
