#pragma once

#include "ebs_DotProduct.h"
#include "ebs_Number.h"

#include <algorithm>

// What nodes with the same inputs answer. weightsA and thresholdA tell those of a node by its index.
template<class Weights, class Threshold>
void enn_activities( const float* inA, int32 inNodesA, int32 outNodesA, const Weights& weightsA,
                     const Threshold& thresholdA, float* activitiesA )
{
    constexpr int32 most = 8; // rows that are multiplied at once
    for( int32 first = 0; first < outNodesA; first += most )
    {
        const int32 count = std::min( most, outNodesA - first );
        const float* rows[most];
        for( int32 i = 0; i < count; ++i )
            rows[i] = weightsA( first + i );
        ebs_fastDotProducts( rows, count, inA, inNodesA, activitiesA + first );
        for( int32 i = first; i < first + count; ++i )
            activitiesA[i] = fastFermi( activitiesA[i] - thresholdA( i ) );
    }
}
