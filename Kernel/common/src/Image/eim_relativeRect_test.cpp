#include "eim_relativeRect.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST( eim_relativeRect, CountsFromEachEdge )
{
    const ets_IntRect region( 0, 0, 10, 10 );
    const auto corners = []( const auto& rect )
    {
        return std::vector<float>{ float( rect.vecMin.x ), float( rect.vecMin.y ), float( rect.vecMax.x ),
                                   float( rect.vecMax.y ) };
    };
    EXPECT_THAT( corners( eim_relativeRect( region, { 0.25f, 0.25f, 0.75f, 0.75f } ) ), ElementsAre( 2, 2, 8, 8 ) );
    EXPECT_THAT( corners( eim_relativeRect( { 3, 4, 13, 24 }, { 0, -0.5f, 1, 1.5f } ) ), ElementsAre( 3, -6, 13, 34 ) );
    EXPECT_THAT( corners( eim_relativeFloatRect( { 2, 2, 4, 10 }, { 0, 0.25f, 1, 0.5f } ) ),
                 ElementsAre( 2, 4, 4, 6 ) );
}
