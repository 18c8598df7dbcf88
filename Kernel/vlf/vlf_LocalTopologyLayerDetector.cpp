/*
 * Moves a graph of landmarks onto a face by running layers one after the other, each starting from
 * the graph that the one before has left. A layer warps the face into an upright sample of fixed
 * scale, scans it with the features that suit the pose, turns what they say into a mean and a
 * covariance for each landmark, and fits the topology to these. The measurements are shared by the
 * layers and lie in image coordinates between them, in sample coordinates within one. The features
 * have to be prepared by initFeatures() first, which the detector does at its first use.
 */
#include "vlf_LocalTopologyLayerDetector.h"

#include "ebs_Fields.h"
#include "ebs_IntAssoc.h"
#include "egp_GraphFit.h"
#include "eim_IntImage.h"
#include "eim_Warp.h"
#include "vde_LandmarkSearch.h"
#include "vde_Pose.h"
#include "vlf_Mirror.h"
#include "vtp_Detection.h"
#include "vtp_Topology.h"
#include "vtp_TopologyFit.h"

static constexpr const char* layerSignature = "float vlf_LocalTopologyLayer::process( .... ) const";

void vlf_LocalTopologyLayer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "topology fit =       ", topologyFitE );
            f( "ref distance =       ", refDistanceE );
            f( "scan width =         ", scanWidthE );
            f( "scan height =        ", scanHeightE );
            f( "feature set =        ", featureSetE );
            f( "stage base =         ", stageBaseE );
            f( "max pan dev =        ", maxPanDevE );
            f( "max tilt dev =       ", maxTiltDevE );
            f( "input std dev =      ", inputStdDevE );
            f( "input activity =     ", inputActivityE );
            f( "precision =          ", precisionE );
            f( "reset detection =    ", resetDetectionE );
            f( "replace detections = ", replaceDetectionsE );
        } );
    vde_checkScan( f, scanWidthE, scanHeightE );
}

void vlf_LocalTopologyLayer::initFeatures( bool mirrorPanA, const ebs_IntAssoc& idAssocA ) const
{
    // Starting from nothing keeps a second call from filing each feature twice.
    featuresE->clear();
    for( int32 i = 0; i < featureSetE.size(); ++i )
    {
        const auto id = int32( featureSetE.key( i ) );
        const auto add = [&]( ebs_Object* objectA )
        {
            auto* const feature = ebs_as<vlf_Feature>( objectA );
            if( !feature )
                ert_raiseError( "%s:\nunhandled feature (%s)",
                                "void vlf_LocalTopologyLayer::initFeatures( bool mirrorPanA, const ebs_IntAssoc& "
                                "idAssocA )",
                                objectA ? objectA->classId().name() : "NULL" );
            addFeature( id, feature );
            // A feature for pan 0 is filed under its own landmark only. One for pan 20 at the left
            // eye also goes, as a mirrored copy, to the right eye; it is cloned because the
            // original goes on serving the left one.
            if( !mirrorPanA || feature->specs().pan == 0 )
                return;
            const ebs_ObjectPtr mirrored = feature->clone();
            ebs_as<vlf_Feature>( mirrored )->mirror( 0 );
            addFeature( vlf_mirrorId( idAssocA, id ), ebs_as<vlf_Feature>( mirrored ) );
        };
        const ebs_ObjectPtr& object = featureSetE[i].pointer();
        if( auto* const collection = ebs_as<ebs_ObjectCollection>( object ) )
            for( int32 j = 0; j < collection->size(); ++j )
                add( collection->at( j ) );
        else
            add( object );
    }
}

// One patch size must fit all features, since scan() takes it from the first one and uses it for
// the rest. A list is created here together with its first entry and is thus never empty, which
// firstFeature() relies on.
void vlf_LocalTopologyLayer::addFeature( int32 idA, vlf_Feature* featureA ) const
{
    if( !featuresE->empty() && ( firstFeature().patchWidth() != featureA->patchWidth() ||
                                 firstFeature().patchHeight() != featureA->patchHeight() ) )
        ert_raiseError( "%s:\nthe features have patches of different sizes",
                        "void vlf_LocalTopologyLayer::initFeatures( bool mirrorPanA, const ebs_IntAssoc& idAssocA )" );
    ( *featuresE )[idA].emplace_back( featureA );
}

