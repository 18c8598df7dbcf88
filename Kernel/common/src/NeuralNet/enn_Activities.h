#pragma once

#include "ebs_Number.h"

#include <algorithm>

// The sums of the products of so many rows and a vector, in whatever order is fast.
constexpr int32 enn_rowsAtOnce = 8;
void enn_products( const float* const* rowsA, int32 rowCountA, const float* vecA, int32 sizeA, float* productsA );

// What nodes with the same inputs answer. weightsA and thresholdA tell those of a node by its index.
template<class Weights, class Threshold>
void enn_activities( const float* inA, int32 inNodesA, int32 outNodesA, const Weights& weightsA,
                     const Threshold& thresholdA, float* activitiesA )
{
    for( int32 first = 0; first < outNodesA; first += enn_rowsAtOnce )
    {
        const int32 count = std::min( enn_rowsAtOnce, outNodesA - first );
        const float* rows[enn_rowsAtOnce];
        for( int32 i = 0; i < count; ++i )
            rows[i] = weightsA( first + i );
        enn_products( rows, count, inA, inNodesA, activitiesA + first );
        for( int32 i = first; i < first + count; ++i )
            activitiesA[i] = fastFermi( activitiesA[i] - thresholdA( i ) );
    }
}
