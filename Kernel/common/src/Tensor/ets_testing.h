#pragma once

#include "ebs_Random.h"
#include "ebs_testing.h"
#include "ets_Float3DVec.h"
#include "ets_FloatMat.h"
#include "ets_VectorMap.h"

#include <vector>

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

inline ets_FloatMat randomMat( int32 widthA, int32 heightA, double seedA = 0.3 )
{
    ets_FloatMat mat( widthA, heightA );
    for( ets_FloatVec& row : mat )
        for( float& element : row )
            element = float( seedA = ebs_randomDouble( seedA ) ) - 0.5f;
    return mat;
}

using Values = std::vector<float>;

inline ets_FloatVec vecOf( const Values& valuesA )
{
    ets_FloatVec vec;
    for( const float value : valuesA )
        vec.append( value );
    return vec;
}

// What a map, told by its text, makes of a vector. The result takes the place of the input.
inline Values mapped( const std::string& mapA, const Values& valuesA )
{
    const ebs_ObjectRef map = ebs_testing::objectOf( mapA );
    ets_FloatVec vec = vecOf( valuesA );
    map.object<ets_VectorMap>().map( vec, vec );
    return Values( vec.begin(), vec.end() );
}

} // namespace ets_testing
