/*
 * Turns heat maps from a network into corrections of a way point. Each row of the result image
 * stands for one output, and its mean place, weighted by activity, is the value.
 * vin_HeatMapStage::evaluate() computes these means and updates activity, status and confidence;
 * correct() then writes them to position, scale and angles. Both tracers follow this path but
 * differ in how they get the image and assign its rows. Means and the 8-bit result live on the
 * object stack of the way point.
 */
#include "vin_HmsTracer.h"

#include "egp_SpatialGraph.h"

static float stepOf( const vin_Image& )
{
    return 1;
}
// An 8-bit number counts in steps of two to the power of the exponent: -7 gives 0.0078125.
static double stepOf( const vin_Int8Image& imageA )
{
    return std::ldexp( 1.0, imageA.exp() );
}

// False means that numbers were not finite and there is nothing to correct with. A way point below
// the threshold still gives true, with status -1 and usable means.
template<class Image>
bool vin_HeatMapStage::evaluate( const Image& resultA, ets_FloatVec& meansA, vlf_WayPoint& wayPointA,
                                 const ebs_ClassId& tracerA ) const
{
    const int32 rows = resultA.height(), columns = resultA.width();
    // Empty corrections are left out and longer ones are fine, but shorter ones would be read past
    // their end.
    for( const ets_FloatVec* const corrections : { &diag, &offs } )
        if( corrections->size() > 0 && corrections->size() < rows )
            ert_raiseError( "%s:\n%i rows, but corrections for %i", vin_evaluateSignature( tracerA ).text(), rows,
                            corrections->size() );
    const auto step = stepOf( resultA );
    // Places run from -1 to 1, so five columns are 0.5 apart. A single column has place 0, and the
    // maximum avoids a division by zero.
    const double placeStep = 2.0 / std::max( columns - 1, 1 );
    double allMass = 0;
    meansA.size( rows );
    for( int32 y = 0; y < rows; ++y )
    {
        const auto* const row = resultA.row( y );
        // Mass that starts at groundAct draws weak rows to the middle: with 1 there and activity 3
        // at place 1 alone, the mean is 3 / 4.
        double mass = groundAct, sum = 0, place = columns > 1 ? -1 : 0;
        for( int32 x = 0; x < columns; ++x, place += placeStep )
        {
            // The order of arguments matters: std::max returns the first one if it is NaN, so that
            // a NaN reaches the check below. Swapped, it would become 0.
            const double activity = std::max<double>( row[x] * step - zeroAct, 0 );
            sum += activity * place;
            mass += activity;
        }
        // With groundAct 0, a row without activity has sum 0 as well and so yields the middle.
        meansA[y] = float( mass > 0 ? sum / mass : sum );
        // Factor first, then offset, so the offset itself is not scaled.
        if( diag.size() )
            meansA[y] *= diag[y];
        if( offs.size() )
            meansA[y] += offs[y];
        allMass += mass;
    }

    const auto activity = float( wayPointA.activity + allMass * wpaScl );
    // Tested before anything is stored, so a failure changes only the status.
    if( !std::isfinite( activity ) || !vin_isFinite( meansA ) )
    {
        wayPointA.status = -1;
        return false;
    }
    wayPointA.activity = activity;
    wayPointA.status = activity > rejThr ? 0 : -1;
    // Activity 3 with threshold 2 adds 1.5. A threshold of 0 or less cannot divide and adds 1.
    wayPointA.confidence += rejThr > 0 ? activity / rejThr : 1;
    return true;
}

// The rows are those of x, y, log scale, roll, pan and tilt. The first two tell the way from the middle of what the
// network saw.
static void correct( const ets_FloatVec& meansA, const std::array<int32, 6>& rowsA, bool addsA,
                     const ets_Float2DVec& middleA, vlf_WayPoint& wayPointA, const ebs_ClassId& tracerA )
{
    // Row -1 leaves the value as it is. Otherwise the output is added to the base: the middle for
    // x and y, the old value or 0 for scale and roll, 0 for pan and tilt.
    const auto set = [&]( int32 indexA, float& valueA, float baseA )
    {
        const int32 row = rowsA[indexA];
        if( row != -1 )
            valueA = baseA + vin_output( meansA, row, tracerA );
    };
    set( 0, wayPointA.pos.x, middleA.x );
    set( 1, wayPointA.pos.y, middleA.y );
    set( 2, wayPointA.lScale, addsA ? wayPointA.lScale : 0 );
    set( 3, wayPointA.roll, addsA ? wayPointA.roll : 0 );
    set( 4, wayPointA.pan, 0 );
    set( 5, wayPointA.tilt, 0 );
}

