#include "vin_TileMergeScanTracer.h"

static constexpr const char* evaluateSignature =
    "int32 vin_TileMergeScanInt8Tracer::evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const";

// The tiles of the grid do not overlap.
static void checkSteps( const vin_ImageSize& tileA, int32 xStepA, int32 yStepA, const char* signatureA )
{
    if( tileA.w != xStepA )
        ert_raiseError( "%s: x-tile mismatch( %i vs. %i)\n", signatureA, tileA.w, xStepA );
    if( tileA.h != yStepA )
        ert_raiseError( "%s: y-tile mismatch( %i vs. %i)\n", signatureA, tileA.h, yStepA );
}

[[noreturn]] static void refuseWithoutGrid( const ebs_ClassId& tracerA )
{
    ert_raiseError( "%s:\ntiling has not been initialized", vin_evaluateSignature( tracerA ).text() );
}

template<class NetRef>
static void tileFields( ebs_Fields& f, NetRef& tileNetA, NetRef& mergeNetA, vin_ActivityStage& activityA,
                        ebs_ObjectRef& refGraphA, ebs_ObjectRef& specsA )
{
    f( "tile net =      ", tileNetA );
    f( "merge net =     ", mergeNetA );
    f( "vec map =       ", activityA.vecMap );
    f( "ref graph ref = ", refGraphA );
    f( "specs ref =     ", specsA );
    f( "act index =     ", activityA.actIndex );
    f( "rej thr =       ", activityA.rejThr );
}

// What two tracers make of the result of their networks.
template<class Image>
static int32 judge( const Image& resultA, const vin_ActivityStage& activityA, vlf_WayPoint& wayPointA,
                    const ebs_ClassId& tracerA )
{
    const ebs_ScratchObject<ets_FloatVec> out( *wayPointA.objectStack );
    resultA.copyToVec( *out );
    activityA.evaluate( *out, wayPointA, tracerA );
    return vin_endStage( wayPointA );
}

void vin_TileMergeScanTracer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [&] { tileFields( f, tileNetE, mergeNetE, activityE, refGraphE, specsE ); } );
}

void vin_TileMergeScanTracer::initTiling( const eim_ByteImage& srcA, int32 x0A, int32 y0A, int32 xStepA, int32 yStepA,
                                          int32 xStepsA, int32 yStepsA ) const
{
    const char* const signature = "void vin_TileMergeScanTracer::initTiling( const eim_ByteImage& srcA, int32 x0A, "
                                  "int32 y0A, int32 xStepA, int32 yStepA, int32 xStepsA, int32 yStepsA )";
    const auto& tileNet = tileNetE.object<vin_Net>();
    const auto& mergeNet = mergeNetE.object<vin_Net>();
    checkSteps( tileNet.fArea(), xStepA, yStepA, signature );
    ebs_ObjectStack stack;
    gridE->init( tileNet, mergeNet, srcA, { x0A, y0A }, { xStepsA, yStepsA }, stack, signature );
}

int32 vin_TileMergeScanTracer::evaluate( const eim_ByteImage&, vlf_WayPoint& wayPointA ) const
{
    if( gridE->isEmpty() )
        refuseWithoutGrid( record() );
    ebs_ObjectStack& stack = *wayPointA.objectStack;
    const ebs_ScratchObject<vin_Image> result( stack );
    gridE->merge( mergeNetE.object<vin_Net>(), wayPointA.pos, *result, stack );
    return judge( *result, activityE, wayPointA, record() );
}

static const vin_Int8Net& checked( const vin_NetRef<vin_Int8Net>& netA, const char* nameA, const char* signatureA )
{
    if( !netA.get() )
        ert_raiseError( "%s: %s missing\n", signatureA, nameA );
    return *netA.get();
}

void vin_Int8TileTracer::initTiling( const eim_ByteImage& srcA, int32 x0A, int32 y0A, int32 xStepA, int32 yStepA,
                                     int32 xStepsA, int32 yStepsA ) const
{
    if( !optimizedTilingE )
        return;
    const char* const signature = "void vin_TileMergeScanInt8Tracer::initTiling( const eim_ByteImage& srcA, int32 x0A, "
                                  "int32 y0A, int32 xStepA, int32 yStepA, int32 xStepsA, int32 yStepsA )";
    const vin_Int8Net& tileNet = checked( tileNetE, "tile-net", signature );
    const vin_Int8Net& mergeNet = checked( mergeNetE, "merge-net", signature );
    checkSteps( tileNet.fArea(), xStepA, yStepA, signature );
    ebs_ObjectStack stack;
    gridE->init( tileNet, mergeNet, srcA, { x0A, y0A }, { xStepsA, yStepsA }, stack, signature );
}

void vin_Int8TileTracer::attachSharedData( const ebs_Object& dataA ) const
{
    tileNetE.attach( dataA );
    mergeNetE.attach( dataA );
}
void vin_Int8TileTracer::detachSharedData( const ebs_Object& dataA ) const
{
    tileNetE.detach( dataA );
    mergeNetE.detach( dataA );
}

ets_Float2DVec vin_Int8TileTracer::run( const eim_ByteImage& imageA, const vlf_WayPoint& wayPointA,
                                        vin_Int8Image& resultA ) const
{
    ebs_ObjectStack& stack = *wayPointA.objectStack;
    if( !optimizedTilingE )
    {
        const vin_Int8Net& tileNet = checked( tileNetE, "tile-net", evaluateSignature );
        const vin_Int8Net& mergeNet = checked( mergeNetE, "merge-net", evaluateSignature );
        const vin_ImageSize tile = tileNet.fArea();
        const vin_Offset corner( ebs_round( wayPointA.pos.x ) - tile.w, ebs_round( wayPointA.pos.y ) - tile.h );
        gridE->init( tileNet, mergeNet, imageA, corner, { 1, 1 }, stack, evaluateSignature );
    }
    if( gridE->isEmpty() )
        refuseWithoutGrid( vin_TileMergeScanInt8Tracer::record() );
    return gridE->merge( checked( mergeNetE, "merge-net", evaluateSignature ), wayPointA.pos, resultA, stack );
}

void vin_TileMergeScanInt8Tracer::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f.block(
        [&]
        {
            tileFields( f, tileNetE, mergeNetE, activityE, refGraphE, specsE );
            if( f.text() || version > 100 )
                f( "optimized tiling = ", optimizedTilingE );
        } );
}

int32 vin_TileMergeScanInt8Tracer::evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const
{
    const ebs_ScratchObject<vin_Int8Image> result( *wayPointA.objectStack );
    run( imageA, wayPointA, *result );
    return judge( *result, activityE, wayPointA, record() );
}
