/*
 * Checks inversion, rotations about vectors, the splitting of a pose into its three angles, and
 * reading of bare rows. Poses are composed from known angles and must give the same angles back,
 * which ties setTiltRotation() to tiltAngle(), azimuthAngle() and rollAngle(). Singular matrices,
 * tiny angles and the upright pose cover the special cases.
 */
#include "ets_Float3DMat.h"

#include "ets_Float2DMat.h"
#include "ets_lib.h"
#include "ets_testing.h"

#include <cmath>

using ebs_testing::read;
using ets_testing::expectNear;

using ets_Float3DMatTest = ebs_testing::Library<ets_initLibrary>;

TEST_F( ets_Float3DMatTest, Inverts )
{
    const ets_Float3DMat mat( 2, 1, 0, 0, 1, 3, 1, 0, 1 );
    EXPECT_TRUE( ets_float3DMatProduct( mat, mat.inverse() ) == ets_Float3DMat::identity() );
    // The second row is twice the first, so the determinant is 4 - 4 = 0 and the zero matrix is
    // expected.
    EXPECT_TRUE( ets_Float3DMat( 1, 2, 3, 2, 4, 6, 0, 0, 1 ).inverse() == ets_Float3DMat() );
    EXPECT_TRUE( ets_Float2DMat( 2, 0, 0, 4 ).invert() == ets_Float2DMat( 0.5f, 0, 0, 0.25f ) );
    EXPECT_TRUE( ets_Float2DMat( 1, 2, 2, 4 ).invert() == ets_Float2DMat() );
    ets_Float3DMat twice = ets_Float3DMat::diagonal( 2, 2, 2 );
    // The determinant 8 calls for the factor 0.5, which gives the identity.
    twice.normalizeDet();
    EXPECT_TRUE( twice == ets_Float3DMat::identity() );
}

TEST_F( ets_Float3DMatTest, RotatesAboutVectors )
{
    ets_Float3DMat mat;
    expectNear( mat.setRotation( { 0, 0, float( M_PI / 2 ) } ).apply( { 1, 0, 0 } ), { 0, 1, 0 }, 1e-5 );
    expectNear( mat.setRotation( { float( M_PI ) / 2, 0, 0 } ).apply( { 0, 1, 0 } ), { 0, 0, 1 }, 1e-5 );
    // The length 1e-21 lies below the limit of 1e-20, so no turn is made.
    EXPECT_TRUE( mat.setRotation( { 0, 0, 1e-21f } ) == ets_Float3DMat::identity() );
}

// The pose is what setTiltRotation() and a turn before it put in.
TEST_F( ets_Float3DMatTest, TakesPosesApart )
{
    // -2.0 points to a side with negative y, which needs the sign step in azimuthAngle(); 0.5 does
    // not.
    for( const double azimuth : { -2.0, 0.5 } )
        for( const double roll : { -0.7, 0.3 } )
        {
            ets_Float3DMat tilted, turned;
            // The roll is the right-hand factor and thus acts before the tilt.
            const ets_Float3DMat pose =
                ets_float3DMatProduct( tilted.setTiltRotation( azimuth, 0.4 ), turned.setRotationZ( roll ) );
            EXPECT_NEAR( pose.tiltAngle(), 0.4, 1e-5 );
            EXPECT_NEAR( pose.azimuthAngle(), azimuth, 1e-5 );
            EXPECT_NEAR( pose.rollAngle(), roll, 1e-5 );
        }
    EXPECT_EQ( ets_Float3DMat::identity().azimuthAngle(), 0 );
    // Only the third column counts: ( 0, -1, 0 ) lies fully on its side, towards -pi / 2.
    EXPECT_FLOAT_EQ( ets_Float3DMat( 0, 0, 0, 0, 0, -1, 0, 0, 0 ).azimuthAngle(), float( -M_PI / 2 ) );
}

TEST_F( ets_Float3DMatTest, ReadsWithoutIdentity )
{
    ets_Float3DMat mat;
    read( mat, "( ( 1, 2, 3 ), ( 4, 5, 6 ), ( 7, 8, 9 ) )" );
    EXPECT_EQ( mat.at[2][1], 8 );
}