void vin_HmsTracer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "warp input =      ", warpInputE );
            f( "net =             ", netE );
            f( "one act =         ", stageE.oneAct );
            f( "zero act =        ", stageE.zeroAct );
            f( "ground act =      ", stageE.groundAct );
            f( "wpa scl =         ", stageE.wpaScl );
            f( "ref graph ref =   ", refGraphE );
            f( "specs ref =       ", specsE );
            f( "diag =            ", stageE.diag );
            f( "offs =            ", stageE.offs );
            f( "net row idx arr = ", netRowIdxArrE );
            f( "rej thr =         ", stageE.rejThr );
        } );
}

int32 vin_HmsTracer::evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const
{
    const ebs_ScratchObject<ets_FloatVec> means( *wayPointA.objectStack );
    bool isUsable = false;
    // The function passed in is generic because the network may deliver floats or 8-bit numbers.
    // It has to use the result on the spot and leaves only means and isUsable behind.
    const ets_Float2DVec middle = vin_runAround(
        wayPointA, warpInputE, imageA, netE, record(),
        [&]( const auto& resultA ) { isUsable = stageE.evaluate( resultA, *means, wayPointA, record() ); } );
    if( !isUsable )
        return wayPointA.status;
    // Values for which netRowIdxArrE has no entry keep -1 and stay untouched; entries beyond the
    // sixth are ignored.
    std::array<int32, 6> rows = { -1, -1, -1, -1, -1, -1 };
    std::copy_n( netRowIdxArrE.begin(), std::min( netRowIdxArrE.size(), int32( rows.size() ) ), rows.begin() );
    // With a warped input, scale and roll are relative to those of the way point; otherwise they
    // replace them.
    correct( *means, rows, warpInputE, middle, wayPointA, record() );
    return vin_endStage( wayPointA );
}

void vin_HmsTileMergeScanInt8Tracer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "tile net =         ", tileNetE );
            f( "merge net =        ", mergeNetE );
            f( "ref graph ref =    ", refGraphE );
            f( "specs ref =        ", specsE );
            f( "rej thr =          ", stageE.rejThr );
            f( "optimized tiling = ", optimizedTilingE );
            f( "one act =          ", stageE.oneAct );
            f( "zero act =         ", stageE.zeroAct );
            f( "ground act =       ", stageE.groundAct );
            f( "wpa scl =          ", stageE.wpaScl );
            f( "diag =             ", stageE.diag );
            f( "offs =             ", stageE.offs );
        } );
}

void vin_HmsTileMergeScanInt8Tracer::getRefGraph( egp_SpatialGraph& graphA ) const
{
    graphA = refGraphE.object<egp_SpatialGraph>();
}

int32 vin_HmsTileMergeScanInt8Tracer::evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const
{
    ebs_ObjectStack& stack = *wayPointA.objectStack;
    const ebs_ScratchObject<vin_Int8Image> result( stack );
    const ebs_ScratchObject<ets_FloatVec> means( stack );
    // run() fills the result and returns the middle to which x and y are relative.
    const ets_Float2DVec middle = run( imageA, wayPointA, *result );
    if( !stageE.evaluate( *result, *means, wayPointA, record() ) )
        return wayPointA.status;
    std::array<int32, 6> rows;
    // Rows are taken in their natural order. A result of four rows sets x, y, scale and roll and
    // leaves pan and tilt alone.
    for( int32 i = 0; i < int32( rows.size() ); ++i )
        rows[i] = i < means->size() ? i : -1;
    // Scale and roll replace the old values here.
    correct( *means, rows, false, middle, wayPointA, record() );
    return vin_endStage( wayPointA );
}
