#pragma once

#include "ebs_IntArr.h"
#include "vin_TileMergeScanTracer.h"

#include <array>

// Reads results as heat maps: each row says how likely something is at places from -1 to 1. What it means is the mean
// place, which a constant mass at 0 holds there while there is little to see. All the mass is the activity.
struct vin_HeatMapStage
{
    // Judges the way point and gives the mean of each row. Where there is none it rejects the place: see
    // vin_ActivityStage.
    template<class Image>
    bool evaluate( const Image& resultA, ets_FloatVec& meansA, vlf_WayPoint& wayPointA,
                   const ebs_ClassId& tracerA ) const;

    float oneAct = 1; // of the training
    float zeroAct = 0;
    float groundAct = 0.1f;
    float wpaScl = 1;  // what a mass of 1 adds to the activity
    ets_FloatVec diag; // the scale and the offset of each row; without them the means stay
    ets_FloatVec offs;
    float rejThr = 0;
};

// Lets one network look at what is around the way point.
class vin_HmsTracer : public vlf_Tracer
{
    K_OBJECT( vin_HmsTracer, vlf_Tracer )
    void fields( ebs_Fields& f ) override;
    int32 evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const override;
    void attachSharedData( const ebs_Object& dataA ) const override { netE.attach( dataA ); }
    void detachSharedData( const ebs_Object& dataA ) const override { netE.detach( dataA ); }

private:
    bool warpInputE = false; // as in vin_NetTracer
    vin_NetRef<ebs_Object> netE;
    vin_HeatMapStage stageE;
    ebs_ObjectRef refGraphE; // only stored
    ebs_ObjectRef specsE;
    ebs_IntArr netRowIdxArrE; // the rows that tell x, y, log scale, roll, pan and tilt; -1 for none
};

// Merges the tiles around it: see vin_TileGrid.h. The rows have the same order, as far as there are any.
class vin_HmsTileMergeScanInt8Tracer : public vin_Int8TileTracer
{
    K_OBJECT( vin_HmsTileMergeScanInt8Tracer, vlf_Tracer )
    void fields( ebs_Fields& f ) override;
    void getRefGraph( egp_SpatialGraph& graphA ) const override;
    void getSpecs( vlf_Specs& specsA ) const override { specsA = specsE.object<vlf_Specs>(); }
    int32 evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const override;

private:
    vin_HeatMapStage stageE;
};
