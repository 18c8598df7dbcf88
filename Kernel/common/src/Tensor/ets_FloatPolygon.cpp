/*
 * Measures, tests and maps polygons whose last corner is joined to the first. The point test and
 * the pixel ranges share forEachCrossing, so they agree on which border points belong to the
 * inside. Overlapping parts follow the even-odd rule.
 */
#include "ets_FloatPolygon.h"

#include <limits>

ets_FloatRect ets_FloatPolygon::boundingRect() const
{
    constexpr float most = std::numeric_limits<float>::max();
    // Starts inverted, so that the first corner replaces both ends.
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

// Calls workA with the column of each place where a row crosses the border.
template<class Work>
static void forEachCrossing( const ets_FloatPolygon& polygonA, float yA, const Work& workA )
{
    const int32 size = polygonA.size();
    for( int32 i = 0; size > 2 && i < size; ++i )
    {
        const ets_Float2DVec &from = polygonA[i], &to = polygonA[( i + 1 ) % size];
        // A corner exactly on the row counts as below it, so a corner shared by two edges is not
        // counted twice. Level edges are skipped too, which keeps the division from meeting zero.
        if( ( from.y > yA ) == ( to.y > yA ) )
            continue;
        const float along = ( from.y - yA ) / ( from.y - to.y );
        workA( from.x + along * ( to.x - from.x ) );
    }
}

bool ets_FloatPolygon::inside( float xA, float yA ) const
{
    bool isInside = false;
    // Counts crossings at or right of the point. A left border is therefore outside and a right
    // one inside.
    forEachCrossing( *this, yA, [&]( float crossing ) { isInside ^= crossing >= xA; } );
    return isInside;
}

std::vector<std::pair<int32, int32>> ets_FloatPolygon::columnsInside( int32 yA, int32 firstA, int32 endA ) const
{
    std::vector<int32> borders; // the first columns behind the crossings
    forEachCrossing( *this, float( yA ),
                     [&]( float crossing ) {
                         // Crossings at 1 and 3 give 2 and 4, hence columns 2 and 3, as inside()
                         // would. The inner maximum keeps the clamp valid when endA is below
                         // firstA.
                         borders.push_back( std::clamp( ebs_toInt32( std::floor( crossing ) + 1 ), firstA,
                                                        std::max( firstA, endA ) ) );
                     } );
    // Crossings come in the order of the edges; pairing needs them from left to right.
    std::sort( borders.begin(), borders.end() );
    std::vector<std::pair<int32, int32>> columns;
    for( size_t i = 0; i + 1 < borders.size(); i += 2 )
        if( borders[i] < borders[i + 1] )
            columns.emplace_back( borders[i], borders[i + 1] );
    return columns;
}

void ets_FloatPolygon::transform( const ets_VectorMap2D& mapA )
{
    for( ets_Float2DVec& corner : *this )
        corner = mapA.apply( corner );
}

void ets_FloatPolygon::rescale( const ets_FloatPolygon& srcA, const ets_FloatRect& rectA, int32 widthA, int32 heightA )
{
    // The rectangle must have width and height, as both are divisors.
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
