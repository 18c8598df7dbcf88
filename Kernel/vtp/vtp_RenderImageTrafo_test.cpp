#include "eim_RGBByteImage.h"
#include "eim_testing.h"
#include "vtp_Detection.h"
#include "vtp_lib.h"
#include "vtp_LightEstimator.h"
#include "vtp_Model.h"
#include "vtp_Renderer.h"
#include "vtp_RenderImageTrafo.h"
#include "vtp_testing.h"
#include "vtp_TopologyFit.h"

using namespace ebs_testing;
using ets_testing::expectNear;
using testing::Each;
using testing::HasSubstr;
using vtp_testing::head;
using vtp_testing::posed;
using vtp_RenderImageTrafoTest = Library<vtp_initLib>;

// Draws heads from the front, with half the distance between the eyes at 25 pixels.
static vtp_RenderImageTrafo frontal()
{
    vtp_RenderImageTrafo trafo;
    trafo.refMesh = vtp_testing::mesh();
    trafo.renderer = vtp_Renderer();
    trafo.targetDistance = vde_RefDistance( 0, 1, 50 );
    trafo.width = 160;
    trafo.height = 120;
    return trafo;
}

// A painted head as a picture of 400 x 300 shows it.
static eim_ByteImage photo( const ets_Float3DVec& poseA )
{
    eim_ByteImage paint( 400, 300 ), photo;
    for( int32 y = 0; y < 300; ++y )
        for( int32 x = 0; x < 400; ++x )
            paint.row( y )[x] = uint8( ebs_round( 128 + 60 * std::sin( x * 0.08 ) + 60 * std::sin( y * 0.1 ) ) );
    vtp_Model model;
    vtp_Mesh mesh = vtp_testing::mesh();
    mesh.warp( posed( {} ) );
    model.create( mesh, paint, false, 1 );
    model = static_cast<const ebs_Object&>( vtp_testing::mesh() );
    model.warp( posed( poseA ) );
    vtp_Renderer().render( model, photo, 400, 300 );
    return photo;
}

// From the landmarks of a picture, which have no depth, to the face from the front.
TEST_F( vtp_RenderImageTrafoTest, DrawsAHeadFromTheFront )
{
    const vtp_RenderImageTrafo trafo = frontal();
    eim_ByteImage expected, image;
    egp_SpatialGraph expectedGraph, graph;
    trafo.process( photo( {} ), posed( {} ), expected, expectedGraph );
    EXPECT_NEAR( vde_RefDistance( 0, 1, 0 ).distance( expectedGraph ), 50, 0.1 );
    expectNear( expectedGraph.centroid(), { 80, 60, 0 }, 0.1 );

    egp_SpatialGraph landmarks = posed( { 8, 20, 12 } );
    landmarks.map( ets_Float2DAlt().setIdentity() );
    vtp_Detection detection;
    detection.setFromGraph( vtp_testing::topology().ids, landmarks, 1 );
    vtp_TopologyFit fit;
    fit.topology = vtp_testing::topology();
    ets_Float3DMat rigid;
    EXPECT_LT( fit.estimate( detection, rigid, landmarks ), 1 );
    landmarks.principalMat = vde_unitPose( rigid );
    trafo.process( photo( { 8, 20, 12 } ), landmarks, image, graph );
    for( int32 i = 0; i < graph.nodeCount(); ++i )
        expectNear( graph.node( i ).position, expectedGraph.node( i ).position, 1 );
    expectNear( vde_poseVec( graph.principalMat, 1 ), {}, 1 );
    double sum = 0;
    for( int32 i = 0; i < image.size(); ++i )
        sum += std::abs( image[i] - expected[i] );
    EXPECT_LT( sum / image.size(), 4 );
}

