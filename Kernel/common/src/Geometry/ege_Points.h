#pragma once

#include "egr_Graphics.h"
#include "ets_Float3DMat.h"

#include <limits>

// What the point sets in the plane and in space have in common.

// How many points a grid has: none when a side is negative.
inline int32 ege_gridSize( int32 nxA, int32 nyA, int32 nzA = 1 )
{
    int64 count = 1;
    for( const int32 side : { nxA, nyA, nzA } )
    {
        count *= std::max( side, 0 );
        if( count > std::numeric_limits<int32>::max() )
            ert_raiseError( "a grid cannot have %i x %i x %i points", nxA, nyA, nzA );
    }
    return int32( count );
}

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

// The sum of b * transposed a, seen from the centres of both.
template<class DstPoints, class SrcPoints>
ets_Float3DMat ege_crossSums( const DstPoints& dstA, const SrcPoints& srcA )
{
    const auto dstCenter = ege_center( dstA );
    const auto srcCenter = ege_center( srcA );
    ets_Float3DMat sums;
    for( int32 i = 0; i < srcA.size(); ++i )
    {
        const ets_Float3DVec a = ets_float3DVecDiff( srcA[i], srcCenter ), b = ets_float3DVecDiff( dstA[i], dstCenter );
        sums += { b.x * a.x, b.x * a.y, b.x * a.z, b.y * a.x, b.y * a.y, b.y * a.z, b.z * a.x, b.z * a.y, b.z * a.z };
    }
    return sums;
}

// Whether points lie in a plane, as far as rounding lets their own cross sums tell.
inline bool ege_isFlat( const ets_Float3DMat& squareA )
{
    const float xx = squareA.at[0][0], yy = squareA.at[1][1], zz = squareA.at[2][2];
    return zz * 1e8f < xx + yy || squareA.det() <= 1e-5f * xx * yy * zz;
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
