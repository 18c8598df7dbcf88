#pragma once

#include "ets_FloatVec.h"
#include "vlf_Tracer.h"

// What the stages of tracers and features have in common. An opinion is that on a way point or on a patch.

// Adds to the activity and decides by what it is then. Returns how far that is above the threshold.
template<class Opinion>
float vin_judge( float activityA, float rejThrA, Opinion& opinionA )
{
    opinionA.activity += activityA;
    const float margin = opinionA.activity - rejThrA;
    opinionA.status = margin > 0 ? 0 : -1;
    return margin;
}

// How sure that makes: more than 1 above the threshold, else 0 to 1.
inline float vin_confidence( float marginA )
{
    const double margin = marginA;
    return float( marginA > 0 ? margin + 1 : 1 / ( 1 - margin ) );
}

// Ends the stage of a tracer and returns its result.
inline int32 vin_endStage( vlf_WayPoint& wayPointA )
{
    wayPointA.stage += wayPointA.status == 0;
    return wayPointA.status;
}

// Whether results can be used. What is no number would pass every limit.
inline bool vin_isFinite( const ets_FloatVec& vecA )
{
    return std::all_of( vecA.begin(), vecA.end(), []( float valueA ) { return std::isfinite( valueA ); } );
}

ebs_String vin_evaluateSignature( const ebs_ClassId& tracerA ); // for messages

// A result that a model asks for. The error tells which tracer this is.
float vin_output( const ets_FloatVec& outA, int32 indexA, const ebs_ClassId& tracerA );

// The stage that decides by one result of the networks.
struct vin_ActivityStage
{
    // Maps the results, too. Where they are no numbers it rejects the place, and nothing else may be done with them.
    bool evaluate( ets_FloatVec& outA, vlf_WayPoint& wayPointA, const ebs_ClassId& tracerA ) const;

    ebs_ObjectRef vecMap; // an ets_VectorMap, or none
    int32 actIndex = -1;  // decides nothing
    float rejThr = 0;
};

// A tracer that knows the face for which it was made.
class vin_ModelTracer : public vlf_Tracer
{
public:
    using vlf_Tracer::operator=;
    void getRefGraph( egp_SpatialGraph& graphA ) const override;
    void getSpecs( vlf_Specs& specsA ) const override;

protected:
    ebs_ObjectRef refGraphE;
    ebs_ObjectRef specsE;
};
