#include "egp_testing.h"
#include "vde_lib.h"
#include "vde_Pose.h"
#include "vde_PoseEstimator.h"
#include "vde_RefDistance.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphOf;
using ets_testing::expectNear;
using vde = Library<vde_initLib>;

TEST_F( vde, PosesComeBackFromTheirMatrices )
{
    for( const int32 convention : { 0, 1 } )
    {
        for( const ets_Float3DVec& pose : { ets_Float3DVec(), { 10, 20, 30 }, { -80, 60, 170 }, { 5, -85, -91 } } )
        {
            ets_Float3DMat mat = vde_poseMat( pose, convention );
            expectNear( vde_poseVec( mat, convention ), pose, 0.01f );
            vde_poseFlipYaw( mat, convention );
            expectNear( vde_poseVec( mat, convention ), { pose.x, -pose.y, pose.z }, 0.01f );
        }
        ets_FloatVec rigid = vde_toFloatVec( { 10, 20, 30 } );
        rigid.append( 2 );
        const ets_FloatVec back = vde_rigidVec( vde_rigidMat( rigid, convention ), convention );
        expectNear( { back[0], back[1], back[2] }, { 10, 20, 30 }, 0.01f );
        EXPECT_NEAR( back[3], 2, 1e-5 );
    }
    // Tilt turns about x, pan about y; the first is applied first.
    expectNear( vde_poseMat( { 0, 30, 0 }, 0 ).apply( { 1, 0, 0 } ), { 0.8660254f, 0, 0.5f }, 1e-6f );
    expectNear( vde_poseMat( { 30, 0, 0 }, 1 ).apply( { 0, 1, 0 } ), { 0, 0.8660254f, -0.5f }, 1e-6f );
    EXPECT_THAT( raised( [] { vde_poseMat( {}, 2 ); } ), testing::HasSubstr( "unhandled convention '2'" ) );
}

TEST_F( vde, SteepPosesAreRightAngles )
{
    // Rotations about x and y by a right angle, written out, with a roll of 30 degrees about z after them.
    const float c = 0.8660254f, s = 0.5f;
    const ets_Float3DMat roll( c, -s, 0, s, c, 0, 0, 0, 1 );
    const ets_Float3DMat tiltUp( 1, 0, 0, 0, 0, 1, 0, -1, 0 ), panUp( 0, 0, -1, 0, 1, 0, 1, 0, 0 );
    const ets_Float3DMat tiltDown( 1, 0, 0, 0, 0, -1, 0, 1, 0 ), panDown( 0, 0, 1, 0, 1, 0, -1, 0, 0 );
    for( const int32 convention : { 0, 1 } )
    {
        expectNear( vde_poseVec( ets_float3DMatProduct( roll, tiltUp ), convention ), { 90, 0, 30 }, 0.01f );
        expectNear( vde_poseVec( ets_float3DMatProduct( roll, tiltDown ), convention ), { -90, 0, 30 }, 0.01f );
        expectNear( vde_poseVec( ets_float3DMatProduct( roll, panUp ), convention ), { 0, 90, 30 }, 0.01f );
        expectNear( vde_poseVec( ets_float3DMatProduct( roll, panDown ), convention ), { 0, -90, 30 }, 0.01f );
    }
}

TEST_F( vde, LandmarksTellDistances )
{
    const egp_SpatialGraph graph = graphOf( { { 1, { 0, 0, 0 } }, { 2, { 3, 4, 12 } } } );
    EXPECT_EQ( vde_nodeDistance( graph, 1, 2 ), 5 );
    EXPECT_EQ( vde_nodeDistance( graph, 1, 3 ), -1 );
    EXPECT_EQ( vde_nodeDistance( graph, 1, 1 ), -1 );
    EXPECT_EQ( vde_RefDistance( 2, 1, 0 ).distance( graph ), 13 );
}

TEST_F( vde, LandmarksTellThePoseOfTheirModel )
{
    const egp_SpatialGraph model = graphOf(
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
    EXPECT_THAT( raised( [&] { estimator.process( seen, mat ); } ), testing::HasSubstr( "ref graph missing" ) );
    estimator.refGraph = model;
    estimator.process( seen, mat );
    expectNear( vde_poseVec( mat, 0 ), pose, 1 );
}