// The model as the sample shows it: upright, with room for the areas around the landmarks.
egp_SpatialGraph vlf_LocalTopologyLayer::placeModel( const vtp_Topology& topologyA, const egp_SpatialGraph& graphA,
                                                     ets_Int2DVec& sizeA ) const
{
    // Only the roll is dropped, as the warp takes it out of the sample. Pan and tilt stay, because
    // they change how far apart the landmarks appear.
    ets_Float3DVec angles = vde_poseVec( graphA.principalMat, 1 );
    angles.z = 0;
    egp_SpatialGraph model = topologyA.createGraph();
    model.rotate( vde_poseMat( angles, 1 ), {}, model );
    ebs_IntArr sought;
    for( int32 i = 0; i < model.nodeCount(); ++i )
        if( featuresE->count( model.node( i ).id ) )
            sought.append( i );
    // The box below would have no points to enclose.
    if( sought.size() == 0 )
        ert_raiseError( "%s:\nno feature belongs to a landmark of the topology", layerSignature );

    const vlf_Feature& feature = firstFeature();
    const ets_FloatRect box = model.cluster2D( sought ).boundingBox();
    // Room for half a patch and half a scan range on each side, and one pixel more: a box 60 wide
    // with a patch of 20 and a scan width of 26 needs 108 pixels.
    sizeA = { ebs_toInt32( box.vecMax.x + 2 - box.vecMin.x + float( feature.patchWidth() ) + float( scanWidthE ) ),
              ebs_toInt32( box.vecMax.y + 2 + float( feature.patchHeight() ) + float( scanHeightE ) - box.vecMin.y ) };
    constexpr double maxPixels = 1 << 22; // only damaged models need more
    // The product is formed in double because that of two large int32 values could overflow. The
    // limit equals 2048 x 2048 pixels.
    if( sizeA.x < 1 || sizeA.y < 1 || double( sizeA.x ) * sizeA.y > maxPixels )
        ert_raiseError( "%s:\na sample cannot have %i x %i pixels", layerSignature, sizeA.x, sizeA.y );
    const ets_Float2DVec center = box.center();
    model.translate( { 0.5f * float( sizeA.x ) - center.x, 0.5f * float( sizeA.y ) - center.y, 0 } );
    return model;
}

float vlf_LocalTopologyLayer::process( const eim_ByteImage& imageA, const vtp_Topology& topologyA,
                                       egp_SpatialGraph& graphA, vtp_Detection& detectionA ) const
{
    if( featuresE->empty() )
        ert_raiseError( "%s:\nno working features available (was initFeatures() executed?)", layerSignature );
    // scanArea() divides by the logarithm of the stage base, which is 0 for 1, and by the
    // precision. Written as negations, the conditions refuse NaN as well.
    if( !( stageBaseE > 0 && stageBaseE < 1 ) || !( precisionE > 0 ) )
        ert_raiseError( "%s:\nstage base %g or precision %g out of range", layerSignature, double( stageBaseE ),
                        double( precisionE ) );
    const auto& fit = topologyFitE.object<vtp_TopologyFit>();
    // A copy is scaled, since the next layer gets the same topology and scales it to its own
    // distance.
    vtp_Topology topology = topologyA;
    topology.scale( refDistanceE );
    // Measurements of earlier layers survive as long as the ids agree; otherwise their indices
    // would point to other landmarks.
    if( !( detectionA.ids() == topology.ids ) )
        detectionA.init( topology.ids );
    if( resetDetectionE )
        detectionA.clear();

    ets_Int2DVec size;
    const egp_SpatialGraph model = placeModel( topology, graphA, size );
    ets_Float2DAlt toSample = egp_alt2D( graphA, model, ets_RIGID_MIRROR );
    eim_ByteImage sample;
    eim_filterWarp( sample, imageA, toSample, size.x, size.y, 3, true );
    // From here to the inverse transform below, the measurements are in sample coordinates, like
    // those that scan() adds.
    detectionA.transform( toSample );
    const float total = scan( sample, topology, model, detectionA );

    ets_Float3DMat pose;
    egp_SpatialGraph fitted;
    // A topology inside the fit takes precedence over the scaled one of this layer.
    const auto* const own = fit.topology.as<vtp_Topology>();
    const bool isFitted = fit.estimate( own ? *own : topology, detectionA, pose, fitted ) < 1e30;
    const ets_Float2DAlt toImage = toSample.invert();
    // Has to happen before the return: even without a fit the next layer expects the measurements
    // in the image.
    detectionA.transform( toImage );
    if( !isFitted )
        return total;
    fitted.principalMat = pose;
    ets_Float3DAlt toSpace( toImage );
    // The length of the first matrix row is the scale of the transform whatever its rotation: with
    // a factor of 2 it is 2 for ( 2, 0 ) as well as for ( 0, 2 ).
    toSpace.mat.at[2][2] = float( std::hypot( toImage.mat.xx, toImage.mat.xy ) ); // depths grow with the face
    graphA.transform( toSpace, fitted );
    return total;
}

