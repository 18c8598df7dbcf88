/*
 * Checks affine maps of the plane and of space: building them from a centre, inverting them,
 * lifting them from 2D to 3D and back, and naming their kinds. The cases use small numbers whose
 * results can be worked out by hand. Rotated or scaled points are compared within 1e-5, while
 * inverses and round trips are compared with ==.
 */
#include "ets_Float2DAlt.h"
#include "ets_lib.h"
#include "ets_testing.h"

#include <cmath>

using ebs_testing::raised;
using ebs_testing::read;
using ets_testing::expectNear;

using ets_Float2DAltTest = ebs_testing::Library<ets_initLibrary>;

TEST_F( ets_Float2DAltTest, TurnsAndScalesAboutCentres )
{
    // A quarter turn about ( 1, 1 ) takes the offset ( 1, 0 ) to ( 0, 1 ), hence ( 1, 2 ); the
    // plane point compares as one with z = 0.
    expectNear( ets_Float2DAlt().setRotation( M_PI / 2, { 1, 1 } ).apply( { 2, 1 } ), { 1, 2, 0 }, 1e-5 );
    ets_Float3DAlt scaling;
    read( scaling, "ets_Float3DAlt center = ( 1, 2, 3 ) scale = 2" );
    expectNear( scaling.apply( { 2, 2, 3 } ), { 3, 2, 3 }, 1e-5 );
}

TEST_F( ets_Float2DAltTest, Inverts )
{
    const ets_Float2DAlt alt( { 1, 1 }, { 2, 0, 0, 2 } );
    // invert() works in place, so a copy is inverted and alt stays usable below.
    const ets_Float2DAlt inverse = ets_Float2DAlt( alt ).invert();
    EXPECT_TRUE( inverse == ets_Float2DAlt( { -0.5f, -0.5f }, { 0.5f, 0, 0, 0.5f } ) );
    // The matrix has determinant 1 * 1 - 1 * 1 = 0, and the offset has to come out as 0 too.
    EXPECT_EQ( ets_Float2DAlt( { 1, 1 }, { 1, 1, 1, 1 } ).invert().vec.x, 0 );
    EXPECT_EQ( ets_Float3DAlt( alt ).invert().vec.y, -0.5f );
}

TEST_F( ets_Float2DAltTest, KeepsThePlaneInSpace )
{
    const ets_Float2DAlt alt( { 5, 6 }, { 1, 2, 3, 4 } );
    const ets_Float3DAlt inSpace( alt );
    EXPECT_TRUE( inSpace.mat == ets_Float3DMat( 1, 2, 0, 3, 4, 0, 0, 0, 1 ) );
    EXPECT_TRUE( inSpace.toFloat2DAlt() == alt );
    // A difference of 0.00001 in one element has to count.
    EXPECT_FALSE( ets_Float2DAlt( { 5, 6 }, { 1.00001f, 2, 3, 4 } ) == alt );
}

TEST_F( ets_Float2DAltTest, NamesItsKinds )
{
    EXPECT_STREQ( ets_string( ets_TRANS_SCALE_XYZ ), "ets_TRANS_SCALE_XYZ" );
    EXPECT_EQ( ets_altType( "ets_TRANS_SCALE_XYZ" ), ets_TRANS_SCALE_XYZ );
    EXPECT_EQ( raised( [] { ets_string( ets_AltType( 10 ) ); } ),
               "ert_Error ebs_String ets_string( ets_AltType altTypeA ): invalid type number '10'" );
}
