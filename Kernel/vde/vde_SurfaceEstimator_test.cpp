/*
 * Turns a surface of one point with a head, and checks the error when there is no surface.
 */
#include "vde_SurfaceEstimator.h"

#include "egp_testing.h"
#include "eim_ByteImage.h"
#include "vde_lib.h"

#include <gmock/gmock.h>

using egp_testing::graphOf;
using vde_SurfaceEstimatorTest = ebs_testing::Library<vde_initLib>;

TEST_F( vde_SurfaceEstimatorTest, SurfacesTurnWithTheHead )
{
    vde_StdSurfaceEstimator estimator;
    egp_SpatialGraph head;
    // A quarter turn about the z axis: ( x, y ) becomes ( -y, x ), so ( 2, 3 ) goes to ( -3, 2 ).
    head.principalMat = ets_Float3DMat( 0, -1, 0, 1, 0, 0, 0, 0, 1 );
    EXPECT_THAT( ebs_testing::raised( [&] { estimator.process( head ); } ),
                 testing::HasSubstr( "graphE not defined" ) );
    estimator.graph = graphOf( { { 1, { 2, 3, 4 } } } );
    // The empty image does no harm, as this estimator ignores it.
    const egp_SpatialGraph surface = estimator.process( eim_ByteImage(), head );
    EXPECT_EQ( surface.node( 0 ).position.x, -3 );
    EXPECT_EQ( surface.node( 0 ).position.y, 2 );
    EXPECT_TRUE( surface.principalMat == head.principalMat );
}
