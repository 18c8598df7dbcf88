#include "ets_IntRect.h"

#include "ets_FloatRect.h"
#include "ets_Rect.h"

void ets_IntRect::fields( ebs_Fields& f )
{
    ets_rectFields( f, *this );
}

void ets_IntRect::import( const ets_FloatRect& rectA )
{
    vecMin = ets_Int2DVec( rectA.vecMin );
    vecMax = ets_Int2DVec( rectA.vecMax );
}
void ets_IntRect::importRounded( const ets_FloatRect& rectA, ebs_FloatConvType convTypeA )
{
    vecMin.import( rectA.vecMin, convTypeA );
    vecMax.import( rectA.vecMax, convTypeA );
}
bool ets_IntRect::convert( const ebs_Object& objectA )
{
    return ebs_import<ets_FloatRect>( *this, objectA );
}

ets_IntRect ets_IntRect::intersect( const ets_IntRect& rectA ) const
{
    return ets_rectIntersection( *this, rectA );
}
