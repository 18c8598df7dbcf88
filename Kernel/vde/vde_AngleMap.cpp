/*
 * Keeps pairs of anchor angles and maps an angle through the straight pieces between them;
 * anchorFields() admits just lists of equal length with rising sources, since map() searches them
 * by halving.
 */
#include "vde_AngleMap.h"

#include "ebs_Fields.h"

#include <algorithm>
#include <cmath>

void vde_AngleMap::anchorFields( ebs_Fields& f )
{
    if( f.reading() && f.text() && f.in().accept( "anchor list:" ) )
    {
        srcArrE.free();
        dstArrE.free();
        while( !f.in().accept( "end_of_list" ) )
        {
            f.value( srcArrE.ebs_NumberArr<float>::append() );
            f.word( "->" );
            f.value( dstArrE.ebs_NumberArr<float>::append() );
        }
    }
    else
    {
        f( "src arr = ", srcArrE );
        f( "dst arr = ", dstArrE );
    }
    f.check( srcArrE.size() == dstArrE.size() && std::is_sorted( srcArrE.begin(), srcArrE.end() ),
             "each angle maps to one, in rising order" );
}

float vde_AngleMap::map( float angleA ) const
{
    if( srcArrE.size() == 0 )
        return angleA;
    const float angle = std::fabs( angleA );
    const int32 last = srcArrE.size();
    // i - 1 is the last anchor at or below the angle, i the first above it. With anchors 10 -> 12
    // and 50 -> 40, -30 gives i = 1 and share 0.5, hence -26.
    const int32 i = int32( std::upper_bound( srcArrE.begin(), srcArrE.end(), angle ) - srcArrE.begin() );
    const float x0 = i ? srcArrE[i - 1] : 0, x1 = i < last ? srcArrE[i] : 90;
    const float y0 = i ? dstArrE[i - 1] : 0, y1 = i < last ? dstArrE[i] : 90;
    // A last source of exactly 90 leaves the end piece no width; share 0 then gives its target.
    const float share = x1 == x0 ? 0 : ( angle - x0 ) / ( x1 - x0 );
    const auto mapped = float( share * y1 + ( 1 - double( share ) ) * y0 );
    return angleA > 0 ? mapped : -mapped;
}
