/*
 * Checks that angles are mapped linearly between anchors, alike for both signs.
 */
#include "vlf_AngleMap.h"

#include "ebs_testing.h"
#include "vlf_lib.h"

using vlf_AngleMapTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_AngleMapTest, MapsAngles )
{
    vlf_AngleMap map;
    EXPECT_EQ( map.map( 12 ), 12 );
    ebs_testing::read( map, "vlf_AngleMap 1.00 anchor list: 30 -> 20 60 -> 50 end_of_list" );
    // 75 is halfway from 60 to 90 and gives 70, halfway from 50 to 90, so 90 stays in place
    // without an anchor of its own.
    for( const auto& row : { std::pair( 15, 10 ), std::pair( -45, -35 ), std::pair( 75, 70 ), std::pair( 0, 0 ) } )
        EXPECT_FLOAT_EQ( map.map( float( row.first ) ), float( row.second ) );
    ebs_testing::read( map, "vlf_AngleMap 1.00 anchor list: 90 -> 75 end_of_list" );
    EXPECT_FLOAT_EQ( map.map( 90 ), 75 ) << "a profile";
}
