#include "ets_Line.h"

#include <gtest/gtest.h>

TEST( ets_Line, MeetsOtherLines )
{
    const ets_Line line( { 0, 0 }, { 1, 0 } );
    EXPECT_EQ( line.intersectParam( { { 2, 5 }, { 0, 1 } } ), 2 );
    EXPECT_EQ( line.intersectParam( { { 2, 5 }, { 3, 0 } } ), 3.4028234663852886e+38 );
}
