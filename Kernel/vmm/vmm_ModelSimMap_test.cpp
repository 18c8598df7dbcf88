/*
 * Checks the map and its inverse against a table of values worked out by hand, and the limits that
 * are enforced when a map is written. The base class serves as a contrast, as it must return each
 * similarity unchanged.
 */
#include "vmm_ModelSimMap.h"

#include "ebs_testing.h"
#include "vmm_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using vmm_ModelSimMapTest = Library<vmm_initLib>;

static vmm_LogSizeSimMap mapOf( const char* fieldsA )
{
    vmm_LogSizeSimMap map;
    // Fields that the text does not name keep their defaults.
    map.fromString( ebs_String( "vmm_LogSizeSimMap 1.00 { %s }", fieldsA ) );
    return map;
}

TEST_F( vmm_ModelSimMapTest, ShiftsTheMiddleByTheSizeOfTheModel )
{
    // The shift is 0.2 - 0.1 * log10( size ): 0.1 for size 10 and -0.1 for 1000. Size 0 counts as
    // 1 and shifts by 0.2, and 5000 shifts no further than 1000.
    const vmm_LogSizeSimMap map = mapOf( "t max = 0.7 t min = 0.2 b = 0.1 a = 0.2" );
    const struct
    {
        // Each row is used in both directions. For 0.1 at size 1000 the lower factor is 1 - 0.1 /
        // 0.2 = 0.5, which gives 0.05. The rows with -1 and 1.3 show that the outer pieces go on
        // beyond 0 and 1.
        double sim, size, mapped;
    } rows[] = { { 0, 10, 0 },        { 0.1, 10, 0.15 }, { 0.5, 10, 0.6 }, { 0.7, 10, 0.8 },   { 0.85, 10, 0.9 },
                 { 1, 10, 1 },        { 0.5, 0, 0.7 },   { 0.5, 1, 0.7 },  { 0.5, 1000, 0.4 }, { 0.5, 5000, 0.4 },
                 { 0.1, 1000, 0.05 }, { -1, 10, -1.5 },  { 1.3, 10, 1.2 } };
    for( const auto& row : rows )
    {
        EXPECT_NEAR( map.map( row.sim, row.size ), row.mapped, 1e-6 ) << row.sim << " " << row.size;
        EXPECT_NEAR( map.inverseMap( row.mapped, row.size ), row.sim, 1e-6 ) << row.sim << " " << row.size;
        EXPECT_EQ( vmm_ModelSimMap().map( row.sim, row.size ), row.sim );
        EXPECT_EQ( vmm_ModelSimMap().inverseMap( row.sim, row.size ), row.sim );
    }
    // Limits of 0 and 1 make the lower factor 1 and the upper offset 0, so -1 and 2 stay. Inside,
    // the inverse takes off the shift: 0.75 - 0.25 = 0.5.
    const vmm_LogSizeSimMap all = mapOf( "t min = 0 t max = 1 a = 0.25" ); // nothing lies beside its middle
    EXPECT_EQ( all.map( -1, 1 ), -1 );
    EXPECT_EQ( all.map( 2, 1 ), 2 );
    EXPECT_EQ( all.inverseMap( 0.75, 1 ), 0.5 );
}

TEST_F( vmm_ModelSimMapTest, IsStoredOnlyWhenItKeepsWithinItsLimits )
{
    const struct
    {
        // The last two rows differ in a alone. At size 1000 the shift is 0.25 - 0.125 * 3 = -0.125
        // in the first of them and 0 in the second, which is accepted; "nothing" stands for no
        // error.
        const char *fields, *message;
    } rows[] = {
        { "cluster size cap = 0", "const:\nclusterSizeCapE < 1" },
        { "b = -1", "const:\nbE < 0" },
        { "", "const:\ntMaxE + aE > 1.0" },
        { "t max = 0.5 a = 0.25 b = 0.125", "const:\ntMinE + aE - bE * log10( double( clusterSizeCapE ) ) < 0.0" },
        { "t max = 0.5 a = 0.375 b = 0.125", "nothing" } };
    // mapOf() reads the bad values without complaint, so it takes written() to raise the error.
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { written( mapOf( row.fields ) ); } ), HasSubstr( row.message ) ) << row.fields;
}
