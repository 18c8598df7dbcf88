/*
 * Maps a vector to a range of itself, or into a sub space by adding a shift alone, without a
 * projection.
 */
#include "vqc_VectorMap.h"

void vqc_SubVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = inVecA.subVec( sizeE == -1 ? inVecA.size() : sizeE, offsE );
}

void vqc_PrjVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    if( !intoSubSpaceE )
    {
        vop_PrjVecMap::map( inVecA, outVecA );
        return;
    }
    outVecA = inVecA;
    if( !subSpaceE )
        outVecA.fill( 0 );
    outVecA += adjVecE;
}
