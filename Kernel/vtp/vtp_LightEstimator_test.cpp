/*
 * Renders a head under a known light and expects the estimator to find its direction again, then
 * gives it distances that it has to refuse.
 */
#include "vtp_LightEstimator.h"

#include "vtp_lib.h"
#include "vtp_testing.h"

using namespace ebs_testing;
using namespace vtp_testing;
using ets_testing::expectNear;
using vtp_LightEstimatorTest = Library<vtp_initLib>;

TEST_F( vtp_LightEstimatorTest, TellsTheLightOnAHead )
{
    const egp_SpatialGraph graph = posed( { 0, 10, 0 } );
    vtp_Mesh mesh = vtp_testing::mesh();
    mesh.warp( graph );
    vtp_Renderer renderer;
    renderer.lightVec = { 1, 1, 4 };
    // Without ambient light the shading comes from the vector alone.
    renderer.ambientIntensity = 0;
    eim_ByteImage picture;
    renderer.render( mesh, picture, 400, 300 );
    vtp_LightEstimator estimator;
    estimator.mesh = vtp_testing::mesh();
    estimator.refDistance = vde_RefDistance( 0, 1, 50 );
    const ets_FloatVec light = estimator.estimate( picture, graph );
    // Normalized, as only the direction is compared, not the strength.
    expectNear( ets_Float3DVec( light[0], light[1], light[2] ).normalized(), ets_Float3DVec( 1, 1, 4 ).normalized(),
                0.1 );

    const auto unknown = arrOf<ets_FloatVec>( { 0, 0, 0, 1 } );
    EXPECT_TRUE( estimator.estimate( eim_ByteImage( 5, 5 ), graph ).isEqual( unknown ) ); // less than a tenth of it
    // A reference of zero is refused before it can divide the distance.
    estimator.refDistance.value = 0;
    EXPECT_TRUE( estimator.estimate( picture, graph ).isEqual( unknown ) );
    estimator.refDistance = vde_RefDistance( 0, 7, 50 );
    EXPECT_TRUE( estimator.estimate( picture, graph ).isEqual( unknown ) );
}
