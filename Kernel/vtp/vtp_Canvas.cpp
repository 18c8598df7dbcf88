#include "vtp_Canvas.h"

#include "eim_Clones.h"

EIM_CLONES bool vtp_testDepths( float depthA, float stepA, int32 countA, float* __restrict depthsA,
                                uint8* __restrict isBeforeA )
{
    uint8 any = 0;
    for( int32 i = 0; i < countA; ++i )
    {
        const float depth = depthA + float( i ) * stepA;
        const bool isBefore = depth < depthsA[i];
        depthsA[i] = isBefore ? depth : depthsA[i];
        isBeforeA[i] = isBefore;
        any |= uint8( isBefore );
    }
    return any;
}
