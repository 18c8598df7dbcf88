#include "vtr_Track.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "vtr_Filter.h"
#include "vtr_Flow.h"
#include "vtr_part.h"
#include "vtr_Revisor.h"

void vtr_Track::refuse( const char* signatureA ) const
{
    ert_raiseError( "%s:\nfunction is not implemented in %s", signatureA, classId().name() );
}

const egp_SpatialGraph& vtr_Track::graph() const
{
    refuse( "const egp_SpatialGraph& vtr_Track::graph() const" );
}
float vtr_Track::confidence() const
{
    refuse( "float vtr_Track::confidence() const" );
}
int32 vtr_Track::trackId() const
{
    refuse( "int32 vtr_Track::trackId() const" );
}
vde_TrackInfo vtr_Track::trackInfo() const
{
    refuse( "vde_TrackInfo vtr_Track::trackInfo() const" );
}
void vtr_Track::quality( float )
{
    refuse( "void vtr_Track::quality( float qualityA )" );
}
void vtr_Track::smoothness( float )
{
    refuse( "void vtr_Track::smoothness( float smoothnessA )" );
}
void vtr_Track::init( vde_Detector*, const eim_Image&, const egp_SpatialGraph&, float, double, int32 )
{
    refuse( "void vtr_Track::init( vde_Detector* detectorPtrA, const eim_Image& imageA, const egp_SpatialGraph& "
            "graphA, float confidenceA, double timeA, int32 idA )" );
}
float vtr_Track::process( const eim_Image&, double )
{
    refuse( "float vtr_Track::process( const eim_Image& imageA, double timeA )" );
}
void vtr_Track::inject( const eim_Image&, const egp_SpatialGraph&, float, double )
{
    refuse( "void vtr_Track::inject( const eim_Image& imageA, const egp_SpatialGraph& graphA, float confidenceA, "
            "double timeA )" );
}

void vtr_StdTrack::fields( ebs_Fields& f )
{
    if( f.version( record(), 101 ) == 100 && !f.text() )
        f.version( record(), 101 ); // it stands there again
    f( "revisor =           ", revisorE );
    f( "flow =              ", flowE );
    f( "filter =            ", filterE );
    f( "graph sim thr =     ", graphSimThrE );
    f( "revision interval = ", revisionIntervalE );
    f( "quality =           ", qualityE );
    f( "smoothness =        ", smoothnessE );
}

vde_TrackInfo vtr_StdTrack::trackInfo() const
{
    vde_TrackInfo info;
    info.graph = stateE->graph;
    info.id = stateE->id;
    info.conf = stateE->confidence;
    return info;
}

void vtr_StdTrack::smoothness( float smoothnessA )
{
    smoothnessE = smoothnessA;
    if( auto* const filter = vtr_part<vtr_Filter>( filterE ) )
        filter->setSmoothness( smoothnessA );
}

void vtr_StdTrack::setSharedData( ebs_Object* objectA )
{
    if( auto* const revisor = vtr_part<vtr_Revisor>( revisorE ) )
        revisor->setSharedData( objectA );
    if( auto* const flow = vtr_part<vtr_Flow>( flowE ) )
        flow->setSharedData( objectA );
}
void vtr_StdTrack::releaseSharedData( ebs_Object* objectA )
{
    if( auto* const revisor = vtr_part<vtr_Revisor>( revisorE ) )
        revisor->releaseSharedData( objectA );
    if( auto* const flow = vtr_part<vtr_Flow>( flowE ) )
        flow->releaseSharedData( objectA );
}

// Goes on from a face that the detector found.
void vtr_StdTrack::set( const eim_Image& imageA, const egp_SpatialGraph& graphA, float confidenceA, double timeA )
{
    State& state = *stateE;
    state.revisionTime = timeA;
    state.graph = graphA;
    state.baseConfidence = state.confidence = confidenceA;
    vtr_part<vtr_Flow>( flowE )->init( imageA, state.graph );
}

void vtr_StdTrack::init( vde_Detector* detectorPtrA, const eim_Image& imageA, const egp_SpatialGraph& graphA,
                         float confidenceA, double timeA, int32 idA )
{
    const char* const signature =
        "void vtr_StdTrack::init( vde_Detector* detectorPtrA, const eim_Image& imageA, const egp_SpatialGraph& graphA, "
        "float confidenceA, double timeA, int32 idA )";
    auto* const revisor = vtr_part<vtr_Revisor>( revisorE );
    if( !revisor )
        ert_raiseError( "%s:\nno revisor\n", signature );
    if( !vtr_part<vtr_Flow>( flowE ) )
        ert_raiseError( "%s:\nno flow\n", signature );
    revisor->setDetector( detectorPtrA );
    stateE->detector = detectorPtrA;
    stateE->id = idA;
    set( imageA, graphA, confidenceA, timeA );
}

void vtr_StdTrack::revise( const eim_Image& imageA, double timeA )
{
    State& state = *stateE;
    egp_SpatialGraph graph;
    state.baseConfidence = state.confidence = vtr_part<vtr_Revisor>( revisorE )->process( imageA, state.graph, graph );
    if( state.confidence > 0 && egp_matchRatio( graph, state.graph ) < graphSimThrE.at( smoothnessE ) )
    {
        state.graph = graph;
        vtr_part<vtr_Flow>( flowE )->init( imageA, graph );
    }
    state.revisionTime = timeA;
}

float vtr_StdTrack::process( const eim_Image& imageA, double timeA )
{
    State& state = *stateE;
    if( !state.detector )
        ert_raiseError( "%s:\nno detector pointer set",
                        "float vtr_StdTrack::process( const eim_Image& imageA, double timeA )" );
    bool isLost = false;
    if( state.confidence > 0 )
    {
        state.confidence = vtr_part<vtr_Flow>( flowE )->process( imageA, state.graph ) * state.baseConfidence;
        isLost = state.confidence <= 0;
    }
    if( isLost || timeA - state.revisionTime > revisionIntervalE.at( qualityE ) )
        revise( imageA, timeA );

    if( auto* const filter = vtr_part<vtr_Filter>( filterE ) )
    {
        if( state.confidence > 0 )
            filter->smooth( state.confidence, timeA, graphSimThrE.at( smoothnessE ), state.graph );
        else
            filter->reset();
    }
    return state.confidence;
}

void vtr_StdTrack::inject( const eim_Image& imageA, const egp_SpatialGraph& graphA, float confidenceA, double timeA )
{
    const State& state = *stateE;
    if( state.confidence >= 0 && egp_matchRatio( graphA, state.graph ) >= graphSimThrE.at( smoothnessE ) )
        return;
    set( imageA, graphA, confidenceA, timeA );
    if( auto* const filter = vtr_part<vtr_Filter>( filterE ) )
        filter->reset();
}
