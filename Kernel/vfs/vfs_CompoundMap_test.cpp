#include "vfs_CompoundMap.h"

#include "vfs_testing.h"

using namespace ebs_testing;
using namespace vfs_testing;
using testing::HasSubstr;

using vfs_CompoundMapTest = Library<vfs_initLib>;

TEST_F( vfs_CompoundMapTest, JoinsTheResultsOfOtherMaps )
{
    const std::string identity = "vfs_IdentityMap 1.00 ",
                      plus = "vfs_TransVecMap 1.00 vec = " + text( { 10, 20 } ) + " ",
                      second = "vfs_SubVecMap 1.00 offset = 1 size = 1 ";
    // The weight is the product with ( 1, 0 ).
    const std::string biMap = "vfs_BiMap 1.00 scalar map = vfs_KernelScalarMap 1.00 kernel = est_IdentityKernel 1.00 "
                              "vec = " +
                              text( { 1, 0 } ) + " map Q = " + identity + "map R = " + plus;
    const std::string ranges = "offs 1 = 2 size 1 = 2 offs 2 = 0 size 2 = 2 ";
    const std::string local =
        "vfs_LocalMapArr 1.00 size arr = ebs_IntArr size = 2 ( 2, 3 ) map arr = ebs_ObjectArr size = 2 ";
    const struct
    {
        std::string map;
        Values in, out;
    } rows[] = {
        { "vfs_SplitMap 1.00 " + ranges + "map 1 = " + plus + "map 2 = " + second, { 1, 2, 3, 4 }, { 13, 24, 2 } },
        { "vfs_SplitMap 1.00 " + ranges + "map 1 = NULL map 2 = NULL", { 1, 2, 3, 4 }, {} },
        { local + identity + "NULL", { 1, 2, 3, 4, 5 }, { 1, 2 } },
        { local + plus + second, { 1, 2, 3, 4, 5 }, { 11, 22, 4 } },
        { biMap + "weight pre map = NULL main pre map = NULL", { 0.25f, 2 }, { 7.75f, 17 } },
        { biMap + "weight pre map = " + plus + "main pre map = NULL", { 1, 2 }, { -99, -198 } },
        { biMap + "weight pre map = NULL main pre map = " + plus, { 0.25f, 2 }, { 17.75f, 37 } } };
    for( const auto& row : rows )
        EXPECT_THAT( mapped( row.map, row.in ), isNear( row.out ) ) << row.map;

    const struct
    {
        std::string map;
        Values in;
        const char* message;
    } refusals[] = {
        { "vfs_SplitMap 1.00 " + ranges + "map 1 = NULL map 2 = NULL", { 1, 2, 3 }, "size too small" },
        { local + identity + identity, { 1 }, "vector size (1) differs from local size sum (5)" },
        { "vfs_BiMap 1.00 scalar map = NULL map Q = NULL map R = NULL weight pre map = NULL main pre map = NULL",
          { 1 },
          "Missing or incorrect scalar map" } };
    for( const auto& row : refusals )
        EXPECT_THAT( raised( [&] { mapped( row.map, row.in ); } ), HasSubstr( row.message ) ) << row.map;
}

// Two prototypes with weights of 1 and 3, which their products with ( 1, 3 ) tell.
TEST_F( vfs_CompoundMapTest, MixesMapsByTheirPrototypes )
{
    const std::string maps = "vfs_KernelMap 1.00 vec arr = ets_FloatVecArr ets_FloatVecArr version = 1.00 size = 2 ( " +
                             text( { 1, 0 } ) + ", " + text( { 0, 1 } ) +
                             " ) kernel arr = ebs_ObjectArr size = 1 est_IdentityKernel 1.00 map arr = ebs_ObjectArr "
                             "size = 2 vfs_IdentityMap 1.00 vfs_TransVecMap 1.00 vec = " +
                             text( { 4, 4 } );
    const auto parts = []( const char* mainA, const char* weightA, const char* fixedA, float fixedWeightA,
                           float bypassA ) -> std::string
    {
        return ebs_String( " main pre map = %s weight pre map = %s fixed map = %s fixed weight = %g bypass weight = %g",
                           mainA, weightA, fixedA, fixedWeightA, bypassA )
            .text();
    };
    const char *const identity = "vfs_IdentityMap 1.00", *const none = "NULL";
    const std::string swap = "vfs_SplitMap 1.00 offs 1 = 1 size 1 = 1 offs 2 = 0 size 2 = 1 map 1 = vfs_IdentityMap "
                             "1.00 map 2 = vfs_IdentityMap 1.00";
    const std::string sum = " spheric = false additive = true", list = " spheric = false additive = false",
                      sphere = " spheric = true additive = true";
    const struct
    {
        std::string settings;
        Values in, out;
    } rows[] = {
        { sum + parts( none, none, none, 1, 0 ), { 1, 3 }, { 4, 6 } },
        { list + parts( none, none, none, 1, 0 ), { 1, 3 }, { 0.25f, 0.75f, 3.75f, 5.25f } },
        { sum + parts( swap.c_str(), none, none, 1, 0 ), { 1, 3 }, { 6, 4 } },
        { sum + parts( none, swap.c_str(), none, 1, 0 ), { 1, 3 }, { 2, 4 } },
        { list + parts( none, none, identity, 4, 2 ), { 1, 3 }, { 0.1f, 0.3f, 1.5f, 2.1f, 0.4f, 1.2f, 0.2f, 0.6f } },
        { sphere + parts( none, none, none, 1, 0 ), { 0, 3 }, { 0.496139f, 0.868243f } },
        { sum + parts( none, none, none, 1, 0 ), { 0, 0 }, { 0, 0 } },
    };
    for( const auto& row : rows )
        EXPECT_THAT( mapped( maps + row.settings, row.in ), isNear( row.out ) ) << row.settings;
    EXPECT_THAT( raised(
                     [&] {
                         mapped( maps + rows[0].settings, { 1, 2, 3 } );
                     } ),
                 HasSubstr( "size (3) differs from that of the prototypes (2)" ) );
}
