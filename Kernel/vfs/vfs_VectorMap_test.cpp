#include "vfs_VectorMap.h"

#include "vfs_testing.h"

#include <cmath>

using namespace ebs_testing;
using namespace vfs_testing;
using testing::HasSubstr;

using vfs_VectorMapTest = Library<vfs_initLib>;

TEST_F( vfs_VectorMapTest, MapsVectors )
{
    const struct
    {
        std::string map;
        Values in, out;
    } rows[] = { { "vfs_IdentityMap 1.00", { 1, 2 }, { 1, 2 } },
                 { "vfs_TransVecMap 1.00 vec = " + text( { 10, 20 } ), { 1, 2 }, { 11, 22 } },
                 { "vfs_SubVecMap 1.00 offset = 0 size = -1", { 1, 2 }, { 1, 2 } },
                 { "vfs_SubVecMap 1.00 offset = 2 size = -1", { 1, 2 }, {} },
                 { "vfs_SubVecMap 1.00 offset = 1 size = 1", { 1, 2, 3 }, { 2 } } };
    for( const auto& row : rows )
        EXPECT_THAT( mapped( row.map, row.in ), isNear( row.out ) ) << row.map;

    const struct
    {
        const char* map;
        Values in;
        const char* message;
    } refusals[] = { { "vfs_SubVecMap 1.00 offset = 3 size = -1", { 1, 2 }, "const:\ninput vector too small" },
                     { "vfs_SubVecMap 1.00 offset = 1 size = 5", { 1, 2, 3, 4 }, "input vector too small" },
                     { "vfs_SubVecMap 1.00 offset = -1 size = 1", { 1, 2 }, "a range begins and ends within" } };
    for( const auto& row : refusals )
        EXPECT_THAT( raised( [&] { mapped( row.map, row.in ); } ), HasSubstr( row.message ) ) << row.map;
}

TEST_F( vfs_VectorMapTest, TurnsCoordinatesIntoAnglesAndBack )
{
    const float angle = std::asin( 0.6f ), pi = float( M_PI );
    const struct
    {
        Values plain, polar;
    } rows[] = { { { 3, 4 }, { angle, 5 } },
                 { { 3, -4 }, { pi - angle, 5 } },
                 { { -3, -4 }, { angle - pi, 5 } },
                 { { 2, 0, 0 }, { pi / 2, 0, 2 } },
                 { { 0, 3, 0, -4 }, { 0, angle, pi, 5 } },
                 { { 0, 0 }, { 0, 0 } },
                 { { 7 }, { 7 } },
                 { {}, {} } };
    for( const auto& row : rows )
    {
        EXPECT_THAT( mapped( "vfs_PolarMap 1.00 to polar = true", row.plain ), isNear( row.polar ) );
        EXPECT_THAT( mapped( "vfs_PolarMap 1.00 to polar = false", row.polar ), isNear( row.plain ) );
    }
}
