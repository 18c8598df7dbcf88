#pragma once

#include "ebs_Object.h"
#include "ert_TmplArr.h"
#include "ets_Float2DVec.h"

class ets_FloatRect;

// A region of an image: from vecMin up to, but without, vecMax.
class ets_IntRect : public ebs_Object
{
    K_OBJECT( ets_IntRect )
    ets_IntRect() = default;
    ets_IntRect( int32 xMinA, int32 yMinA, int32 xMaxA, int32 yMaxA ) : vecMin( xMinA, yMinA ), vecMax( xMaxA, yMaxA )
    {
    }
    ets_IntRect( const ets_Int2DVec& vecMinA, const ets_Int2DVec& vecMaxA ) : vecMin( vecMinA ), vecMax( vecMaxA ) {}
    explicit ets_IntRect( const ets_FloatRect& rectA ) { import( rectA ); }
    void fields( ebs_Fields& f ) override;

    void import( const ets_FloatRect& rectA ); // toward zero
    void importRounded( const ets_FloatRect& rectA, ebs_FloatConvType convTypeA );
    void set( int32 x1A, int32 y1A, int32 x2A, int32 y2A ) { *this = { x1A, y1A, x2A, y2A }; }

    int32 width() const { return vecMax.x - vecMin.x; }
    int32 height() const { return vecMax.y - vecMin.y; }
    bool isEmpty() const { return vecMin.x == vecMax.x || vecMin.y == vecMax.y; }
    bool inside( int32 xA, int32 yA ) const
    {
        return vecMin.x <= xA && xA < vecMax.x && vecMin.y <= yA && yA < vecMax.y;
    }
    ets_IntRect intersect( const ets_IntRect& rectA ) const; // empty when they are apart

    ets_Int2DVec vecMin;
    ets_Int2DVec vecMax;

protected:
    bool convert( const ebs_Object& objectA );
};

using ets_IntRectArr = ert_TmplArr<ets_IntRect>;
