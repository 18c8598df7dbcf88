/*
 * Checks the angles of specs, the score of a fresh opinion, the short form of a size and the
 * limits of a patch's moves.
 */
#include "vlf_Feature.h"

#include "ebs_testing.h"
#include "vlf_lib.h"

using vlf_FeatureTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_FeatureTest, SpecsTurnAround )
{
    vlf_Specs specs;
    for( const auto& row : { std::pair( 30, 150 ), std::pair( -30, -150 ), std::pair( 0, -180 ) } )
    {
        specs.roll = float( row.first );
        specs.mirror( 90 );
        EXPECT_EQ( specs.roll, row.second );
    }
    specs.roll = 170;
    specs.rollBy( 90 );
    EXPECT_EQ( specs.roll, -100 );
    specs.roll = -175;
    specs.rollDev = 10;
    // -175 is 185, so the ranges are 175 to 195 and 150 to 190, which share 15 degrees. Ranges
    // that do not meet give a negative overlap.
    EXPECT_EQ( specs.rollOverlap( 170, 20 ), 15 );
    EXPECT_LT( specs.rollOverlap( 0, 20 ), 0 );
    EXPECT_EQ( vlf_Opinion().score(), 0.5 );
    vlf_PatchSize size;
    ebs_testing::read( size, "(24,20)" );
    EXPECT_EQ( size.height, 20 );
    EXPECT_FALSE( vlf_Patch( 20, 20, 20, 20, 21 ).stepRight() );
    EXPECT_TRUE( vlf_Patch( 20, 20, 20, 20, 21 ).move( 0, 0 ) );
}
