/*
 * Checks the sign of areas, the treatment of points on borders, conversion between integer and
 * float corners, and the reading of points stored in another form. Expected values are exact,
 * since the shapes are small and simple.
 */
#include "ets_FloatPolygon.h"

#include "ebs_testing.h"
#include "ets_lib.h"

using ebs_testing::arrOf;
using ebs_testing::read;
using ebs_testing::written;

using ets_FloatPolygonTest = ebs_testing::Library<ets_initLibrary>;

static ets_FloatPolygon polygon( std::initializer_list<ets_Float2DVec> cornersA )
{
    return arrOf<ets_FloatPolygon>( cornersA );
}

TEST_F( ets_FloatPolygonTest, MeasuresSignedAreas )
{
    EXPECT_EQ( polygon( { { 0, 0 }, { 1, 0 }, { 1, 1 }, { 0, 1 } } ).area(), 1 );
    // The same square in the opposite order changes the sign.
    EXPECT_EQ( polygon( { { 0, 1 }, { 1, 1 }, { 1, 0 }, { 0, 0 } } ).area(), -1 );
    EXPECT_EQ( polygon( { { 0, 1 }, { 1, 1 } } ).area(), 0 );
}

TEST_F( ets_FloatPolygonTest, TellsInsideFromOutside )
{
    const ets_FloatPolygon square = polygon( { { 0, 0 }, { 1, 0 }, { 1, 1 }, { 0, 1 } } );
    const ets_FloatPolygon triangle = polygon( { { 0, 0 }, { 4, 0 }, { 2, 4 } } );
    const struct
    {
        const ets_FloatPolygon& polygon;
        float x, y;
        // The square's edge at y = 0 belongs to it and the one at y = 1 does not. The row y = 4
        // merely touches the tip of the triangle and crosses nothing. At y = 2 its borders are at
        // 1 and 3, so 2 is inside and 0.5 is not.
        bool isInside;
    } rows[] = { { square, 0.5f, 0.5f, true }, { square, 1.5f, 0.5f, false }, { square, 0.5f, 0, true },
                 { square, 0.5f, 1, false },   { square, -0.5f, 1, false },   { triangle, -1, 4, false },
                 { triangle, 2, 2, true },     { triangle, 0.5f, 2, false } };
    for( const auto& row : rows )
        EXPECT_EQ( row.polygon.inside( row.x, row.y ), row.isInside ) << row.x << ' ' << row.y;
}

TEST_F( ets_FloatPolygonTest, ConvertsCorners )
{
    // The fractions are cut off, and the corners start at the minimum and go along x first.
    const ets_IntPolygon corners( ets_FloatRect( 1.5f, 2.5f, 5.5f, 7.5f ) );
    EXPECT_EQ( written( corners ), "ets_IntPolygon size = 4 ( ( 1, 2 ), ( 5, 2 ), ( 5, 7 ), ( 1, 7 ) )" );
    ets_Float2DVecArr points;
    points = static_cast<const ebs_Object&>( corners );
    EXPECT_TRUE( points[2] == ets_Float2DVec( 5, 7 ) );
    EXPECT_TRUE( static_cast<const ets_Float2DVecArr&>( points ) == points );
}

TEST_F( ets_FloatPolygonTest, ReadsPointsOfOldData )
{
    ets_Int2DVecArr points;
    read( points, "Int2DVec array size = 1 ( ( 3, 4 ) )" );
    EXPECT_EQ( points[0].y, 4 );
    const int32 binary[] = { 0, 1, 5, 6 };
    // Reading into the filled array must replace the point (3, 4).
    esm_InMemStream in( binary, sizeof binary, esm_IO_BINARY );
    points.read( in );
    EXPECT_EQ( points[0].y, 6 );
}
