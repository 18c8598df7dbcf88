#include "ets_FloatPolygon.h"

#include <limits>

ets_FloatRect ets_FloatPolygon::boundingRect() const
{
    constexpr float most = std::numeric_limits<float>::max();
    ets_FloatRect rect( most, most, -most, -most );
    for( const ets_Float2DVec& corner : *this )
    {
        rect.vecMin = { std::min( rect.vecMin.x, corner.x ), std::min( rect.vecMin.y, corner.y ) };
        rect.vecMax = { std::max( rect.vecMax.x, corner.x ), std::max( rect.vecMax.y, corner.y ) };
    }
    return rect;
}

float ets_FloatPolygon::area() const
{
    if( size() < 3 )
        return 0;
    float sum = 0;
    for( int32 i = 0; i < size(); ++i )
    {
        const ets_Float2DVec &from = ( *this )[i], &to = ( *this )[( i + 1 ) % size()];
        sum += from.x * to.y - to.x * from.y;
    }
    return 0.5f * sum;
}

bool ets_FloatPolygon::inside( float xA, float yA ) const
{
    bool isInside = false;
    for( int32 i = 0; size() > 2 && i < size(); ++i )
    {
        const ets_Float2DVec &from = ( *this )[i], &to = ( *this )[( i + 1 ) % size()];
        if( ( from.y > yA ) == ( to.y > yA ) )
            continue;
        const float along = ( from.y - yA ) / ( from.y - to.y );
        if( from.x + along * ( to.x - from.x ) >= xA )
            isInside = !isInside;
    }
    return isInside;
}

void ets_FloatPolygon::transform( const ets_VectorMap2D& mapA )
{
    for( ets_Float2DVec& corner : *this )
        corner = mapA.apply( corner );
}

void ets_FloatPolygon::rescale( const ets_FloatPolygon& srcA, const ets_FloatRect& rectA, int32 widthA, int32 heightA )
{
    const float xScale = float( widthA ) / rectA.width(), yScale = float( heightA ) / rectA.height();
    *this = srcA;
    for( ets_Float2DVec& corner : *this )
        corner = { ( corner.x - rectA.vecMin.x ) * xScale, ( corner.y - rectA.vecMin.y ) * yScale };
}

ets_IntPolygon::ets_IntPolygon( const ets_IntRect& rectA )
{
    append( rectA.vecMin );
    append( { rectA.vecMax.x, rectA.vecMin.y } );
    append( rectA.vecMax );
    append( { rectA.vecMin.x, rectA.vecMax.y } );
}
