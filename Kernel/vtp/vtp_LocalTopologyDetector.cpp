/*
 * Cuts the face out of an image at a set size, runs a sequence of steps on the crop and maps the
 * landmarks back. process() lays the scaled topology on the incoming graph, which gives the place
 * and scale of the crop, and hands crop and graph to a Search. That keeps two views, the crop and
 * its mirror image, each with its own graph and detection. Detectors fill the detections; a fit
 * merges them and renews both graphs for the steps that follow. The functions at the end pair left
 * and right landmarks and mirror a graph.
 */
#include "vtp_LocalTopologyDetector.h"

#include "ebs_Fields.h"
#include "ebs_IntAssoc.h"
#include "ebs_ScalarObj.h"
#include "ebs_StringObj.h"
#include "egp_GraphFit.h"
#include "eim_ByteImage.h"
#include "eim_Warp.h"
#include "vde_Mirror.h"
#include "vde_Pose.h"
#include "vde_PoseEstimator.h"
#include "vtp_Detection.h"
#include "vtp_Detector.h"
#include "vtp_Raster.h"
#include "vtp_Topology.h"
#include "vtp_TopologyFit.h"

static const char* const processSignature =
    "float vtp_LocalTopologyDetector::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA, "
    "egp_SpatialGraph& outGraphA ) const";

// Gives the detectors the settings that stand beside them, and then those for all.
static void applySettings( ebs_ObjectArr& sequenceA, const ebs_ObjectRef& overridesA )
{
    for( ebs_ObjectRef& step : sequenceA )
    {
        const auto* const pair = step.as<ebs_ObjectCollection>();
        if( pair && pair->size() == 2 && ebs_as<vtp_Detector>( pair->at( 0 ) ) &&
            ebs_as<ebs_ObjectSSet>( pair->at( 1 ) ) )
        {
            ebs_ObjectRef detector( *pair->at( 0 ) );
            *detector.get() = *pair->at( 1 );
            // Last, since the step may own the pair that is read above.
            step = std::move( detector );
        }
        // After the settings of the pair, so these win where both set the same.
        if( overridesA && step.as<vtp_Detector>() )
            *step.get() = *overridesA.get();
    }
}

void vtp_LocalTopologyDetector::fields( ebs_Fields& f )
{
    // Not kept as a member: what is read here goes into the detectors of the sequence, and writing
    // gives it out empty.
    ebs_ObjectRef overrides;
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "topology =       ", topology );
            f( "pose estimator = ", poseEstimator );
            f( "crop distance =  ", cropDistance );
            f( "crop offset =    ", cropOffset );
            f( "crop width =     ", cropWidth );
            f( "crop height =    ", cropHeight );
            f( "symmetry map =   ", symmetryMap );
            f( "sequence =       ", sequence );
            f( "detector overrides = ", overrides );
        } );
    f.check( vtp_isPictureSize( cropWidth, cropHeight ), "a crop has no such size" );
    if( !f.reading() )
        return;
    if( const auto* const registry = symmetryMap.as<ebs_IntAssoc>() )
        symmetryMap = vtp_symmetryMap( *registry );
    if( auto* const steps = sequence.as<ebs_ObjectArr>() )
        applySettings( *steps, overrides );
}

namespace
{

// Runs the steps on a crop and its mirror image.
class Search
{
public:
    Search( const vtp_Topology& headA, const ebs_ObjectISet* symmetryA, const eim_ByteImage& imageA,
            const egp_SpatialGraph& graphA )
        : headE( headA ), symmetryE( symmetryA )
    {
        cropE.image = imageA;
        cropE.graph = graphA;
        cropE.detection.init( headE.ids );
        if( !symmetryE )
            return;
        mirroredE.image = imageA;
        mirroredE.image.mirrorX();
        mirrorGraph();
        mirroredE.detection.init( headE.ids );
    }

    void run( const ebs_Object* stepA )
    {
        if( const auto* const detector = ebs_as<vtp_Detector>( stepA ) )
            measure( *detector );
        else if( const auto* const fit = ebs_as<vtp_TopologyFit>( stepA ) )
            estimate( *fit );
        else if( const auto* const command = ebs_as<ebs_StringObj>( stepA ) )
            execute( command->value() );
        else
            ert_raiseError( "%s:\ninvalid object in sequence '%s'", processSignature,
                            stepA ? stepA->classId().name() : "NULL" );
    }

