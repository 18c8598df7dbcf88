#include "epi_MotionCor.h"

#include "ebs_Fields.h"
#include "eim_ImageInfo.h"

void epi_MotionCorState::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED );
    f( "seq count =        ", seqCount );
    f( "time =             ", time );
    f( "time Q =           ", timeQ );
    f( "time R =           ", timeR );
    f( "in spatial graph = ", inSpatialGraph );
    f( "momentum arr =     ", momentumArr );
}

void epi_MotionCorState::free()
{
    inSpatialGraph.free();
    momentumArr.free();
}

void epi_MotionCor::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 203, ebs_NAMED );
    f( "in image info id =       ", inImageInfoIdE );
    f( "out image info id =      ", outImageInfoIdE );
    f( "in graph id =            ", inGraphIdE );
    f( "out graph id =           ", outGraphIdE );
    f( "select group mask =      ", selectGroupMaskE );
    if( version < 203 && f.text() )
    {
        epi_MotionCorMode dropped = epi_STD_MOMENTUM;
        f( "motion correction mode =", dropped );
    }
    f( "factor =                 ", factorE );
    f( "use time stamps = ", useTimeStampsE );
    if( version > 200 )
        f( "estimate collective motion = ", estimateCollectiveMotionE );
    else
        estimateCollectiveMotionE = false;
    if( version > 201 )
        f( "process module =         ", processModuleE );
    else if( f.text() )
        f( "process module", processModuleE );
    else
        processModuleE.pointer().read( f.in() );
    endFields( f, record() );
}

void epi_MotionCor::free()
{
    processModuleE = ebs_ObjectFRef();
    stateE.clear();
}

void epi_MotionCor::resetState()
{
    stateE->seqCount = 0;
    stateE->time = stateE->timeQ = stateE->timeR = 0;
}

void epi_MotionCor::initDCR() const
{
    if( outImageInfoIdE != inImageInfoIdE && outImageInfoIdE != epi_UNUSED )
        dcr().set( outImageInfoIdE, dcr().record<eim_ImageInfo>( inImageInfoIdE ) );
    if( outGraphIdE != inGraphIdE )
        ert_raiseError( "void epi_MotionCor::initDCR() const: cannot write result to graph object of type '%s'",
                        ebs_names( outGraphIdE ).name( outGraphIdE ) );
}

void epi_MotionCor::predict() const
{
    epi_MotionCorState& state = *stateE;
    auto& graph = dcr().change<egp_SpatialGraph>( inGraphIdE );
    state.inSpatialGraph = graph;
    const double imageTime = dcr().record<eim_ImageInfo>( inImageInfoIdE ).acquisitionTime.seconds();
    if( useTimeStampsE )
        state.time = imageTime;
    if( state.seqCount < 2 || state.momentumArr.size() != graph.nodeCount() )
        return;

    const bool knowsTimes = useTimeStampsE && state.timeR < state.timeQ && state.timeQ < state.time;
    const float scale = knowsTimes ? float( ( state.time - state.timeQ ) / ( state.timeQ - state.timeR ) ) : 1;
    for( int32 i = 0; i < graph.nodeCount(); ++i )
        if( graph.node( i ).isIn( selectGroupMaskE ) )
            graph.node( i ).position += ets_Float3DVec( state.momentumArr[i] ) *= scale;
}

epi_Module& epi_MotionCor::processModule() const
{
    const bool isAccessible = processModuleE.pointer().isAccessible();
    auto* const module = isAccessible ? ebs_as<epi_Module>( processModuleE.pointer().object() ) : nullptr;
    if( !module )
        ert_raiseError( "void epi_MotionCor::inProcess() const: cannot do motion correction, no tracking module "
                        "accessible " );
    return *module;
}

static ets_Float3DVec mean( const ets_Float3DVecArr& arrA )
{
    ets_Float3DVec sum;
    for( const ets_Float3DVec& vec : arrA )
        sum += vec;
    return sum *= 1.0f / float( arrA.size() );
}

// Replaces the motions by the affine motion of all points that comes closest to them. Points on one line only share
// their mean motion.
static void smooth( ets_Float3DVecArr& motionsA, const ets_Float3DVecArr& positionsA )
{
    const ets_Float3DVec motion = mean( motionsA ), center = mean( positionsA );
    float xx = 0, xy = 0, yy = 0, ux = 0, uy = 0, vx = 0, vy = 0;
    for( int32 i = 0; i < motionsA.size(); ++i )
    {
        const ets_Float3DVec offset = ets_float3DVecDiff( positionsA[i], center );
        const ets_Float3DVec change = ets_float3DVecDiff( motionsA[i], motion );
        xx += offset.x * offset.x;
        xy += offset.x * offset.y;
        yy += offset.y * offset.y;
        ux += change.x * offset.x;
        uy += change.x * offset.y;
        vx += change.y * offset.x;
        vy += change.y * offset.y;
    }
    const float det = xx * yy - xy * xy;
    const float factor = det > 1e-6f * xx * yy ? 1 / det : 0;
    const ets_Float2DMat linear( ( yy * ux - uy * xy ) * factor, ( xx * uy - ux * xy ) * factor,
                                 ( yy * vx - vy * xy ) * factor, ( xx * vy - vx * xy ) * factor );
    for( int32 i = 0; i < motionsA.size(); ++i )
        motionsA[i] =
            ets_float3DVecSum( motion, linear.apply( ets_xy( ets_float3DVecDiff( positionsA[i], center ) ) ) );
}

void epi_MotionCor::update() const
{
    epi_MotionCorState& state = *stateE;
    const auto& graph = dcr().record<egp_SpatialGraph>( inGraphIdE );
    const int32 count = graph.nodeCount();
    if( count != state.inSpatialGraph.nodeCount() )
        state.seqCount = 0; // other landmarks: the sequence begins again
    if( state.seqCount > 0 && count > 0 )
    {
        ets_Float3DVecArr positions;
        positions.size( count );
        state.momentumArr.size( count );
        for( int32 i = 0; i < count; ++i )
        {
            positions[i] = state.inSpatialGraph.node( i ).position;
            state.momentumArr[i] = ets_float3DVecDiff( graph.node( i ).position, positions[i] ) *= factorE;
        }
        if( estimateCollectiveMotionE )
            smooth( state.momentumArr, positions );
    }
    state.timeR = state.timeQ;
    state.timeQ = state.time;
    state.seqCount = std::min( state.seqCount + 1, 3 );
}

void epi_MotionCor::inProcess() const
{
    initDCR();
    predict();
    dcr() >> processModule() >> dcr();
    initDCR();
    update();
    if( outImageInfoIdE == epi_UNUSED )
        return;
    const auto& graph = dcr().record<egp_SpatialGraph>( inGraphIdE );
    auto& info = dcr().set<eim_ImageInfo>( outImageInfoIdE );
    info.boundingBox = graph.boundingBox();
    info.boundingPolygon = graph.convexHull();
}
