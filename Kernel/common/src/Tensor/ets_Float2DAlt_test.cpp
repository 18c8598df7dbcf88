#include "ets_Float2DAlt.h"
#include "ets_lib.h"
#include "ets_testing.h"

#include <cmath>

using ebs_testing::raised;
using ebs_testing::read;
using ets_testing::expectNear;

using ets_Float2DAltTest = ebs_testing::Library<ets_initLibrary>;
using ets_Float3DMatTest = ets_Float2DAltTest;

constexpr double halfTurn = 3.14159265358979;

TEST( ets_Float2DVec, MeasuresSignedAngles )
{
    EXPECT_FLOAT_EQ( ets_float2DVecAngle( { 1, 0 }, { 0, 1 } ), float( halfTurn / 2 ) );
    EXPECT_FLOAT_EQ( ets_float2DVecAngle( { 0, 1 }, { 1, 0 } ), float( -halfTurn / 2 ) );
    EXPECT_EQ( ets_float2DVecAngle( { 0, 0 }, { 1, 0 } ), 0 );
    ets_Float2DVec zero;
    EXPECT_EQ( zero.normalize(), 0 );
    EXPECT_EQ( zero.x, 0 );
}

TEST( ets_Int2DVec, ConvertsAsAsked )
{
    const struct
    {
        int32 convType, x, y;
    } rows[] = { { ebs_NEAREST, 3, -2 }, { ebs_DOWN, 2, -3 }, { ebs_UP, 3, -2 } };
    for( const auto& row : rows )
    {
        ets_Int2DVec pixel;
        pixel.import( { 2.5f, -2.5f }, ebs_FloatConvType( row.convType ) );
        EXPECT_EQ( pixel.x, row.x );
        EXPECT_EQ( pixel.y, row.y );
    }
    EXPECT_EQ( ets_Int2DVec().import( ets_Float2DVec( 2.7f, -2.7f ) ).y, -2 );
    EXPECT_EQ( ( ets_Int2DVec( 3, -3 ) *= 0.5 ).y, -1 );
    EXPECT_NE(
        raised( [] { ets_Int2DVec().import( {}, ebs_FloatConvType( 0 ) ); } ).find( "unhandled conversion type" ),
        std::string::npos );
}

TEST_F( ets_Float3DMatTest, Inverts )
{
    const ets_Float3DMat mat( 2, 1, 0, 0, 1, 3, 1, 0, 1 );
    EXPECT_TRUE( ets_float3DMatProduct( mat, mat.inverse() ) == ets_Float3DMat::identity() );
    EXPECT_TRUE( ets_Float3DMat( 1, 2, 3, 2, 4, 6, 0, 0, 1 ).inverse() == ets_Float3DMat() );
    EXPECT_TRUE( ets_Float2DMat( 2, 0, 0, 4 ).invert() == ets_Float2DMat( 0.5f, 0, 0, 0.25f ) );
    EXPECT_TRUE( ets_Float2DMat( 1, 2, 2, 4 ).invert() == ets_Float2DMat() );
    ets_Float3DMat twice = ets_Float3DMat::diagonal( 2, 2, 2 );
    twice.normalizeDet();
    EXPECT_TRUE( twice == ets_Float3DMat::identity() );
}

TEST_F( ets_Float3DMatTest, RotatesAboutVectors )
{
    ets_Float3DMat mat;
    expectNear( mat.setRotation( { 0, 0, float( halfTurn / 2 ) } ).apply( { 1, 0, 0 } ), { 0, 1, 0 }, 1e-5 );
    expectNear( mat.setRotation( { float( halfTurn ) / 2, 0, 0 } ).apply( { 0, 1, 0 } ), { 0, 0, 1 }, 1e-5 );
    EXPECT_TRUE( mat.setRotation( { 0, 0, 1e-21f } ) == ets_Float3DMat::identity() );
}

// The pose is what setTiltRotation() and a turn before it put in.
TEST_F( ets_Float3DMatTest, TakesPosesApart )
{
    for( const double azimuth : { -2.0, 0.5 } )
        for( const double roll : { -0.7, 0.3 } )
        {
            ets_Float3DMat tilted, turned;
            const ets_Float3DMat pose =
                ets_float3DMatProduct( tilted.setTiltRotation( azimuth, 0.4 ), turned.setRotationZ( roll ) );
            EXPECT_NEAR( pose.tiltAngle(), 0.4, 1e-5 );
            EXPECT_NEAR( pose.azimuthAngle(), azimuth, 1e-5 );
            EXPECT_NEAR( pose.rollAngle(), roll, 1e-5 );
        }
    EXPECT_EQ( ets_Float3DMat::identity().azimuthAngle(), 0 );
    EXPECT_FLOAT_EQ( ets_Float3DMat( 0, 0, 0, 0, 0, -1, 0, 0, 0 ).azimuthAngle(), float( -halfTurn / 2 ) );
}

TEST_F( ets_Float3DMatTest, ReadsWithoutIdentity )
{
    ets_Float3DMat mat;
    read( mat, "( ( 1, 2, 3 ), ( 4, 5, 6 ), ( 7, 8, 9 ) )" );
    EXPECT_EQ( mat.at[2][1], 8 );
}

TEST_F( ets_Float2DAltTest, TurnsAndScalesAboutCentres )
{
    expectNear( ets_Float2DAlt().setRotation( halfTurn / 2, { 1, 1 } ).apply( { 2, 1 } ), { 1, 2, 0 }, 1e-5 );
    ets_Float3DAlt scaling;
    read( scaling, "ets_Float3DAlt center = ( 1, 2, 3 ) scale = 2" );
    expectNear( scaling.apply( { 2, 2, 3 } ), { 3, 2, 3 }, 1e-5 );
}

TEST_F( ets_Float2DAltTest, Inverts )
{
    const ets_Float2DAlt alt( { 1, 1 }, { 2, 0, 0, 2 } );
    const ets_Float2DAlt inverse = ets_Float2DAlt( alt ).invert();
    EXPECT_TRUE( inverse == ets_Float2DAlt( { -0.5f, -0.5f }, { 0.5f, 0, 0, 0.5f } ) );
    EXPECT_EQ( ets_Float2DAlt( { 1, 1 }, { 1, 1, 1, 1 } ).invert().vec.x, 0 );
    EXPECT_EQ( ets_Float3DAlt( alt ).invert().vec.y, -0.5f );
}

TEST_F( ets_Float2DAltTest, KeepsThePlaneInSpace )
{
    const ets_Float2DAlt alt( { 5, 6 }, { 1, 2, 3, 4 } );
    const ets_Float3DAlt inSpace( alt );
    EXPECT_TRUE( inSpace.mat == ets_Float3DMat( 1, 2, 0, 3, 4, 0, 0, 0, 1 ) );
    EXPECT_TRUE( inSpace.toFloat2DAlt() == alt );
    EXPECT_FALSE( ets_Float2DAlt( { 5, 6 }, { 1.00001f, 2, 3, 4 } ) == alt );
}

TEST_F( ets_Float2DAltTest, NamesItsKinds )
{
    EXPECT_STREQ( ets_string( ets_TRANS_SCALE_XYZ ), "ets_TRANS_SCALE_XYZ" );
    EXPECT_EQ( ets_altType( "ets_TRANS_SCALE_XYZ" ), ets_TRANS_SCALE_XYZ );
    EXPECT_EQ( raised( [] { ets_string( ets_AltType( 10 ) ); } ),
               "ert_Error ebs_String ets_string( ets_AltType altTypeA ): invalid type number '10'" );
}