float vlf_LocalTopologyLayer::scan( const eim_ByteImage& sampleA, const vtp_Topology& topologyA,
                                    const egp_SpatialGraph& modelA, vtp_Detection& detectionA ) const
{
    // Declared here so that they last as long as the patch that is attached to them.
    eim_IntImage sums, squares;
    vlf_Patch patch;
    patch.attach( sampleA, sums, squares );
    patch.width = firstFeature().patchWidth();
    patch.height = firstFeature().patchHeight();

    const ets_Float3DVec angles = vde_poseVec( modelA.principalMat, 1 );
    float total = 0;
    for( int32 i = 0; i < topologyA.ids.size(); ++i )
    {
        // A landmark without features keeps what earlier layers have measured for it.
        const auto features = featuresE->find( topologyA.ids[i] );
        if( features == featuresE->end() )
            continue;
        // Comes before the check of the pose, so a landmark whose features all fail that check
        // ends up with no measurement. remove() takes the id, whereas scanArea() gets the index.
        if( replaceDetectionsE )
            detectionA.remove( topologyA.ids[i] );
        const ets_Float2DVec expected = ets_xy( modelA.node( i ).position );
        // Each feature that suits the pose adds a measurement of its own, and a deviation equal to
        // the limit still passes.
        for( const vlf_Feature* const feature : features->second )
            if( std::fabs( feature->specs().pan - angles.y ) <= maxPanDevE &&
                std::fabs( feature->specs().tilt - angles.x ) <= maxTiltDevE )
                total += scanArea( patch, *feature, expected, i, detectionA );
    }
    return total;
}

// Measures the mean of the places around the expected one, weighted by what the feature thinks of them. Returns the sum
// of the weights.
float vlf_LocalTopologyLayer::scanArea( const vlf_Patch& patchA, const vlf_Feature& featureA,
                                        const ets_Float2DVec& expectedA, int32 indexA, vtp_Detection& detectionA ) const
{
    const int32 stages = featureA.activeStages();
    // Places that lack so many stages weigh next to nothing.
    const int32 missingLimit = ebs_toInt32( -11.512925490232353 / std::log( double( stageBaseE ) ) );
    // Entry i is the base to the power of i: 1, 0.3, 0.09 and so on. A base close to 1 makes the
    // limit huge, so the table is also bounded by the number of stages. The lookup below relies on
    // missing() staying between 0 and stages.
    std::vector<float> weights( size_t( std::clamp( stages, 0, missingLimit ) ) + 1, 1.0f );
    for( size_t i = 1; i < weights.size(); ++i )
        weights[i] = weights[i - 1] * stageBaseE;

    const ets_Float2DVec half( 0.5f * float( patchA.width ), 0.5f * float( patchA.height ) );
    const int32 left = ebs_round( expectedA.x - half.x ), top = ebs_round( expectedA.y - half.y );
    // A scan width of 12 means 6 places to either side of the middle one, 13 in all, unless the
    // border of the sample cuts some off.
    const int32 reachX = ebs_round( 0.5 * scanWidthE ), reachY = ebs_round( 0.5 * scanHeightE );
    const int32 right = std::min( left + reachX, patchA.imgWidth - patchA.width );
    const int32 bottom = std::min( top + reachY, patchA.imgHeight - patchA.height );
    double mass = 0, sumX = 0, sumY = 0, sumXX = 0, sumYY = 0, sumXY = 0;
    vlf_Patch patch = patchA;
    for( int32 y = std::max( top - reachY, 0 ); y <= bottom; ++y )
    {
        // The area is a lens: rows above and below are shorter.
        const int64 distance = y - top;
        // With a reach of 6 both ways, a row 3 away from the middle loses 6 * 9 / 36 = 1 place at
        // each end, and the outermost row keeps a single one. Without vertical reach only the
        // middle row exists, and the division is avoided.
        const auto shorter = int32( reachY ? reachX * distance * distance / ( int64( reachY ) * reachY ) : 0 );
        const float dy = float( y ) + half.y - expectedA.y;
        double rowMass = 0;
        for( int32 x = std::max( left - reachX, 0 ) + shorter; x <= right - shorter; ++x )
        {
            patch.moveTo( x, y );
            vlf_Opinion opinion = vlf_Feature::unjudged();
            featureA.evaluate( patch, opinion );
            const int32 missing = opinion.missing( stages );
            if( missing >= missingLimit )
                continue;
            // Offsets are taken from the expected place to the centre of the patch, so the sums
            // below describe the deviation from the model.
            const float weight = weights[missing] * opinion.confidence, dx = float( x ) + half.x - expectedA.x;
            sumX += dx * weight;
            sumXX += dx * ( dx * weight );
            sumXY += dx * weight * dy;
            rowMass += weight;
        }
        if( rowMass > 0 )
        {
            sumY += rowMass * dy;
            sumYY += dy * dy * rowMass;
            mass += rowMass;
        }
    }

    // The expectation counts like a place seen at offset 0, so it enters the mass but not sumX or
    // sumY: a mass of 3 seen at dx = 4 together with an input activity of 1 gives a mean of 3.
    mass += inputActivityE;
    // Half the variance goes to each axis. If nothing is seen, activity 1, deviation 100 and
    // precision 200 give 5000 / 200 = 25 for each. A mass of 0 leaves share at 1 instead of
    // dividing by it.
    const double prior = inputActivityE * 0.5 * inputStdDevE * inputStdDevE, share = mass > 0 ? 1 / mass : 1;
    const double meanX = share * sumX, meanY = share * sumY;
    const auto covariance = [&]( double sumA, double productA )
    { return float( ( share * sumA - productA ) / precisionE ); };
    detectionA.addCovariance( indexA, float( expectedA.x + meanX ), float( expectedA.y + meanY ),
                              covariance( sumXX + prior, meanX * meanX ), covariance( sumXY, meanX * meanY ),
                              covariance( sumYY + prior, meanY * meanY ) );
    return float( mass );
}

