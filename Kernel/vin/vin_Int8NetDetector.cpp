#include "vin_Int8NetDetector.h"

#include "ebs_ObjectSSet.h"
#include "egp_GraphFit.h"
#include "eim_Warp.h"
#include "vde_Pose.h"
#include "vde_PoseEstimator.h"
#include "vin_Sample.h"
#include "vtp_Detection.h"

static constexpr const char* processSignature =
    "float vin_Int8NetDetector::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, vtp_Detection& "
    "detectionA ) const";

// A place in a heat map, and the inverse covariance that tells how certain it is.
struct vin_Int8NetDetector::Measurement
{
    ets_Float2DVec place;
    ets_Float2DMat information;
    double mass;
};

void vin_Int8NetDetector::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "name = ", nameE );
            f( "pose estimator =  ", poseEstimatorE );
            f( "ref graph =       ", refGraphE );
            f( "ref distance =    ", refDistanceE );
            f( "net =             ", netE );
            f( "one act =         ", oneActE );
            f( "zero act =        ", zeroActE );
            f( "id arr =          ", idArrE );
            f( "alt arr =         ", altArrE );
            f( "input std dev =   ", inputStdDevE );
            f( "input activity =  ", inputActivityE );
            f( "precision =       ", precisionE );
            f( "allow mirroring = ", allowMirroringE );
        } );
}

bool vin_Int8NetDetector::convert( const ebs_Object& objectA )
{
    const auto* const settings = ebs_as<ebs_ObjectSSet>( &objectA );
    if( !settings )
        return false;
    const auto set = [&]( const char* nameA, float& valueA )
    {
        if( settings->contains( nameA ) )
            valueA = float( settings->toDouble( nameA ) );
    };
    set( "input std dev", inputStdDevE );
    set( "input activity", inputActivityE );
    set( "precision", precisionE );
    if( settings->contains( "allow mirroring" ) )
        allowMirroringE = settings->toBool( "allow mirroring" );
    return true;
}

ets_Float2DAlt vin_Int8NetDetector::createSample( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                                  const vin_ImageSize& sizeA, const ets_Float2DMat& matA,
                                                  eim_ByteImage& sampleA, ege_Cluster2D& clusterA ) const
{
    const char* const signature = "ets_Float2DAlt vin_Int8NetDetector::createSample( const eim_Image& imageA, const "
                                  "egp_SpatialGraph& graphA, const vin_ImageSize& sizeA, const ets_Float2DMat& matA, "
                                  "eim_ByteImage& sampleA, ege_Cluster2D& clusterA ) const";
    const auto* const image = ebs_as<eim_ByteImage>( &imageA );
    if( !image )
        ert_raiseError( "%s:\nimageA (%s) must be eim_ByteImage", signature, imageA.classId().name() );
    egp_SpatialGraph model = refGraphE.object<egp_SpatialGraph>();
    const float scale = refDistanceE.value / refDistanceE.distance( model );
    if( !( scale > 0 && std::isfinite( scale ) ) )
        ert_raiseError( "%s:\nthe reference graph has no distance between the nodes %i and %i", signature,
                        refDistanceE.id1, refDistanceE.id2 );

    ets_Float3DMat pose = graphA.principalMat;
    if( poseEstimatorE )
        poseEstimatorE.object<vde_PoseEstimator>().process( graphA, pose );
    ets_Float3DVec angles = vde_poseVec( pose, 1 );
    angles.z = 0;
    model.transform( { {}, ets_float3DMatScale( vde_poseMat( angles, 1 ), scale ) } );
    model.transform( ets_Float3DAlt( ets_Float2DAlt( {}, matA ) ) );
    ets_Float2DAlt toSample = egp_alt2D( graphA, model, ets_RIGID_MIRROR );

    clusterA.size( 0 );
    for( const int32 id : idArrE )
    {
        const int32 known = graphA.nodeIndex( id ), index = model.nodeIndex( id );
        if( known < 0 && index < 0 )
            ert_raiseError( "%s:\nno graph has a node '%i'", signature, id );
        clusterA.append( known < 0 ? ets_xy( model.node( index ).position )
                                   : toSample.apply( ets_xy( graphA.node( known ).position ) ) );
    }
    const ets_Float2DVec shift =
        ets_float2DVecDiff( { 0.5f * float( sizeA.w ), 0.5f * float( sizeA.h ) }, clusterA.center() );
    clusterA.translate( shift );
    toSample.vec += shift;
    eim_filterWarp( sampleA, *image, toSample, sizeA.w, sizeA.h, 3, true );
    return toSample;
}

