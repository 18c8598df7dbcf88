#include "vtr_MultiTracker.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "vde_BoxParam.h"
#include "vde_Detector.h"
#include "vtr_part.h"

#include <algorithm>

float vtr_plainSim( const egp_SpatialGraph& g1A, const egp_SpatialGraph& g2A )
{
    if( g1A.nodeCount() != g2A.nodeCount() )
        ert_raiseError( "%s:\ngraphs differ in size",
                        "float vtr_plainSim( const egp_SpatialGraph& g1A, const egp_SpatialGraph& g2A )" );
    if( g1A.nodeCount() == 0 )
        return 0;
    const ege_Cluster2D points1 = g1A.cluster2D(), points2 = g2A.cluster2D();
    double sum = 0;
    for( int32 i = 0; i < points1.size(); ++i )
        sum += ets_float2DVecDiff( points1[i], points2[i] ).sqrNorm();
    const float distance = float( std::sqrt( sum / points1.size() ) );
    const float radius = std::min( points1.rmsRadius(), points2.rmsRadius() );
    return radius + distance > 0 ? radius / ( radius + distance ) : 0;
}

void vtr_MultiTracker::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "detector =                    ", detectorE );
    f( "track =                       ", trackE );
    f( "match graph sim thr =         ", matchGraphSimThrE );
    f( "identity graph sim thr =      ", identityGraphSimThrE );
    f( "detection interval =          ", detectionIntervalE );
    f.optional( "region =                      ", regionE );
    f( "blind region =                ", blindRegionE );
    f( "scale range =                 ", scaleRangeE );
    f( "roll range =                  ", rollRangeE );
    f( "pan range =                   ", panRangeE );
    f( "tilt range =                  ", tiltRangeE );
    f( "detector sensitivity =        ", detectorSensitivityE );
    f( "detector sensitivity offset = ", detectorSensitivityOffsetE );
    f( "quality =                     ", qualityE );
    f( "smoothness =                  ", smoothnessE );
    f( "frame rate =                  ", frameRateE );
    auto* const track = f.reading() ? vtr_part<vtr_Track>( trackE ) : nullptr;
    if( !track )
        return;
    track->quality( qualityE );
    track->smoothness( smoothnessE );
}

bool vtr_MultiTracker::setSmoothness( float smoothnessA )
{
    vtr_DetectingTracker::setSmoothness( smoothnessA );
    if( auto* const track = vtr_part<vtr_Track>( trackE ) )
        track->smoothness( smoothnessA );
    return true;
}
bool vtr_MultiTracker::setQuality( float qualityA )
{
    vtr_DetectingTracker::setQuality( qualityA );
    if( auto* const track = vtr_part<vtr_Track>( trackE ) )
        track->quality( qualityA );
    return true;
}

void vtr_MultiTracker::setSharedData( ebs_Object* objectA )
{
    if( vde_Detector* const detector = this->detector() )
        detector->setSharedData( objectA );
    if( auto* const track = vtr_part<vtr_Track>( trackE ) )
        track->setSharedData( objectA );
    if( objectA == *sharedDataE ) // which the tracks have
        return;
    for( const TrackPtr& track : stateE->tracks )
        track->setSharedData( objectA );
    *sharedDataE = objectA;
}
void vtr_MultiTracker::releaseSharedData( ebs_Object* objectA )
{
    if( vde_Detector* const detector = this->detector() )
        detector->releaseSharedData( objectA );
    if( auto* const track = vtr_part<vtr_Track>( trackE ) )
        track->releaseSharedData( objectA );
    for( const TrackPtr& track : stateE->tracks )
        track->releaseSharedData( objectA );
    if( *sharedDataE == objectA )
        *sharedDataE = nullptr;
}

void vtr_MultiTracker::forget() const
{
    vtr_DetectingTracker::forget();
    *stateE = {};
}

// Tells the detector not to search where faces are followed. False when it searches everywhere.
bool vtr_MultiTracker::hideTracks( vde_Detector& detectorA ) const
{
    const auto* const region = vtr_part<vde_BoxParam>( blindRegionE );
    if( !region || !detectorA.clearRegions() )
        return false;
    for( const TrackPtr& track : stateE->tracks )
        if( track->confidence() > 0 )
            detectorA.addRegion( ets_IntRect( region->box( track->graph() ) ) );
    return true;
}

