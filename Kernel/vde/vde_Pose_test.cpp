#include "vde_Pose.h"

#include "ets_testing.h"
#include "vde_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using ets_testing::expectNear;
using vde_PoseTest = Library<vde_initLib>;

TEST_F( vde_PoseTest, PosesComeBackFromTheirMatrices )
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

TEST_F( vde_PoseTest, SteepPosesAreRightAngles )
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
