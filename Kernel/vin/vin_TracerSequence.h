#pragma once

#include "ebs_ObjectArr.h"
#include "vin_Stage.h"

// Tracers one after the other, up to the first that rejects the place.
class vin_TracerSequence : public vin_ModelTracer
{
    K_OBJECT( vin_TracerSequence, vlf_Tracer )
    void fields( ebs_Fields& f ) override;
    void free() override;
    vlf_PatchSize sampleSize() const override { return sampleSizeE; }
    int32 evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const override;
    void initTiling( const eim_ByteImage& srcA, int32 x0A, int32 y0A, int32 xStepA, int32 yStepA, int32 xStepsA,
                     int32 yStepsA ) const override;
    void attachSharedData( const ebs_Object& dataA ) const override;
    void detachSharedData( const ebs_Object& dataA ) const override;

private:
    const vlf_Tracer& tracer( int32 indexA ) const { return tracerArrE[indexA].object<vlf_Tracer>(); }
    void attachOwnData() const;

    ebs_ObjectArr tracerArrE;
    vlf_PatchSize sampleSizeE;
    ebs_ObjectRef sharedDataE;
    ebs_Cache<bool> hasOwnDataE; // its tracers have them
};
