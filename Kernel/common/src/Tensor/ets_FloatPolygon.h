#pragma once

#include "ets_Float2DVecArr.h"
#include "ets_FloatRect.h"
#include "ets_IntRect.h"

#include <utility>
#include <vector>

// Corners in order; the last one is joined to the first.
class ets_FloatPolygon : public ets_Float2DVecArr
{
    K_OBJECT( ets_FloatPolygon, ets_Float2DVecArr )
    ets_FloatRect boundingRect() const; // without corners, the largest numbers the wrong way round
    float area() const;                 // positive when the corners go counter-clockwise where y points up
    // A point on the border belongs to one side of it, so that polygons that touch share no point.
    bool inside( float xA, float yA ) const;
    // The columns of a row of pixels that are inside, from firstA up to, but without, endA: pairs of the first one and
    // the one behind the last.
    std::vector<std::pair<int32, int32>> columnsInside( int32 yA, int32 firstA, int32 endA ) const;
    void transform( const ets_VectorMap2D& mapA );
    // Becomes srcA as seen in an image of widthA x heightA that shows the rectangle.
    void rescale( const ets_FloatPolygon& srcA, const ets_FloatRect& rectA, int32 widthA, int32 heightA );

protected:
    bool convert( const ebs_Object& objectA )
    {
        ets_Float2DVecArr::operator=( objectA );
        return true;
    }
};

class ets_IntPolygon : public ets_Int2DVecArr
{
    K_OBJECT( ets_IntPolygon, ets_Int2DVecArr )
    ets_IntPolygon() = default;
    explicit ets_IntPolygon( const ets_Float2DVecArr& arrA ) { import( arrA ); } // toward zero
    explicit ets_IntPolygon( const ets_IntRect& rectA );
    explicit ets_IntPolygon( const ets_FloatRect& rectA ) : ets_IntPolygon( ets_IntRect( rectA ) ) {}

protected:
    bool convert( const ebs_Object& objectA )
    {
        ets_Int2DVecArr::operator=( objectA );
        return true;
    }
};