    float conf() const { return confE; }
    const egp_SpatialGraph& graph() const { return cropE.graph; }

private:
    struct View
    {
        float measure( const vtp_Detector& detectorA ) { return detectorA.process( image, graph, detection ); }

        eim_ByteImage image;
        egp_SpatialGraph graph;
        vtp_Detection detection;
    };

    void measure( const vtp_Detector& detectorA )
    {
        confE += cropE.measure( detectorA );
        if( symmetryE && detectorA.allowMirroring() )
            confE += mirroredE.measure( detectorA );
    }

    void estimate( const vtp_TopologyFit& fitA )
    {
        if( symmetryE )
        {
            // The measurements of the mirror image must get crop positions and partner ids before
            // the merge: in a crop 200 wide, a spot at x = 30 under the id of the left eye becomes
            // one at 170 under that of the right.
            mirroredE.detection.mirror( mirroredE.image.width() );
            mirroredE.detection.mapIds( *symmetryE );
            cropE.detection.merge( mirroredE.detection );
            // Restores the ids that mapIds() changed and empties the runs, so that the next fit
            // does not merge the same measurements twice. Those of the crop stay until a reset.
            mirroredE.detection.init( headE.ids );
        }
        // A copy, as headE serves every fit of the sequence and scale() would change it.
        vtp_Topology head = headE;
        head.scale( cropE.graph );
        ets_Float3DMat rigid;
        // Such a result is taken as no fit: the pose and the mirrored graph stay, and the sequence
        // goes on.
        if( fitA.estimate( head, cropE.detection, rigid, cropE.graph ) > 1e30 )
            return;
        cropE.graph.principalMat = vde_unitPose( rigid );
        if( symmetryE )
            mirrorGraph();
    }

    void execute( const ebs_String& commandA )
    {
        if( commandA != "reset detection" )
            ert_raiseError( "%s:\ninvalid command '%s'", processSignature, commandA.text() );
        cropE.detection.clear();
        mirroredE.detection.clear();
    }

    void mirrorGraph()
    {
        // Copied afresh each time, since mirroring the old one again would turn it back.
        mirroredE.graph = cropE.graph;
        vtp_mirrorGraph( mirroredE.graph, cropE.image.width(), *symmetryE );
    }

    // Both are held without a copy, so the topology and the map have to outlive the search.
    const vtp_Topology& headE;
    const ebs_ObjectISet* const symmetryE;
    View cropE;
    View mirroredE;
    float confE = 0;
};

// Fills the image with the face around a point and returns the map from there to the source. A small face is cut out
// as it is.
ets_Float3DAlt crop( const eim_ByteImage& sourceA, const ets_Float3DVec& centerA, float scaleA, int32 widthA,
                     int32 heightA, eim_ByteImage& imageA )
{
    // The scale is source pixels per crop pixel: a width of 200 at 1.5 covers 300, so half is 150.
    const ets_Float3DVec half( float( widthA ) * 0.5f * scaleA, float( heightA ) * 0.5f * scaleA, 0 );
    const ets_Float3DVec min = ets_float3DVecDiff( centerA, half ), max = ets_float3DVecSum( centerA, half );
    if( scaleA < 1 )
    {
        const ets_IntRect rect( ebs_round( min.x ), ebs_round( min.y ), ebs_round( max.x ), ebs_round( max.y ) );
        // Clipped to the source, so the crop can be smaller than asked for, and its own corner
        // rather than min is the offset of the map.
        const ets_IntRect section = rect.intersect( sourceA.rect() );
        imageA.copy( sourceA, section );
        return { ets_Float2DVec( section.vecMin ), ets_Float3DMat::identity() };
    }
    const ets_Float3DAlt toSource( { min.x, min.y, 0 }, ets_Float3DMat::diagonal( scaleA, scaleA, scaleA ) );
    const ets_Float3DAlt toCrop = ets_Float3DAlt( toSource ).invert();
    eim_filterWarp( imageA, sourceA, toCrop.toFloat2DAlt(), widthA, heightA, 3, true );
    return toSource;
}

} // namespace

