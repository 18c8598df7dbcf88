/*
 * Follows a face by a set of points whose jets are found again in each new image. init() fits the
 * face to an upright reference graph in a small square image and takes the jets there. process()
 * warps the new image by the last known placement, moves the points, renews their jets and then
 * corrects the placement so that the points lie on the initial cluster again. The landmarks come
 * from the initial graph and the motion since init(), not from the previous output.
 */
#include "vtr_GaborFlow.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "eim_SegmLCByteImage.h"
#include "eim_Warp.h"
#include "vde_Pose.h"

// Data beyond these are damaged: a picture would take minutes.
static constexpr int32 maxWavelets = 1000;
static constexpr int32 maxWorkWidth = 4096;
static constexpr int32 maxIterations = 1000;

void vtr_GaborFlow::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    if( version == 100 && !f.text() )
        f.version( record(), 101 ); // it stands there again
    f( "gabor param =     ", gaborParamE );
    f( "ref graph =       ", refGraphE );
    if( version > 100 )
        f( "ref distance =    ", refDistanceE );
    else
    {
        // Version 100 holds a bare number here. Assigning a new object first keeps the node ids of
        // an earlier reading from staying in use.
        refDistanceE = vde_RefDistance();
        f( "ref distance =    ", refDistanceE.value );
    }
    f( "work width =      ", workWidthE );
    f( "y offs =          ", yOffsE );
    f( "init cluster =    ", initClusterE );
    f( "disp iterations = ", dispIterationsE );
    f( "sim thr =         ", simThrE );
    f( "conf offset =     ", confOffsetE );
    if( version > 100 )
        f( "track type =      ", trackTypeE );
    f.check( gaborParamE.size() <= maxWavelets, "too many wavelets" );
    f.check( workWidthE >= 0 && workWidthE <= maxWorkWidth, "work width is out of range" );
    f.check( dispIterationsE <= maxIterations, "too many disp iterations" );
}

// The reference graph as the face lies in the work image: turned like it, but upright.
egp_SpatialGraph vtr_GaborFlow::workGraph( const egp_SpatialGraph& graphA ) const
{
    egp_SpatialGraph graph = refGraphE.object<egp_SpatialGraph>();
    ets_Float3DVec pose = vde_poseVec( graphA.principalMat, 1 );
    // Without roll in the target, the fit from the image to this graph contains it, and the warp
    // turns the face upright. Pan and tilt stay, as they change the outline.
    pose.z = 0;
    // Turning and scaling about this point leave it in place, so it still serves for the shift
    // below.
    const ets_Float3DVec center = graph.centroid();
    graph.rotate( vde_poseMat( pose, 1 ), center, graph );
    const float distance = refDistanceE.distance( graph );
    // Written as a negation so that a distance that is not a number is refused too.
    if( !( distance > 0 && refDistanceE.value > 0 ) )
        ert_raiseError( "%s:\ninvalid reference graph",
                        "void vtr_GaborFlow::init( const eim_Image& imageA, const egp_SpatialGraph& inGraphA ) const" );
    graph.scale( refDistanceE.value / distance, center, graph );
    const int32 middle = workWidthE / 2;
    graph.translate( ets_float3DVecDiff( { float( middle ), float( yOffsE + middle ), 0 }, center ) );
    return graph;
}

void vtr_GaborFlow::setWorkImage( const eim_Image& imageA, const char* signatureA ) const
{
    const auto* const planes = ebs_as<eim_SegmLCByteImage>( &imageA );
    const eim_ByteImage* const image = planes ? planes->yPlane() : ebs_as<eim_ByteImage>( &imageA );
    if( !image )
        ert_raiseError( "%s:\neim_ByteImage or eim_SegmLCByteImage required", signatureA );
    State& state = *stateE;
    // Reads state.alt, which must be set before. The cues are then taken from the warped image, so
    // this order matters.
    eim_filterWarp( state.workImage, *image, state.alt, workWidthE, workWidthE, state.warpBuffer, 2, true );
    state.cueImage.create( state.workImage, gaborParamE );
}

