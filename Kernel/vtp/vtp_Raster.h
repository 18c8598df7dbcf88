#pragma once

#include "ets_Triangle3D.h"

// The pixels of a picture that a triangle covers: calls rowA( y, begin, end ) for each row with some. A pixel belongs
// to the triangle when its centre lies in it.
template<class Row>
void vtp_forEachRow( const ets_Triangle3D& triangleA, int32 widthA, int32 heightA, const Row& rowA )
{
    ets_Float2DVec bottom = ets_xy( triangleA.p1 ), middle = ets_xy( triangleA.p2 ), top = ets_xy( triangleA.p3 );
    if( bottom.y < middle.y )
        std::swap( bottom, middle );
    if( middle.y < top.y )
        std::swap( middle, top );
    if( bottom.y < middle.y )
        std::swap( bottom, middle );
    if( middle == bottom || middle == top )
        return;

    const auto slope = []( const ets_Float2DVec& fromA, const ets_Float2DVec& toA )
    { return fromA.y == toA.y ? 0 : ( toA.x - fromA.x ) / ( toA.y - fromA.y ); };
    const ets_Float2DVec opposite( top.x + ( middle.y - top.y ) * slope( top, bottom ), middle.y );
    const bool isMiddleLeft = middle.x < opposite.x;
    const ets_Float2DVec left = isMiddleLeft ? middle : opposite, right = isMiddleLeft ? opposite : middle;

    const int32 begin = std::max( ebs_round( top.y ), 0 ), end = std::min( ebs_round( bottom.y ), heightA );
    const int32 half = std::clamp( ebs_toInt32( std::ceil( middle.y - 0.5f ) ), begin, std::max( begin, end ) );
    const auto goThrough = [&]( const ets_Float2DVec& tipA, int32 beginA, int32 endA )
    {
        const float leftSlope = slope( tipA, left ), rightSlope = slope( tipA, right );
        for( int32 y = beginA; y < endA; ++y )
        {
            const float way = float( y ) + 0.5f - tipA.y;
            const int32 rowBegin = std::max( ebs_round( tipA.x + way * leftSlope ), 0 );
            const int32 rowEnd = std::min( ebs_round( tipA.x + way * rightSlope ), widthA );
            if( rowBegin < rowEnd )
                rowA( y, rowBegin, rowEnd );
        }
    };
    goThrough( top, begin, half );
    goThrough( bottom, half, end );
}