float vtp_LocalTopologyDetector::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                                          egp_SpatialGraph& outGraphA ) const
{
    const auto* const image = ebs_as<eim_ByteImage>( &imageA );
    if( !image )
        ert_raiseError( "%s:\nimageA (%s) must be eim_ByteImage", processSignature, imageA.classId().name() );
    const auto& head = topology.object<vtp_Topology>();
    // A copy, because outGraphA may be the same object as inGraphA.
    egp_SpatialGraph face = inGraphA;
    if( poseEstimator )
    {
        ets_Float3DMat pose;
        poseEstimator.object<vde_PoseEstimator>().process( face, pose );
        face.principalMat = pose;
    }

    const auto& refDistance = cropDistance.object<vde_RefDistance>();
    egp_SpatialGraph model = head.createGraph();
    // Brings the reference distance of the topology to that of the crop: 80 in the model and 40
    // wanted give 0.5.
    const float modelScale = refDistance.value / refDistance.distance( model );
    if( !( modelScale > 0 ) )
        ert_raiseError( "%s:\ninvalid crop distance", processSignature );
    model.scale( modelScale, {}, model );
    const ets_Float3DAlt toFace = egp_rigidAlt( model, face );
    const auto& m = toFace.mat.at;
    // A row of a rotation has length 1, so what is left is the scale from crop size to image.
    const auto scale = float( ets_Float3DVec( m[0][0], m[0][1], m[0][2] ).norm() );
    if( !( scale > 0 ) ) // no landmark in common, or all in one place
    {
        outGraphA = face;
        return 0;
    }

    // The offset is added before the map, so it is in crop pixels and turns with the head.
    const ets_Float3DVec center = toFace.apply( ets_float3DVecSum( model.centroid(), cropOffset ) );
    eim_ByteImage cropped;
    const ets_Float3DAlt toImage = crop( *image, center, scale, cropWidth, cropHeight, cropped );
    egp_SpatialGraph graph;
    graph.transform( ets_Float3DAlt( toImage ).invert(), face );
    // The crop is not turned, so the pose holds there too.
    graph.principalMat = face.principalMat;

    Search search( head, symmetryMap.as<ebs_ObjectISet>(), cropped, graph );
    if( sequence )
        for( const ebs_ObjectRef& step : sequence.object<ebs_ObjectArr>() )
            search.run( step.get() );

    outGraphA.transform( toImage, search.graph() );
    outGraphA.principalMat = vde_unitPose( outGraphA.principalMat );
    return search.conf();
}

ebs_ObjectISet vtp_symmetryMap( const ebs_IntAssoc& nodeRegistryA )
{
    const char* const signature = "ebs_ObjectISet vtp_symmetryMap( const ebs_IntAssoc& nodeRegistryA )";
    ebs_ObjectISet map;
    for( int32 i = 0; i < nodeRegistryA.size(); ++i )
    {
        const auto& [name, id] = nodeRegistryA[i];
        int32 place, partnerId;
        // Starting from "Left" finds a pair from one side; both directions are entered below. A
        // landmark without a partner stays out and so keeps its id.
        if( !name.find( "Left", place ) || !nodeRegistryA.key( vde_mirrorName( name, signature ), partnerId ) )
            continue;
        map.set( id, ebs_IntObj( partnerId ) );
        map.set( partnerId, ebs_IntObj( id ) );
    }
    return map;
}

void vtp_mapGraphIds( egp_SpatialGraph& graphA, const ebs_ObjectISet& mapA )
{
    // Each id is looked up once by its old value, so two ids can swap in one pass.
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
        if( mapA.contains( graphA.node( i ).id ) )
            graphA.node( i ).id = mapA.toInt32( graphA.node( i ).id );
}

void vtp_mirrorGraph( egp_SpatialGraph& graphA, int32 widthA, const ebs_ObjectISet& mapA )
{
    vtp_mapGraphIds( graphA, mapA );
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
        graphA.node( i ).position.x = float( widthA ) - graphA.node( i ).position.x;
    auto& pose = graphA.principalMat.at;
    // Mirroring x on both sides of the rotation flips the elements with just one index 0, while
    // [0][0] flips twice. The result is again a rotation.
    for( float* const element : { &pose[0][1], &pose[0][2], &pose[1][0], &pose[2][0] } )
        *element = -*element;
}