TEST_F( vtp_RenderImageTrafoTest, TakesTheBetterSideAndAnyShape )
{
    vtp_RenderImageTrafo trafo = frontal();
    const egp_SpatialGraph turned = posed( { 0, -30, 0 } );
    const eim_ByteImage picture = photo( { 0, -30, 0 } );
    const auto drawn = [&]
    {
        eim_ByteImage image;
        trafo.process( picture, turned, image );
        return image;
    };
    const eim_ByteImage own = drawn();
    trafo.mirrorPanLimit = 40;
    EXPECT_TRUE( drawn() == own );
    trafo.mirrorPanLimit = 20;
    const eim_ByteImage mirrored = drawn();
    EXPECT_FALSE( mirrored == own );
    trafo.mirrorPanLimit = -1;
    trafo.mirrorLightLimit = 1e6f;
    EXPECT_TRUE( drawn() == own );

    // A head that is twice as long, as it is or with the landmarks' deformation.
    vtp_Mesh longHead = vtp_testing::mesh();
    longHead.transform( ets_Float3DMat::diagonal( 1, 2, 1 ) );
    trafo.targetMesh = longHead;
    for( const bool isWarped : { true, false } )
    {
        trafo.warpTargetMesh = isWarped;
        eim_ByteImage image;
        egp_SpatialGraph graph;
        trafo.process( picture, turned, image, graph );
        const ets_FloatRect longBox = graph.boundingBox(), box = head().boundingBox();
        EXPECT_NEAR( longBox.height() / longBox.width(), 2 * box.height() / box.width(), 0.05 ) << isWarped;
    }
}

TEST_F( vtp_RenderImageTrafoTest, TellsWhatIsMissing )
{
    vtp_RenderImageTrafo trafo = frontal();
    const eim_ByteImage picture = photo( {} );
    eim_ByteImage image;
    EXPECT_TRUE( trafo.handles( eim_ByteImage::record(), eim_RGBByteImage::record() ) );
    EXPECT_FALSE( trafo.handles( eim_ByteImage::record(), ebs_Object::record() ) );
    trafo.targetDistance.value = 0;
    trafo.process( picture, posed( {} ), image );
    EXPECT_THAT( image, Each( 128 ) );
    trafo.renderer.release();
    EXPECT_THAT( raised( [&] { trafo.process( picture, posed( {} ), image ); } ),
                 HasSubstr( "missing or invalid rendererE" ) );
    trafo.refMesh.release();
    EXPECT_THAT( raised( [&] { trafo.process( picture, posed( {} ), image ); } ), HasSubstr( "refMeshE not defined" ) );
}

TEST_F( vtp_RenderImageTrafoTest, TellsTheLightOnAHead )
{
    const egp_SpatialGraph graph = posed( { 0, 10, 0 } );
    vtp_Mesh mesh = vtp_testing::mesh();
    mesh.warp( graph );
    vtp_Renderer renderer;
    renderer.lightVec = { 1, 1, 4 };
    renderer.ambientIntensity = 0;
    eim_ByteImage picture;
    renderer.render( mesh, picture, 400, 300 );
    vtp_LightEstimator estimator;
    estimator.mesh = vtp_testing::mesh();
    estimator.refDistance = vde_RefDistance( 0, 1, 50 );
    const ets_FloatVec light = estimator.estimate( picture, graph );
    expectNear( ets_Float3DVec( light[0], light[1], light[2] ).normalized(), ets_Float3DVec( 1, 1, 4 ).normalized(),
                0.1 );

    const auto unknown = arrOf<ets_FloatVec>( { 0, 0, 0, 1 } );
    EXPECT_TRUE( estimator.estimate( eim_ByteImage( 5, 5 ), graph ).isEqual( unknown ) ); // less than a tenth of it
    estimator.refDistance.value = 0;
    EXPECT_TRUE( estimator.estimate( picture, graph ).isEqual( unknown ) );
    estimator.refDistance = vde_RefDistance( 0, 7, 50 );
    EXPECT_TRUE( estimator.estimate( picture, graph ).isEqual( unknown ) );
}
