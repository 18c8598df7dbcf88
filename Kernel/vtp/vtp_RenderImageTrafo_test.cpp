#include "eim_RGBByteImage.h"
#include "eim_testing.h"
#include "vtp_lib.h"
#include "vtp_testing.h"

using namespace ebs_testing;
using namespace vtp_testing;
using ets_testing::expectNear;
using testing::Each;
using testing::HasSubstr;
using vtp_RenderImageTrafoTest = Library<vtp_initLib>;

// From the landmarks of a picture, which have no depth, to the face from the front.
TEST_F( vtp_RenderImageTrafoTest, DrawsAHeadFromTheFront )
{
    const vtp_RenderImageTrafo trafo = frontal();
    eim_ByteImage expected, image;
    egp_SpatialGraph expectedGraph, graph;
    trafo.process( photo( {} ), posed( {} ), expected, expectedGraph );
    EXPECT_NEAR( vde_RefDistance( 0, 1, 0 ).distance( expectedGraph ), 50, 0.1 );
    expectNear( expectedGraph.centroid(), { 80, 60, 0 }, 0.1 );

    trafo.process( photo( { 8, 20, 12 } ), fitted( { 8, 20, 12 } ), image, graph );
    for( int32 i = 0; i < graph.nodeCount(); ++i )
        expectNear( graph.node( i ).position, expectedGraph.node( i ).position, 1 );
    expectNear( vde_poseVec( graph.principalMat, 1 ), {}, 1 );
    EXPECT_LT( meanDifference( image, expected ), 4 );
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

// Whichever way the head is turned, the light counts by where it falls upon the face.
TEST_F( vtp_RenderImageTrafoTest, MirrorsFacesThatAreLitFromOneSide )
{
    const struct
    {
        ets_Float3DVec light; // on a head that looks ahead
        bool isMirrored;
    } rows[] = { { { 0, 0, 1 }, false }, { { 1, 0, 1 }, false }, { { -1, 0, 1 }, true } };
    for( const float pan : { -20.0f, -10.0f, 0.0f, 10.0f, 20.0f } )
        for( const auto& [light, isMirrored] : rows )
        {
            const egp_SpatialGraph graph = posed( { 0, pan, 0 } );
            vtp_Mesh head = vtp_testing::mesh();
            head.warp( graph );
            vtp_Renderer camera;
            camera.lightVec = graph.principalMat.apply( light );
            eim_ByteImage picture, own, image;
            camera.render( head, picture, 400, 300 );
            vtp_RenderImageTrafo trafo = frontal();
            trafo.process( picture, graph, own );
            trafo.mirrorLightLimit = 30;
            trafo.process( picture, graph, image );
            EXPECT_EQ( image == own, !isMirrored ) << pan << " " << light.x;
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
    trafo.width = 0;
    trafo.process( picture, posed( {} ), image );
    EXPECT_EQ( image.size(), 0 );
    trafo.renderer.release();
    EXPECT_THAT( raised( [&] { trafo.process( picture, posed( {} ), image ); } ),
                 HasSubstr( "missing or invalid rendererE" ) );
    trafo.refMesh.release();
    EXPECT_THAT( raised( [&] { trafo.process( picture, posed( {} ), image ); } ), HasSubstr( "refMeshE not defined" ) );
}