vin_Int8Image& vin_Int8NetDetector::createFImage( const eim_ByteImage& sampleA, int32 xOffsA, int32 yOffsA,
                                                  const vin_ImageSize& sizeA, vin_Int8Image& fImageA )
{
    if( !vin_ImageSize( sampleA.width(), sampleA.height() ).fits( { xOffsA, yOffsA }, sizeA ) )
        ert_raiseError( "%s:\noffset (%i,%i) out of range",
                        "vin_Int8Image& vin_NetDetector::createFImage( const eim_ByteImage& sampleA, int32 xOffsA, "
                        "int32 yOffsA, const vin_ImageSize& sizeA, vin_Int8Image& fImageA )",
                        xOffsA, yOffsA );
    fImageA.size( sizeA );
    vin_fromGrey( sampleA.row( yOffsA ) + xOffsA, sampleA.width(), fImageA );
    return fImageA;
}

vin_Int8NetDetector::Measurement vin_Int8NetDetector::measure( const vin_Int8Image& mapsA, int32 channelA,
                                                               const ets_Float2DVec& expectedA ) const
{
    const double cx = expectedA.x, cy = expectedA.y, variance = inputStdDevE * inputStdDevE;
    double mass = inputActivityE, sumX = cx * mass, sumY = cy * mass;
    double sumXX = ( variance + cx * cx ) * mass, sumYY = ( variance + cy * cy ) * mass, sumXY = cx * cy * mass;
    const double factor = 0.5625 / ( oneActE - zeroActE );
    const int32 channels = idArrE.size(), columns = mapsA.width() / channels;
    for( int32 y = 0; y < mapsA.height(); ++y )
        for( int32 x = 0; x < columns; ++x )
        {
            const double value = std::ldexp( double( mapsA.row( y )[x * channels + channelA] ), mapsA.exp() );
            const double weight = float( std::max( value - zeroActE, 0.0 ) * factor );
            sumX += weight * x;
            sumY += weight * y;
            sumXX += weight * x * x;
            sumYY += weight * y * y;
            sumXY += weight * x * y;
            mass += weight;
        }

    const double share = mass > 0 ? 1 / mass : 1, meanX = share * sumX, meanY = share * sumY;
    const double xx = share * sumXX - meanX * meanX, yy = share * sumYY - meanY * meanY;
    const double xy = share * sumXY - meanX * meanY, determinant = xx * yy - xy * xy;
    const double certainty = determinant > 0 ? precisionE / determinant : 0;
    return { { float( meanX ), float( meanY ) },
             { float( certainty * yy ), float( -certainty * xy ), float( -certainty * xy ), float( certainty * xx ) },
             mass };
}

float vin_Int8NetDetector::process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                    vtp_Detection& detectionA ) const
{
    const auto& net = netE.object<vin_Int8Net>();
    const int32 channels = idArrE.size();
    const vin_ImageSize front = net.fArea(), result = net.rArea();
    if( channels == 0 || result.w % channels != 0 || altArrE.size() < channels )
        ert_raiseError( "%s:\n%i landmarks, but %i maps into heat maps and results of %i columns", processSignature,
                        channels, altArrE.size(), result.w );
    if( oneActE == zeroActE )
        ert_raiseError( "%s:\none act and zero act are the same", processSignature );

    eim_ByteImage grey;
    ege_Cluster2D expected;
    const ets_Float2DAlt toSample = createSample( imageA, graphA, front, { 1, 0, 0, 1 }, grey, expected );
    vin_Int8Image sample, maps;
    maps.init( result.w, result.h, 0, 0 );
    ebs_ObjectStack stack;
    net.fwdMap( createFImage( grey, 0, 0, front, sample ), maps, stack );

    double total = 0;
    for( int32 i = 0; i < channels; ++i )
    {
        const auto& toMap = altArrE[i].object<ets_Float2DAlt>();
        const Measurement measurement = measure( maps, i, toMap.apply( expected[i] ) );
        total += measurement.mass;
        const ets_Float2DAlt fromImage = toSample.then( toMap );
        const ets_Float2DMat& mat = fromImage.mat;
        const ets_Float2DVec place = ets_Float2DAlt( fromImage ).invert().apply( measurement.place );
        const ets_Float2DMat information = ets_float2DMatProduct(
            { mat.xx, mat.yx, mat.xy, mat.yy }, ets_float2DMatProduct( measurement.information, mat ) );
        const int32 index = detectionA.ids().index( idArrE[i] );
        if( index == detectionA.ids().size() )
            ert_raiseError( "%s:\nnode id '%i' not part of topology\n", processSignature, idArrE[i] );
        detectionA.add( index, place.x, place.y, information.xx, information.xy, information.yy );
    }
    return float( total );
}
