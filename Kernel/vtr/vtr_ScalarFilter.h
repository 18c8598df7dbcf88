#pragma once

#include "ebs_Object.h"
#include "ets_Float3DVec.h"

// Smooths a value that is measured again and again. Times are in seconds.
class vtr_ScalarFilter : public ebs_Object
{
    K_OBJECT( vtr_ScalarFilter )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtr_ScalarFilter>( &objectA ); }

    void reset() override = 0; // the next value is taken as it comes
    virtual float process( double timeA, float valueA ) = 0;
    // The last argument tells how noisy the value is, against the others.
    virtual float process( double timeA, float valueA, float ) { return process( timeA, valueA ); }
    virtual float predict( double timeA ) const = 0;
};

// Estimates the value and how fast it changes, which is taken for constant.
class vtr_KalmanScalarFilter : public vtr_ScalarFilter
{
    K_OBJECT( vtr_KalmanScalarFilter, vtr_ScalarFilter )
    void fields( ebs_Fields& f ) override;

    void reset() override;
    float process( double timeA, float valueA ) override { return process( timeA, valueA, 1 ); }
    float process( double timeA, float valueA, float noiseA ) override;
    float predict( double timeA ) const override;

private:
    // Variances of the value (x) and its rate (y), and their covariance (z).
    using Covariance = ets_Float3DVec;
    struct State
    {
        double time = 0; // before 0 there is no value yet
        float value = 0;
        float rate = 0;
        Covariance p;
    };

    Covariance pInitE; // of the first value
    Covariance qE;     // is added from value to value
    float rE = 0;      // the variance of what is measured
    ebs_Cache<State> stateE;
};
