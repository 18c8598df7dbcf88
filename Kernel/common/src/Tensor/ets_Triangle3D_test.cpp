#include "ets_Triangle3D.h"

#include "ebs_testing.h"
#include "ets_lib.h"

using ebs_testing::arrOf;
using ebs_testing::read;

using ets_Triangle3DTest = ebs_testing::Library<ets_initLibrary>;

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
