#include "vlf_SumTables.h"

#include "ebs_testing.h"
#include "eim_testing.h"
#include "vde_Detector.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::HasSubstr;

TEST( vlf_SumTables, RowsFollowThePatch )
{
    const eim_ByteImage image = eim_testing::picture( 50, 90 );
    const ebs_ClassId detector( 0, "vde_Detector", nullptr );
    vlf_SumTables all, some;
    all.start( image, 0, 10, detector );
    some.start( image, 12, 10, detector );
    for( const int32 y : { 0, 1, 3, 5, 9, 40, 41, 78, 80 } ) // from 9 to 40 it leaves more behind than it holds
    {
        some.cover( y, 10 );
        const vlf_Patch expected = all.patch( 8, 10, 7, y ), patch = some.patch( 8, 10, 7, y );
        EXPECT_EQ( vde_patchSum( patch, patch.sums ), vde_patchSum( expected, expected.sums ) ) << y;
        EXPECT_EQ( vde_patchSum( patch, patch.squares ), vde_patchSum( expected, expected.squares ) ) << y;
        EXPECT_EQ( patch.pixels, expected.pixels );
    }
    EXPECT_THAT( raised( [&] { all.start( image, 9, 10, detector ); } ),
                 HasSubstr( "void vde_Detector::createSectionIntImages() const:\nsectionHeightE (9) too low" ) );
    EXPECT_THAT( raised( [&] { some.cover( 80, 13 ); } ),
                 HasSubstr( "blf_Detector_updateIntImageSection:\nsectionHeightE (12) too low" ) );
    EXPECT_THAT( raised( [&] { some.cover( 81, 10 ); } ), HasSubstr( "section shift (0) zero or negative" ) );
    some.start( image, 12, 10, detector );
    EXPECT_THAT( raised( [&] { some.cover( 85, 10 ); } ), HasSubstr( "insufficient section shift (78)" ) );
}
