#include "ets_FloatRect.h"

#include "ebs_testing.h"
#include "ets_IntRect.h"
#include "ets_lib.h"

using ebs_testing::raised;
using ebs_testing::written;

using ets_RectTest = ebs_testing::Library<ets_initLibrary>;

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
