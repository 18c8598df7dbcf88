#include "ets_Triangle3D.h"

#include "ebs_Fields.h"

void ets_Triangle3D::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "p1 = ", p1 );
            f( "p2 = ", p2 );
            f( "p3 = ", p3 );
        } );
}

bool ets_Triangle3D::operator==( const ebs_Object& objectA ) const
{
    const auto* const other = ebs_as<ets_Triangle3D>( &objectA );
    return other && p1 == other->p1 && p2 == other->p2 && p3 == other->p3;
}

void ets_Triangle3D::set( const ets_Int3DVec& indicesA, const ets_Float3DVecArr& pointsA )
{
    p1 = pointsA[indicesA.x];
    p2 = pointsA[indicesA.y];
    p3 = pointsA[indicesA.z];
}
void ets_Triangle3D::set( const ets_Int3DVec& indicesA, const ets_Float2DVecArr& pointsA )
{
    p1 = pointsA[indicesA.x];
    p2 = pointsA[indicesA.y];
    p3 = pointsA[indicesA.z];
}

ets_FloatRect ets_Triangle3D::boundingRect() const
{
    return { std::min( { p1.x, p2.x, p3.x } ), std::min( { p1.y, p2.y, p3.y } ), std::max( { p1.x, p2.x, p3.x } ),
             std::max( { p1.y, p2.y, p3.y } ) };
}

bool ets_Triangle3D::inside( const ets_Float2DVec& pA ) const
{
    const auto isLeftOf = [&pA]( const ets_Float3DVec& fromA, const ets_Float3DVec& toA )
    { return ( pA.y - fromA.y ) * ( toA.x - fromA.x ) > ( pA.x - fromA.x ) * ( toA.y - fromA.y ); };
    const bool side = isLeftOf( p2, p3 );
    return side == isLeftOf( p1, p2 ) && side == isLeftOf( p3, p1 );
}

// The edges that leave the first corner, as columns.
static ets_Float2DMat edges( const ets_Triangle3D& triangleA )
{
    const ets_Float3DVec &p1 = triangleA.p1, &p2 = triangleA.p2, &p3 = triangleA.p3;
    return { p2.x - p1.x, p3.x - p1.x, p2.y - p1.y, p3.y - p1.y };
}

ets_Float2DAlt ets_Triangle3D::alt( const ets_Triangle3D& otherA ) const
{
    const ets_Float2DMat mat = ets_float2DMatProduct( edges( otherA ), edges( *this ).invert() );
    return { ets_float2DVecDiff( ets_xy( otherA.p1 ), mat.apply( ets_xy( p1 ) ) ), mat };
}
