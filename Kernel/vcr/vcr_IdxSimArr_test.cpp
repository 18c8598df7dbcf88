#include "vcr_IdxSimArr.h"

#include <gtest/gtest.h>

TEST( vcr_IdxSimArrTest, KeepsTheBestPairs )
{
    const auto text = []( const vcr_IdxSimArr& pairsA )
    {
        std::string text;
        for( const vcr_IdxSim& pair : pairsA )
            text += std::to_string( pair.index ) + " ";
        return text;
    };
    vcr_IdxSimArr pairs;
    for( const vcr_IdxSim& pair : { vcr_IdxSim{ 1, 0.5f }, { 2, 0.3f }, { 3, 0.7f }, { 4, 0.2f }, { 5, 0.6f } } )
        pairs.insertBounded( pair, 3 );
    EXPECT_EQ( text( pairs ), "1 5 3 " );
    pairs.updateBounded( { 1, 0.65f }, 3 ); // is there
    EXPECT_EQ( text( pairs ), "5 1 3 " );
    pairs.updateBounded( { 7, 0.6f }, 3 ); // not better than the worst
    pairs.updateBounded( { 8, 0.8f }, 3 );
    EXPECT_EQ( text( pairs ), "1 3 8 " );
    EXPECT_EQ( pairs.popLast().index, 8 );
    pairs.reserve( 100 );
    EXPECT_GE( pairs.allocSize(), 100 );
    EXPECT_EQ( text( pairs ), "1 3 " );
}