void vlf_LocalTopologyLayerDetector::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "topology =         ", topologyE );
            f( "id assoc =         ", idAssocE );
            f( "mirror pan =       ", mirrorPanE );
            f( "layer arr =        ", layerArrE );
        } );
}

void vlf_LocalTopologyLayerDetector::initFeatures() const
{
    // Required even without mirroring, as each layer takes it by reference.
    const auto* const idAssoc = idAssocE.as<ebs_IntAssoc>();
    if( !idAssoc )
        ert_raiseError( "%s:\nmissing or incorrect idAssocE", "void vlf_LocalTopologyLayerDetector::initFeatures()" );
    // The flag is set last, so after an error in one of the layers the next process() starts the
    // preparation again.
    for( const ebs_ObjectRef& layer : layerArrE )
        layer.object<vlf_LocalTopologyLayer>().initFeatures( mirrorPanE, *idAssoc );
    *hasFeaturesE = true;
}

float vlf_LocalTopologyLayerDetector::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                                               egp_SpatialGraph& outGraphA ) const
{
    const auto* const topology = topologyE.as<vtp_Topology>();
    if( !topology )
        ert_raiseError( "%s:\nmissing or incorrect topologyE",
                        "float vlf_LocalTopologyLayerDetector::process( const eim_ByteImage& imageA, const "
                        "egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const" );
    if( !*hasFeaturesE )
        initFeatures();
    // Lives outside the branch because image may point to it until the last layer is done.
    eim_ByteImage converted;
    const auto* image = ebs_as<eim_ByteImage>( &imageA );
    if( !image )
    {
        converted = imageA;
        image = &converted;
    }
    vtp_Detection detection;
    detection.init( topology->ids );
    // The layers work on a copy, so input and output may be the same graph, and an error in a
    // layer leaves the output as it was.
    egp_SpatialGraph graph = inGraphA;
    float total = 0;
    for( const ebs_ObjectRef& layer : layerArrE )
        total += layer.object<vlf_LocalTopologyLayer>().process( *image, *topology, graph, detection );
    outGraphA = graph;
    // The layers put the scale of the face into the pose matrix as well; the caller gets a pure
    // rotation.
    outGraphA.principalMat = vde_unitPose( graph.principalMat );
    return total;
}
