#pragma once

#include "vin_NetRef.h"
#include "vin_Stage.h"

// Lets one network look at what is around the way point and tell where the landmark is, how large the face is and how
// it is turned. Steps beyond a limit are made, but the place is rejected.
class vin_NetTracer : public vin_ModelTracer
{
    K_OBJECT( vin_NetTracer, vlf_Tracer )
    void fields( ebs_Fields& f ) override;
    void free() override { netE.release(); }
    vlf_PatchSize sampleSize() const override;
    void specs( const vlf_Specs& specsA ) override { specsE = ebs_ObjectRef( specsA ); }
    void refGraph( const egp_SpatialGraph& graphA ) override;
    int32 evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const override;
    void attachSharedData( const ebs_Object& dataA ) const override { netE.attach( dataA ); }
    void detachSharedData( const ebs_Object& dataA ) const override { netE.detach( dataA ); }

private:
    bool warpInputE = false; // the network sees upright faces of one size, and tells what is left of roll and scale
    vin_NetRef<ebs_Object> netE;

    // Which results are used: -1 for none. Limits below 0 are none.
    vin_ActivityStage activityE{ {}, -1, -1 };
    int32 xIndexE = -1;
    int32 yIndexE = -1;
    int32 lScaleIndexE = -1;
    int32 rollIndexE = -1;
    int32 tiltIndexE = -1;
    int32 panIndexE = -1;
    float transLimitE = -1;
    float lScaleLimitE = -1;
    float rollLimitE = -1;
    int32 cosRollIndexE = -1;
    float cosRollLimitE = -1; // the least cosine
};
