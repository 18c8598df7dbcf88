#include "ebs_Random.h"

#include <gtest/gtest.h>

TEST( ebs_Random, GoesThroughItsSequence )
{
    EXPECT_EQ( ebs_random( 1 ), 16807 );
    EXPECT_EQ( ebs_random( 0 ), 16807 );
    EXPECT_EQ( ebs_random( 16807 ), 282475249 );
    EXPECT_EQ( ebs_random( 0x7FFFFFFF ), ebs_random( 0x7FFFFFFE ) );
    EXPECT_EQ( ebs_random( -1 ), ebs_random( 0x7FFFFFFE ) );
    const double first = ebs_randomDouble( 0 );
    EXPECT_EQ( first, 16807 * 4.656612875245797e-10 );
    EXPECT_EQ( ebs_randomDouble( first ), 282475249 * 4.656612875245797e-10 );
}
