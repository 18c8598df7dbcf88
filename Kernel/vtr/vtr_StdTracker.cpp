#include "vtr_StdTracker.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "vde_Detector.h"
#include "vtr_Filter.h"
#include "vtr_Flow.h"
#include "vtr_part.h"
#include "vtr_Revisor.h"

void vtr_StdTracker::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "detector =            ", detectorE );
    f( "revisor =             ", revisorE );
    f( "flow =                ", flowE );
    f( "filter =              ", filterE );
    f( "graph sim thr =       ", graphSimThrE );
    f( "detection interval =  ", detectionIntervalE );
    f( "revision interval =   ", revisionIntervalE );
    f.optional( "region =              ", regionE );
    f( "scale range =         ", scaleRangeE );
    f( "roll range =          ", rollRangeE );
    f( "pan range =           ", panRangeE );
    f( "tilt range =          ", tiltRangeE );
    f( "detector sensitivity =        ", detectorSensitivityE );
    f( "detector sensitivity offset = ", detectorSensitivityOffsetE );
    f( "quality =             ", qualityE );
    f( "smoothness =          ", smoothnessE );
    f( "frame rate =          ", frameRateE );
    if( f.reading() )
        passSmoothness();
}

bool vtr_StdTracker::passSmoothness() const
{
    auto* const filter = vtr_part<vtr_Filter>( filterE );
    if( filter )
        filter->setSmoothness( smoothnessE );
    return filter;
}
bool vtr_StdTracker::setSmoothness( float smoothnessA )
{
    vtr_DetectingTracker::setSmoothness( smoothnessA );
    return passSmoothness();
}

void vtr_StdTracker::forget() const
{
    vtr_DetectingTracker::forget();
    *stateE = {};
    if( auto* const filter = vtr_part<vtr_Filter>( filterE ) )
        filter->reset();
}

float vtr_StdTracker::simThr() const
{
    return graphSimThrE.at( smoothnessE );
}

// Moves the landmarks by the flow. False when that loses the face.
bool vtr_StdTracker::follow( const eim_Image& imageA ) const
{
    State& state = *stateE;
    if( state.confidence <= 0 )
        return true;
    const auto* const flow = vtr_part<vtr_Flow>( flowE );
    if( flow )
        state.confidence = flow->process( imageA, state.graph );
    return flow && state.confidence > 0;
}

void vtr_StdTracker::revise( vde_Detector& detectorA, const eim_Image& imageA, egp_SpatialGraph& graphA ) const
{
    State& state = *stateE;
    state.revisionTime = now();
    state.confidence = -1;
    auto* const revisor = vtr_part<vtr_Revisor>( revisorE );
    if( !revisor || state.graph.nodeCount() == 0 )
        return;
    if( revisor->needsDetector() )
        revisor->setDetector( &detectorA );
    state.confidence = revisor->process( imageA, state.graph, graphA );
    if( egp_matchRatio( graphA, state.graph ) < simThr() )
        state.graph = graphA;
}

void vtr_StdTracker::detect( vde_Detector& detectorA, const eim_Image& imageA, egp_SpatialGraph& graphA ) const
{
    State& state = *stateE;
    const bool hadTrack = state.confidence > 0;
    beginDetection( detectorA );
    state.confidence = vde_bestGraph( detectorA, imageA, regionE, graphA );
    if( hadTrack && egp_matchRatio( graphA, state.graph ) >= simThr() )
        return;
    state.graph = graphA;
    state.revisionTime = now();
}

int32 vtr_StdTracker::process( const eim_Image& imageA, double timeStampA, vde_TrackInfoArr& infoArrA ) const
{
    vde_Detector* const detector = this->detector();
    if( !detector )
        return 0;
    advance( timeStampA );
    State& state = *stateE;
    auto* const filter = vtr_part<vtr_Filter>( filterE );
    const bool isDue = state.confidence <= 0 || isDetectionDue();
    egp_SpatialGraph candidate;
    const bool isRevised = !follow( imageA ) || now() - state.revisionTime > revisionIntervalE.at( qualityE );
    if( isRevised )
        revise( *detector, imageA, candidate );
    const bool isDetected = isDue || state.confidence <= 0;
    if( isDetected )
    {
        if( filter )
            filter->reset();
        detect( *detector, imageA, candidate );
    }

    infoArrA.size( 0 );
    if( state.confidence <= 0 )
    {
        state.confidence = 0;
        if( filter )
            filter->reset();
        return 0;
    }
    const auto* const flow = vtr_part<vtr_Flow>( flowE );
    if( flow && ( isRevised || isDetected ) ) // it begins anew with what was measured
        flow->init( imageA, state.graph );
    if( filter )
        filter->smooth( state.confidence, now(), simThr(), state.graph );
    vde_TrackInfo& info = infoArrA.append();
    info.graph = state.graph;
    info.conf = state.confidence;
    return 1;
}
