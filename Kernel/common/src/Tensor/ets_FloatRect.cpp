#include "ets_FloatRect.h"

#include "ets_IntRect.h"
#include "ets_Rect.h"

void ets_FloatRect::fields( ebs_Fields& f )
{
    ets_rectFields( f, *this );
}
void ets_FloatRectObj::fields( ebs_Fields& f )
{
    f.value( rect );
}

void ets_FloatRect::import( const ets_IntRect& rectA )
{
    vecMin = ets_Float2DVec( rectA.vecMin );
    vecMax = ets_Float2DVec( rectA.vecMax );
}
void ets_FloatRect::import( const ets_FloatRectObj& objA )
{
    *this = objA.rect;
}
bool ets_FloatRect::convert( const ebs_Object& objectA )
{
    return ebs_import<ets_IntRect, ets_FloatRectObj>( *this, objectA );
}

void ets_FloatRect::setCenter( const ets_Float2DVec& centerA, double widthA, double heightA )
{
    vecMin = { float( centerA.x - widthA * 0.5 ), float( centerA.y - heightA * 0.5 ) };
    vecMax = { float( centerA.x + widthA * 0.5 ), float( centerA.y + heightA * 0.5 ) };
}

void ets_FloatRect::expand( float marginA )
{
    vecMax += { marginA, marginA };
    vecMin = { std::min( vecMin.x - marginA, vecMax.x ), std::min( vecMin.y - marginA, vecMax.y ) };
}

ets_FloatRect ets_FloatRect::scaled( float factorA ) const
{
    ets_FloatRect rect = *this;
    rect.transform( ets_Float2DAlt().setScale( factorA, center() ) );
    return rect;
}

ets_FloatRect ets_FloatRect::intersect( const ets_FloatRect& rectA ) const
{
    return ets_rectIntersection( *this, rectA );
}

void ets_FloatRect::transform( const ets_VectorMap2D& mapA )
{
    vecMin = mapA.apply( vecMin );
    vecMax = mapA.apply( vecMax );
}

void ets_FloatRect::rescale( const ets_FloatRect& rectA, const ets_IntRect& regionA, int32 widthA, int32 heightA )
{
    const auto seen = [&]( const ets_Float2DVec& cornerA )
    {
        const ets_Float2DVec offset = ets_float2DVecDiff( cornerA, ets_Float2DVec( regionA.vecMin ) );
        return ets_Float2DVec( float( double( widthA ) * offset.x / regionA.width() ),
                               float( double( heightA ) * offset.y / regionA.height() ) );
    };
    *this = { seen( rectA.vecMin ), seen( rectA.vecMax ) };
}

ets_Float2DAlt ets_FloatRect::alt( const ets_FloatRect& rectA, ets_AltType altTypeA ) const
{
    float factor = 1;
    switch( altTypeA )
    {
    case ets_IDENTITY:
        return ets_Float2DAlt().setIdentity();
    case ets_TRANS:
        break;
    case ets_TRANS_SCALE:
    case ets_RIGID:
    case ets_LINEAR:
    case ets_RIGID_MIRROR:
        factor = rectA.diagonal() / std::max( diagonal(), 1e-20f );
        break;
    default:
        ert_raiseError( "ets_Float2DAlt ets_FloatRect::alt( const ets_FloatRect& rectA, ets_AltType altTypeA ) const: "
                        "altType '%s' is not handled",
                        ets_string( altTypeA ) );
    }
    const ets_Float2DMat mat( factor, 0, 0, factor );
    return { ets_float2DVecDiff( rectA.center(), mat.apply( center() ) ), mat };
}
