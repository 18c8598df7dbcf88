#pragma once

#include "vin_Stage.h"
#include "vin_TileGrid.h"

// Judges the places of a grid by two networks: see vin_TileGrid.h. It leaves them where they are.
class vin_TileMergeScanTracer : public vin_ModelTracer
{
    K_OBJECT( vin_TileMergeScanTracer, vlf_Tracer )
    void fields( ebs_Fields& f ) override;
    int32 evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const override;
    void initTiling( const eim_ByteImage& srcA, int32 x0A, int32 y0A, int32 xStepA, int32 yStepA, int32 xStepsA,
                     int32 yStepsA ) const override;

private:
    ebs_ObjectRef tileNetE;
    ebs_ObjectRef mergeNetE;
    vin_ActivityStage activityE;
    ebs_Cache<vin_TileGrid<vin_Net>> gridE;
};

// What tracers with 8-bit networks share that work like this. They can also look at the tiles around each place when
// it is asked for, and need no grid then.
class vin_Int8TileTracer : public vin_ModelTracer
{
public:
    using vin_ModelTracer::operator=;
    void initTiling( const eim_ByteImage& srcA, int32 x0A, int32 y0A, int32 xStepA, int32 yStepA, int32 xStepsA,
                     int32 yStepsA ) const override;
    void attachSharedData( const ebs_Object& dataA ) const override;
    void detachSharedData( const ebs_Object& dataA ) const override;

protected:
    // Returns the place where the tiles meet that the networks saw.
    ets_Float2DVec run( const eim_ByteImage& imageA, const vlf_WayPoint& wayPointA, vin_Int8Image& resultA ) const;

    vin_NetRef<vin_Int8Net> tileNetE;
    vin_NetRef<vin_Int8Net> mergeNetE;
    bool optimizedTilingE = true; // with a grid

private:
    ebs_Cache<vin_TileGrid<vin_Int8Net>> gridE;
};

class vin_TileMergeScanInt8Tracer : public vin_Int8TileTracer
{
    K_OBJECT( vin_TileMergeScanInt8Tracer, vlf_Tracer )
    void fields( ebs_Fields& f ) override;
    int32 evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const override;

private:
    vin_ActivityStage activityE;
};
