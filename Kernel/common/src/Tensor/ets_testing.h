#pragma once

#include "ebs_testing.h"
#include "ets_Float3DVec.h"
#include "ets_FloatMat.h"

// What tests of vectors and matrices share.
namespace ets_testing
{

inline void expectNear( const ets_Float3DVec& vecA, const ets_Float3DVec& expectedA, double toleranceA = 1e-3 )
{
    EXPECT_LT( ets_float3DVecDiff( vecA, expectedA ).norm(), toleranceA )
        << vecA.x << " " << vecA.y << " " << vecA.z << " instead of " << expectedA.x << " " << expectedA.y << " "
        << expectedA.z;
}

inline float largestDifference( const ets_FloatMat& mat1A, const ets_FloatMat& mat2A )
{
    float largest = 0;
    for( const ets_FloatVec& row : ets_floatMatDiff( mat1A, mat2A ) )
        largest = std::max( { largest, row.max(), -row.min() } );
    return largest;
}

} // namespace ets_testing
