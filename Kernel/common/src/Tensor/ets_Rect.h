#pragma once

#include "ebs_Fields.h"

#include <algorithm>

// What the rectangles in pixels and in float have in common.

template<class Rect>
void ets_rectFields( ebs_Fields& f, Rect& rectA )
{
    f.word( "vecMin = " );
    f.value( rectA.vecMin );
    f.word( " vecMax = " );
    f.value( rectA.vecMax );
    f.word( " " );
}

template<class Rect>
Rect ets_rectIntersection( const Rect& rect1A, const Rect& rect2A )
{
    const auto xMin = std::max( rect1A.vecMin.x, rect2A.vecMin.x ), yMin = std::max( rect1A.vecMin.y, rect2A.vecMin.y );
    return { xMin, yMin, std::max( xMin, std::min( rect1A.vecMax.x, rect2A.vecMax.x ) ),
             std::max( yMin, std::min( rect1A.vecMax.y, rect2A.vecMax.y ) ) };
}
