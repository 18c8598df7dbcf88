/*
 * Turns each pattern in each of the four ways and compares type and sign with a fixed table, so
 * that reordering the patterns or changing the sense of a turn is noticed.
 */
#include "vde_CellPattern.h"

#include <gtest/gtest.h>

// What becomes of each pattern, as stored features rely on it; n marks the negative.
TEST( vde_CellPattern, TurnsPatterns )
{
    const struct
    {
        // One entry for each turn, indexed by the value of vde_Turn; the rows follow the type
        // numbers. The first row says that type 0 turned right is type 3, and under the next turn
        // the negative of it.
        const char* types[4];
    } rows[] = { { { "3", "3n", "0n", "0" } },   { { "4", "4", "1", "1" } },       { { "5", "5", "2", "2" } },
                 { { "0n", "0", "3", "3n" } },   { { "1", "1", "4", "4" } },       { { "2", "2", "5", "5" } },
                 { { "6", "6", "6", "6" } },     { { "7n", "7n", "7n", "7n" } },   { { "9", "11", "11", "9" } },
                 { { "10", "8", "10", "8" } },   { { "11", "9", "9", "11" } },     { { "8", "10", "8", "10" } },
                 { { "14", "15", "12", "13" } }, { { "15", "14", "13", "12" } },   { { "13", "12", "15", "14" } },
                 { { "12", "13", "14", "15" } }, { { "17n", "17", "16", "16n" } }, { { "16", "16n", "17n", "17" } },
                 { { "18", "18", "18", "18" } } };
    for( int32 type = 0; type < vde_CellPattern::count; ++type )
        for( int32 turn = vde_RIGHT; turn <= vde_MIRROR_Y; ++turn )
        {
            bool isNegative = false;
            const int32 turned = vde_CellPattern::turned( type, vde_Turn( turn ), isNegative );
            EXPECT_EQ( std::to_string( turned ) + ( isNegative ? "n" : "" ), rows[type].types[turn] )
                << type << ' ' << turn;
        }
}
