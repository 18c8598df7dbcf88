/*
 * Checks the rectangle against values worked out by hand, for no landmarks, for two of them with a
 * turned pose, and for the same face enlarged.
 */
#include "vde_BoxParam.h"

#include "ebs_testing.h"
#include "egp_SpatialGraph.h"
#include "vde_lib.h"

using vde_BoxParamTest = ebs_testing::Library<vde_initLib>;

TEST_F( vde_BoxParamTest, BoxesFollowTheLandmarks )
{
    egp_SpatialGraph graph;
    vde_BoxParam param;
    EXPECT_EQ( param.box( graph ).vecMax.x, 0 );
    for( const float x : { 10, 30 } )
        graph.addNode().position = { x, 50, 0 };
    param.scale = 4;
    param.aspectRatio = 0.5f;
    param.offset = { 0.25f, 0 };
    param.poseOffset = { 1, 0, 0 };
    graph.principalMat = ets_Float3DMat( 0, -1, 0, 1, 0, 0, 0, 0, 1 );
    const ets_FloatRect box = param.box( graph ); // the landmarks lie 10 around ( 20, 50 )
    // The side is 10 * 4 = 40. The pose offset turns to ( 0, 1 ), so the centre moves by ( 10, 40
    // ) to ( 30, 90 ), and the rectangle is 20 by 80.
    EXPECT_TRUE( box == ets_FloatRect( 20, 50, 40, 130 ) ) << ebs_testing::written( box );

    graph.scale( 3, {}, graph );
    EXPECT_TRUE( param.box( graph ) == ets_FloatRect( 60, 150, 120, 390 ) ) << "a face three times as large";
}
