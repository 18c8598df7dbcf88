/*
 * Checks that a reset clears the findings but not the roll, and that it is refused while the stack
 * is in use.
 */
#include "vlf_WayPoint.h"

#include "ebs_testing.h"
#include "vlf_lib.h"

using vlf_WayPointTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_WayPointTest, KeepsPose )
{
    vlf_WayPoint point;
    ebs_testing::read( point, "vlf_WayPoint 1.00 { roll = 8 confidence = 9 }" );
    point.reset( ets_Float2DVec( 1, 2 ) );
    EXPECT_EQ( point.roll, 8 );
    EXPECT_EQ( point.confidence, 0 );
    EXPECT_EQ( point.pos.y, 2 );
    // Stays on the stack until the test ends, so the reset below must fail.
    const ebs_ScratchObject<vlf_WayPoint> other( *point.objectStack );
    EXPECT_NE( ebs_testing::raised( [&] { point.reset( ets_Float2DVec() ); } ).find( "while objects are on stack" ),
               std::string::npos );
}