// Gives each face to the track that it is most similar to, the best pairs first. Returns which tracks got one.
std::vector<bool> vtr_MultiTracker::refreshTracks( const eim_Image& imageA, double timeA,
                                                   std::vector<Face>& facesA ) const
{
    struct Pair
    {
        float similarity;
        size_t face;
        size_t track;
    };
    const std::vector<TrackPtr>& tracks = stateE->tracks;
    std::vector<Pair> pairs;
    for( size_t i = 0; i < facesA.size(); ++i )
        for( size_t k = 0; k < tracks.size(); ++k )
        {
            const float similarity = egp_matchRatio( facesA[i].graph, tracks[k]->graph() );
            if( similarity > 0 && similarity >= matchGraphSimThrE )
                pairs.push_back( { similarity, i, k } );
        }
    std::stable_sort( pairs.begin(), pairs.end(),
                      []( const Pair& pair1A, const Pair& pair2A ) { return pair1A.similarity > pair2A.similarity; } );

    std::vector<bool> isFound( tracks.size() );
    for( const Pair& pair : pairs )
    {
        Face& face = facesA[pair.face];
        if( face.isKnown || isFound[pair.track] )
            continue;
        tracks[pair.track]->inject( imageA, face.graph, face.confidence, timeA );
        face.isKnown = isFound[pair.track] = true;
    }
    return isFound;
}

void vtr_MultiTracker::startTrack( vde_Detector& detectorA, const eim_Image& imageA, double timeA,
                                   const Face& faceA ) const
{
    State& state = *stateE;
    const ebs_ObjectPtr copy = trackE.get()->clone();
    auto* const track = ebs_as<vtr_Track>( copy );
    track->init( &detectorA, imageA, faceA.graph, faceA.confidence, timeA, state.nextId );
    if( *sharedDataE )
        track->setSharedData( *sharedDataE );
    state.tracks.push_back( track );
    state.nextId = state.nextId < INT32_MAX ? state.nextId + 1 : 0;
}

// Returns what the detector found.
vde_DetInfoArr vtr_MultiTracker::detect( vde_Detector& detectorA, const eim_Image& imageA, double timeA ) const
{
    beginDetection( detectorA );
    const bool isBlind = hideTracks( detectorA );
    vde_DetInfoArr infos;
    detectorA.process( imageA, regionE, infos );
    if( isBlind )
        detectorA.clearRegions();

    std::vector<Face> faces( infos.size() && infos[0].act >= 0 ? infos.size() : 0 );
    for( size_t i = 0; i < faces.size(); ++i )
        detectorA.createGraph( infos[int32( i )], imageA, faces[i].graph, &faces[i].confidence );
    const std::vector<bool> isFound = refreshTracks( imageA, timeA, faces );
    std::vector<TrackPtr>& tracks = stateE->tracks;
    for( size_t i = tracks.size(); i-- > 0; )
        if( !isFound[i] && ( !isBlind || tracks[i]->confidence() < 0 ) )
            tracks.erase( tracks.begin() + int64( i ) );
    for( const Face& face : faces )
        if( !face.isKnown )
            startTrack( detectorA, imageA, timeA, face );
    return infos;
}

// Of tracks that follow the same face, the oldest stays.
void vtr_MultiTracker::mergeTracks() const
{
    std::vector<TrackPtr>& tracks = stateE->tracks;
    for( size_t i = 0; i < tracks.size(); ++i )
    {
        const auto isSame = [&]( const TrackPtr& trackA )
        {
            const egp_SpatialGraph &graph = tracks[i]->graph(), &other = trackA->graph();
            return graph.nodeCount() == other.nodeCount() && vtr_plainSim( graph, other ) > identityGraphSimThrE;
        };
        tracks.erase( std::remove_if( tracks.begin() + int64( i ) + 1, tracks.end(), isSame ), tracks.end() );
    }
}

int32 vtr_MultiTracker::process( const eim_Image& imageA, double timeStampA, vde_TrackInfoArr& infoArrA ) const
{
    vde_Detector* const detector = this->detector();
    if( !detector )
        return 0;
    if( !vtr_part<vtr_Track>( trackE ) )
        ert_raiseError( "%s:\ntrack is missing",
                        "int32 vtr_MultiTracker::process( const eim_Image& imageA, double timeStampA, "
                        "vde_TrackInfoArr& infoArrA ) const" );
    const double time = advance( timeStampA );
    const std::vector<TrackPtr>& tracks = stateE->tracks;
    bool isDue = tracks.empty() || isDetectionDue();
    for( const TrackPtr& track : tracks )
        isDue |= track->process( imageA, time ) <= 0;
    vde_DetInfoArr infos;
    if( isDue )
        infos = detect( *detector, imageA, time );

    infoArrA.size( 0 );
    if( tracks.empty() )
    {
        for( const vde_DetInfo& info : infos )
        {
            vde_TrackInfo& candidate = infoArrA.append();
            candidate.id = -1;
            detector->createGraph( info, imageA, candidate.graph, &candidate.conf );
        }
        return 1;
    }
    mergeTracks();
    for( const TrackPtr& track : tracks )
        infoArrA.append( track->trackInfo() );
    return infoArrA.size();
}