void vtr_GaborFlow::init( const eim_Image& imageA, const egp_SpatialGraph& inGraphA ) const
{
    State& state = *stateE;
    state.initGraph = inGraphA;
    state.alt = state.initAlt = egp_alt2D( inGraphA, workGraph( inGraphA ), ets_RIGID_MIRROR );
    setWorkImage( imageA,
                  "void vtr_GaborFlow::init( const eim_Image& imageA, const egp_SpatialGraph& inGraphA ) const" );
    state.points = initClusterE;
    state.cueImage.extractCues( state.points, state.initJets );
    // initJets stay as they are and measure the confidence, while jets are renewed with each
    // image.
    state.jets = state.initJets;
}

// Lets each point find its jet again, and the others follow these. A point has a slot of the cue image.
void vtr_GaborFlow::movePoints() const
{
    State& state = *stateE;
    ege_Cluster2D from, to;
    ebs_IntArr lost;
    for( int32 i = 0; i < state.points.size(); ++i )
    {
        ets_Float2DVec point = state.points[i], shift;
        float similarity = 0;
        // Each round estimates the remaining shift from where the last one ended.
        for( int32 k = 0; k < dispIterationsE; ++k )
        {
            similarity = state.jets.cue( i ).disp( state.cueImage.cue( point, i ), shift );
            point += shift;
        }
        if( similarity >= simThrE )
        {
            // The old position must be stored before it is overwritten below, as the pairs give
            // the common motion.
            from.append( state.points[i] );
            to.append( point );
            state.points[i] = point;
        }
        else
            lost.append( i );
    }
    // Too few pairs for the common motion: the lost points stay where they were, while those found
    // have already moved.
    if( from.size() < 3 )
        return;
    const ets_Float2DAlt alt = from.alt( to, ets_RIGID );
    for( const int32 i : lost )
        state.points[i] = alt.apply( state.points[i] );
}

// Takes the jets at the points. Returns how similar they are to those of the beginning.
float vtr_GaborFlow::updateJets() const
{
    State& state = *stateE;
    ets_Float2DVec shift;
    float sum = 0;
    for( int32 i = 0; i < state.points.size(); ++i )
    {
        const egc_APhCue& jet = state.cueImage.cue( state.points[i], i );
        sum += state.initJets.cue( i ).disp( jet, shift );
        state.jets.setCue( i, jet );
    }
    // Needs at least one point, which process() checks first.
    return sum / float( state.points.size() );
}

float vtr_GaborFlow::process( const eim_Image& imageA, egp_SpatialGraph& outGraphA ) const
{
    State& state = *stateE;
    // Before init() there are no points; outGraphA is left alone.
    if( state.points.size() == 0 )
        return 0;
    setWorkImage( imageA,
                  "float vtr_GaborFlow::process( const eim_Image& imageA, egp_SpatialGraph& outGraphA ) const" );
    movePoints();
    const float similarity = updateJets();

    // If all points moved from x = 18 to 20, say, back shifts by -2. At 0.6 work pixels per image
    // pixel the face has then moved by 2 / 0.6 = 3.3 pixels.
    const ets_Float2DAlt back = state.points.alt( initClusterE, trackTypeE );
    state.alt = state.alt.then( back );
    // The next image is warped with the corrected placement, so the points must be moved along
    // with it.
    state.points.map( back );

    // From the first image into the work image, and from there out into the present one.
    const ets_Float2DAlt motion = state.initAlt.then( ets_Float2DAlt( state.alt ).invert() );
    ets_Float3DAlt motion3D( motion );
    // Scales depths like the plane: a determinant of 4 gives 2. A negative one gives 0 instead of
    // no number.
    motion3D.mat.at[2][2] = std::sqrt( std::max( motion.mat.det(), 0.0f ) );
    outGraphA.transform( motion3D, state.initGraph );
    return similarity + confOffsetE;
}
