#include "vde_PoseEstimator.h"

#include "egp_testing.h"
#include "vde_lib.h"
#include "vde_Pose.h"

#include <gmock/gmock.h>

using vde_PoseEstimatorTest = ebs_testing::Library<vde_initLib>;

TEST_F( vde_PoseEstimatorTest, LandmarksTellThePoseOfTheirModel )
{
    const egp_SpatialGraph model = egp_testing::graphOf(
        { { 0, { -10, 0, 0 } }, { 1, { 10, 0, 0 } }, { 2, { 0, 8, 9 } }, { 3, { -6, 20, 2 } }, { 4, { 6, 20, 2 } } } );
    const ets_Float3DVec pose( 5, 15, -20 );
    const ets_Float3DMat turn = vde_poseMat( pose, 0 );
    egp_SpatialGraph seen = model;
    for( int32 i = 0; i < seen.nodeCount(); ++i )
    {
        const ets_Float3DVec turned = turn.apply( model.node( i ).position );
        seen.node( i ).position = { 100 + 3 * turned.x, 80 + 3 * turned.y, 0 };
    }
    vde_LinearPoseEstimator estimator;
    ets_Float3DMat mat;
    EXPECT_THAT( ebs_testing::raised( [&] { estimator.process( seen, mat ); } ),
                 testing::HasSubstr( "ref graph missing" ) );
    estimator.refGraph = model;
    estimator.process( seen, mat );
    ets_testing::expectNear( vde_poseVec( mat, 0 ), pose, 1 );
}
