#pragma once

#include "ets_Triangle3D.h"

// Whether data may ask for a picture of that size. A few hundred pixels a side are usual for faces.
inline bool vtp_isPictureSize( int32 widthA, int32 heightA )
{
    return widthA >= 0 && heightA >= 0 && int64( widthA ) * heightA <= 1 << 24 && std::max( widthA, heightA ) <= 32768;
}

// The side of a triangle, from its upper to its lower end. Neighbours agree on where it lies.
struct vtp_Edge
{
    vtp_Edge( const ets_Float2DVec& upperA, const ets_Float2DVec& lowerA )
        : upper( upperA ), slope( lowerA.y == upperA.y ? 0 : ( lowerA.x - upperA.x ) / ( lowerA.y - upperA.y ) )
    {
    }
    float xAt( float yA ) const { return upper.x + ( yA - upper.y ) * slope; }

    ets_Float2DVec upper;
    float slope;
};

// The pixels of a picture that a triangle covers: calls rowA( y, begin, end ) for each row with some. A pixel belongs
// to the triangle when its centre lies in it.
template<class Row>
void vtp_forEachRow( const ets_Triangle3D& triangleA, int32 widthA, int32 heightA, const Row& rowA )
{
    ets_Float2DVec top = ets_xy( triangleA.p1 ), middle = ets_xy( triangleA.p2 ), bottom = ets_xy( triangleA.p3 );
    if( middle.y < top.y )
        std::swap( middle, top );
    if( bottom.y < middle.y )
        std::swap( bottom, middle );
    if( middle.y < top.y )
        std::swap( middle, top );

    const vtp_Edge whole( top, bottom ), upper( top, middle ), lower( middle, bottom );
    const int32 end = std::min( ebs_round( bottom.y ), heightA );
    for( int32 y = std::max( ebs_round( top.y ), 0 ); y < end; ++y )
    {
        const float center = float( y ) + 0.5f;
        const float x1 = whole.xAt( center ), x2 = ( center < middle.y ? upper : lower ).xAt( center );
        const int32 rowBegin = std::max( ebs_round( std::min( x1, x2 ) ), 0 );
        const int32 rowEnd = std::min( ebs_round( std::max( x1, x2 ) ), widthA );
        if( rowBegin < rowEnd )
            rowA( y, rowBegin, rowEnd );
    }
}
