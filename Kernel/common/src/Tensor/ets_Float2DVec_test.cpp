/*
 * Checks the sign of angles between plane vectors, the handling of zero vectors and each way of
 * turning float coordinates into pixels.
 */
#include "ets_Float2DVec.h"

#include "ebs_testing.h"

#include <cmath>

using ebs_testing::raised;

TEST( ets_Float2DVec, MeasuresSignedAngles )
{
    EXPECT_FLOAT_EQ( ets_float2DVecAngle( { 1, 0 }, { 0, 1 } ), float( M_PI / 2 ) );
    // Swapping the two vectors flips the sign.
    EXPECT_FLOAT_EQ( ets_float2DVecAngle( { 0, 1 }, { 1, 0 } ), float( -M_PI / 2 ) );
    EXPECT_EQ( ets_float2DVecAngle( { 0, 0 }, { 1, 0 } ), 0 );
    ets_Float2DVec zero;
    EXPECT_EQ( zero.normalize(), 0 );
    EXPECT_EQ( zero.x, 0 );
}

TEST( ets_Int2DVec, ConvertsAsAsked )
{
    const struct
    {
        // One row per conversion type, with the pixel expected for ( 2.5, -2.5 ); halves of both
        // signs tell the three types apart.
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
    // -1.5 is cut to -1, not rounded down to -2.
    EXPECT_EQ( ( ets_Int2DVec( 3, -3 ) *= 0.5 ).y, -1 );
    EXPECT_NE(
        raised( [] { ets_Int2DVec().import( {}, ebs_FloatConvType( 0 ) ); } ).find( "unhandled conversion type" ),
        std::string::npos );
}
