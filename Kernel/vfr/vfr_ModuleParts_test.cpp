#include "vfr_ModuleParts.h"

#include "egp_testing.h"
#include "evc_testing.h"
#include "vfr_lib.h"

using vfr_ModulePartsTest = ebs_testing::Library<vfr_initLib>;

TEST_F( vfr_ModulePartsTest, SmallAndUnsureFacesLoseTheirCue )
{
    const struct
    {
        float minEyeDistance;
        float minConfidence;
        bool isWorth;
    } rows[] = { { 50, 0.5f, true }, { -1, -1, true }, { 51, -1, false }, { -1, 0.6f, false } };
    epi_CommonDCR carrier;
    carrier.set( epi_MAIN_VISUAL_CUE, evc_testing::floatCue( { 9 } ) );
    carrier.confidence( 0.5f );
    carrier.set( epi_MAIN_SPATIAL_GRAPH, egp_testing::graphAt( { { 10, 10, 0 }, { 40, 50, 0 } } ) );
    for( const auto& row : rows )
    {
        epi_CommonDCR face = carrier.branch();
        EXPECT_EQ( vfr_isWorthCue( face, row.minEyeDistance, row.minConfidence ), row.isWorth );
        EXPECT_EQ( face.contains( epi_MAIN_VISUAL_CUE ), row.isWorth );
    }
    carrier.set( epi_MAIN_SPATIAL_GRAPH, egp_testing::graphAt( { { 10, 10, 0 } } ) );
    EXPECT_FALSE( vfr_isWorthCue( carrier, 0, -1 ) ) << "without eyes";
}
