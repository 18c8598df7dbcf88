#include "vtr_ScalarFilter.h"

#include "ebs_Fields.h"

#include <cfloat>

void vtr_KalmanScalarFilter::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "p init = ", pInitE );
    f( "q =      ", qE );
    f( "r =      ", rE );
}

void vtr_KalmanScalarFilter::reset()
{
    stateE->time = -FLT_MAX;
}

float vtr_KalmanScalarFilter::process( double timeA, float valueA, float noiseA )
{
    State& state = *stateE;
    if( state.time < 0 )
    {
        state = { timeA, valueA, 0, pInitE };
        return valueA;
    }
    const float passed = float( timeA - state.time );
    const float expected = state.value + passed * state.rate;
    const Covariance& last = state.p;
    // The covariance of before does not count.
    const Covariance p( float( ( last.x + qE.x ) + 2.0 * passed * last.z + passed * passed * last.y ), last.y + qE.y,
                        qE.z + passed * last.y );
    const float variance = p.x + noiseA * rE;
    const float factor = variance > 0 ? 1 / variance : 0;
    const float valueGain = factor * p.x, rateGain = factor * p.z;
    const float error = valueA - expected;
    state = { timeA,
              expected + valueGain * error,
              state.rate + rateGain * error,
              { ( 1 - valueGain ) * p.x, p.y - rateGain * p.z, ( 1 - valueGain ) * p.z } };
    return state.value;
}

float vtr_KalmanScalarFilter::predict( double timeA ) const
{
    return float( stateE->value + ( timeA - stateE->time ) * stateE->rate );
}
