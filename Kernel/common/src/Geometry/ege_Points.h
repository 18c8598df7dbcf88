#pragma once

#include "egr_Graphics.h"
#include "ets_Float2DVec.h"

// What the point sets in the plane and in space have in common.

template<class Cluster>
auto ege_center( const Cluster& clusterA )
{
    typename Cluster::value_type center;
    for( const auto& point : clusterA )
        center += point;
    return center *= clusterA.size() ? float( 1.0 / clusterA.size() ) : 0;
}

// The sum of the squared distances from a centre.
template<class Cluster>
float ege_spread( const Cluster& clusterA, const typename Cluster::value_type& centerA )
{
    float sum = 0;
    for( typename Cluster::value_type point : clusterA )
        sum = float( sum + ( point -= centerA ).sqrNorm() );
    return sum;
}

// How much larger one spread is than another, as a length. Coincident points are blown up as far as it goes.
inline float ege_scale( float srcSpreadA, float dstSpreadA )
{
    return float( srcSpreadA < 1e-20f ? std::sqrt( dstSpreadA * 1e20 ) : std::sqrt( dstSpreadA / srcSpreadA ) );
}

template<class Cluster>
void ege_scaleAbout( Cluster& clusterA, float factorA, const typename Cluster::value_type& centerA )
{
    for( auto& point : clusterA )
    {
        point -= centerA;
        point *= factorA;
        point += centerA;
    }
}

template<class Cluster>
void ege_append( Cluster& clusterA, const Cluster& otherA )
{
    const int32 count = otherA.size(); // first: the other may be this one
    for( int32 i = 0; i < count; ++i )
        clusterA.append( otherA[i] );
}

template<class Cluster>
void ege_paintPoints( const Cluster& clusterA, const egr_Graphics& graphicsA, int32 xA, int32 yA )
{
    egr_GraphicsPtr pen;
    pen = graphicsA.clone();
    pen->setColor( 0, 255, 0 );
    for( const auto& point : clusterA )
    {
        ets_Int2DVec pixel;
        pixel.import( { point.x, point.y }, ebs_NEAREST );
        pen->drawPoint( pixel.x + xA, pixel.y + yA, 2 );
    }
}
