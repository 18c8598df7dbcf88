#include "ebs_testing.h"
#include "ets_FloatPolygon.h"
#include "ets_lib.h"
#include "ets_Triangle3D.h"

using ebs_testing::arrOf;
using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;

using ets_RectTest = ebs_testing::Library<ets_initLibrary>;
using ets_FloatPolygonTest = ets_RectTest;
using ets_Triangle3DTest = ets_RectTest;

TEST_F( ets_RectTest, HoldPointsUpToTheirMaximum )
{
    const ets_IntRect rect( 0, 0, 10, 5 );
    EXPECT_TRUE( rect.inside( 9, 4 ) );
    EXPECT_FALSE( rect.inside( 10, 4 ) );
    EXPECT_FALSE( rect.inside( 9, 5 ) );
    EXPECT_TRUE( ets_IntRect( 3, 3, 3, 8 ).isEmpty() );
}

TEST_F( ets_RectTest, IntersectionsAreNeverInverted )
{
    EXPECT_EQ( written( ets_IntRect( 0, 0, 10, 10 ).intersect( { 5, 5, 20, 20 } ) ),
               written( ets_IntRect( 5, 5, 10, 10 ) ) );
    EXPECT_EQ( written( ets_IntRect( 0, 0, 2, 2 ).intersect( { 5, 5, 8, 8 } ) ), written( ets_IntRect( 5, 5, 5, 5 ) ) );
    EXPECT_TRUE( ets_FloatRect( 0, 0, 1, 1 ).intersect( { 2, 2, 3, 3 } ) == ets_FloatRect( 2, 2, 2, 2 ) );
}

TEST_F( ets_RectTest, GrowsAndMoves )
{
    ets_FloatRect rect( 0, 0, 2, 2 );
    EXPECT_TRUE( rect.scaled( 2 ) == ets_FloatRect( -1, -1, 3, 3 ) );
    rect.expand( -2 );
    EXPECT_TRUE( rect == ets_FloatRect( 0, 0, 0, 0 ) );
    rect.rescale( { 110, 60, 300, 250 }, { 100, 50, 300, 250 }, 100, 50 );
    EXPECT_TRUE( rect == ets_FloatRect( 5, 2.5f, 100, 50 ) );
    EXPECT_TRUE( ets_FloatRect( { 1, 1 }, 2, 4 ) == ets_FloatRect( 0, -1, 2, 3 ) );
    EXPECT_TRUE( ets_FloatRect( static_cast<const ebs_Object&>( ets_IntRect( 1, 2, 3, 4 ) ) ) ==
                 ets_FloatRect( 1, 2, 3, 4 ) );
}

TEST_F( ets_RectTest, FitsMapsBetweenRectangles )
{
    const ets_FloatRect from( 0, 0, 2, 2 ), to( 10, 10, 14, 14 );
    EXPECT_TRUE( from.alt( to, ets_TRANS_SCALE ) == ets_Float2DAlt( { 10, 10 }, { 2, 0, 0, 2 } ) );
    EXPECT_TRUE( from.alt( to, ets_TRANS ) == ets_Float2DAlt( { 11, 11 }, { 1, 0, 0, 1 } ) );
    EXPECT_NE( raised( [&] { from.alt( to, ets_TRANS_SCALE_XYZ ); } ).find( "'ets_TRANS_SCALE_XYZ' is not handled" ),
               std::string::npos );
}

static ets_FloatPolygon polygon( std::initializer_list<ets_Float2DVec> cornersA )
{
    return arrOf<ets_FloatPolygon>( cornersA );
}

TEST_F( ets_FloatPolygonTest, MeasuresSignedAreas )
{
    EXPECT_EQ( polygon( { { 0, 0 }, { 1, 0 }, { 1, 1 }, { 0, 1 } } ).area(), 1 );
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
        bool isInside;
    } rows[] = { { square, 0.5f, 0.5f, true }, { square, 1.5f, 0.5f, false }, { square, 0.5f, 0, true },
                 { square, 0.5f, 1, false },   { square, -0.5f, 1, false },   { triangle, -1, 4, false },
                 { triangle, 2, 2, true },     { triangle, 0.5f, 2, false } };
    for( const auto& row : rows )
        EXPECT_EQ( row.polygon.inside( row.x, row.y ), row.isInside ) << row.x << ' ' << row.y;
}

TEST_F( ets_FloatPolygonTest, ConvertsCorners )
{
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
    esm_InMemStream in( binary, sizeof binary, esm_IO_BINARY );
    points.read( in );
    EXPECT_EQ( points[0].y, 6 );
}

TEST_F( ets_Triangle3DTest, HoldsPointsAndMapsThem )
{
    const ets_Float3DVecArr points =
        arrOf<ets_Float3DVecArr>( { { 0, 0, 1 }, { 4, 0, 2 }, { 0, 4, 3 }, { 6, 3, 0 }, { 2, 3, 0 }, { 2, 7, 0 } } );
    ets_Triangle3D triangle, moved;
    triangle.set( { 0, 1, 2 }, points );
    moved.set( { 4, 3, 5 }, points );
    EXPECT_TRUE( triangle.inside( { 1, 1 } ) );
    EXPECT_FALSE( triangle.inside( { 3, 3 } ) );
    EXPECT_TRUE( triangle.alt( moved ) == ets_Float2DAlt( { 2, 3 }, { 1, 0, 0, 1 } ) );
    read( triangle, "ets_Triangle3D 1.00 { p3 = ( 7, 8, 9 ) p1 = ( 1, 2, 3 ) }" );
    EXPECT_EQ( triangle.p3.z, 9 );
    EXPECT_EQ( triangle.p2.x, 4 );
}

TEST( ets_Line, MeetsOtherLines )
{
    const ets_Line line( { 0, 0 }, { 1, 0 } );
    EXPECT_EQ( line.intersectParam( { { 2, 5 }, { 0, 1 } } ), 2 );
    EXPECT_EQ( line.intersectParam( { { 2, 5 }, { 3, 0 } } ), 3.4028234663852886e+38 );
}
