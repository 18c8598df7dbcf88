#include "vtp_Canvas.h"

#include "ert_Clones.h"

ERT_CLONES int32 vtp_testDepths( float depthA, float stepA, int32 countA, float* __restrict depthsA,
                                 int32* __restrict isBeforeA )
{
    int32 count = 0;
    for( int32 i = 0; i < countA; ++i )
    {
        const float depth = depthA + float( i ) * stepA;
        const bool isBefore = depth < depthsA[i];
        depthsA[i] = isBefore ? depth : depthsA[i];
        isBeforeA[i] = isBefore;
        count += isBefore;
    }
    return count;
}
