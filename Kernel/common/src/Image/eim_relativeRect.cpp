#include "eim_relativeRect.h"

ets_IntRect eim_relativeRect( const ets_IntRect& regionA, const ets_FloatRect& fractionsA )
{
    const int32 width = regionA.width(), height = regionA.height();
    const auto fromEnd = []( float fractionA, int32 sizeA )
    { return ebs_toInt32( double( fractionA ) * sizeA - sizeA ); };
    return { regionA.vecMin.x + ebs_toInt32( width * fractionsA.vecMin.x ),
             regionA.vecMin.y + ebs_toInt32( height * fractionsA.vecMin.y ),
             regionA.vecMax.x + fromEnd( fractionsA.vecMax.x, width ),
             regionA.vecMax.y + fromEnd( fractionsA.vecMax.y, height ) };
}

ets_FloatRect eim_relativeFloatRect( const ets_FloatRect& regionA, const ets_FloatRect& fractionsA )
{
    const float width = regionA.width(), height = regionA.height();
    const auto fromEnd = []( float fractionA, float sizeA, float endA )
    { return float( double( fractionA ) * sizeA - sizeA + endA ); };
    return { regionA.vecMin.x + width * fractionsA.vecMin.x, regionA.vecMin.y + height * fractionsA.vecMin.y,
             fromEnd( fractionsA.vecMax.x, width, regionA.vecMax.x ),
             fromEnd( fractionsA.vecMax.y, height, regionA.vecMax.y ) };
}
