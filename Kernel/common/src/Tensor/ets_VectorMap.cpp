#include "ets_VectorMap.h"

#include "ets_FloatVec.h"

ets_FloatVec ets_VectorMap::map( const ets_FloatVec& inVecA ) const
{
    ets_FloatVec outVec;
    map( inVecA, outVec );
    return outVec;
}
