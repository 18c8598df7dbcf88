#pragma once

#include "ebs_Complex.h"
#include "ebs_Number.h"

inline ebs_Phase egc_phase( double radiansA )
{
    return ebs_Phase( ebs_round( radiansA * ( 32768 / M_PI ) ) );
}

inline float egc_radians( ebs_Phase phaseA ) // from half a turn back to just below half a turn
{
    return float( int16( phaseA.angle ) * ( M_PI / 32768 ) );
}

inline int32 egc_log2( int32 valueA ) // of 1 and more, without the fraction
{
    return 31 - __builtin_clz( uint32( valueA ) );
}

// For a transform of a picture by many wavelets: raises when it takes more than 256 MB. Data tell the number of
// wavelets without holding any.
inline void egc_checkTrafo( int64 bytesA )
{
    if( bytesA > 256 << 20 )
        ert_raiseError( "a Gabor transform of %lli bytes is too large", bytesA );
}

inline int32 egc_wrap( int32 positionA, int32 sizeA ) // images continue on their opposite side
{
    const int32 rest = positionA % sizeA;
    return rest < 0 ? rest + sizeA : rest;
}

// The mean of similarities, which simA gives by their index. Those below the threshold count as 0.
template<class Sim>
float egc_thresholdMean( int32 countA, float thresholdA, const Sim& simA )
{
    float sum = 0;
    for( int32 i = 0; i < countA; ++i )
    {
        const float sim = simA( i );
        if( sim >= thresholdA )
            sum += sim;
    }
    return countA > 0 ? sum / float( countA ) : 0;
}
