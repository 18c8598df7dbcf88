#pragma once

#include "ets_Float2DAlt.h"

class ets_IntRect;

// A rectangle along the axes. Nothing keeps its minimum below its maximum.
class ets_FloatRect : public ebs_Object
{
    K_OBJECT( ets_FloatRect )
    ets_FloatRect() = default;
    ets_FloatRect( float xMinA, float yMinA, float xMaxA, float yMaxA ) : vecMin( xMinA, yMinA ), vecMax( xMaxA, yMaxA )
    {
    }
    ets_FloatRect( const ets_Float2DVec& vecMinA, const ets_Float2DVec& vecMaxA ) : vecMin( vecMinA ), vecMax( vecMaxA )
    {
    }
    ets_FloatRect( const ets_Float2DVec& centerA, double widthA, double heightA )
    {
        setCenter( centerA, widthA, heightA );
    }
    explicit ets_FloatRect( const ets_IntRect& rectA ) { import( rectA ); }
    explicit ets_FloatRect( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override;

    void import( const ets_IntRect& rectA );
    void import( const class ets_FloatRectObj& objA );
    void set( float x1A, float y1A, float x2A, float y2A ) { *this = { x1A, y1A, x2A, y2A }; }
    void setCenter( const ets_Float2DVec& centerA, double widthA, double heightA );

    using ebs_Object::operator==;
    bool operator==( const ets_FloatRect& rectA ) const { return vecMin == rectA.vecMin && vecMax == rectA.vecMax; }
    bool isEmpty() const { return vecMin.x == vecMax.x || vecMin.y == vecMax.y; }
    float width() const { return vecMax.x - vecMin.x; }
    float height() const { return vecMax.y - vecMin.y; }
    float area() const { return width() * height(); }
    float diagonal() const { return float( ets_float2DVecDiff( vecMax, vecMin ).norm() ); }
    ets_Float2DVec center() const { return ets_float2DVecSum( vecMin, vecMax ) *= 0.5f; }

    void expand( float marginA ); // a negative margin shrinks, at most to a point
    ets_FloatRect scaled( float factorA ) const;
    ets_FloatRect intersect( const ets_FloatRect& rectA ) const; // empty when they are apart
    void transform( const ets_VectorMap2D& mapA );               // corner by corner
    // Becomes rectA as seen in an image of widthA x heightA that shows the region.
    void rescale( const ets_FloatRect& rectA, const ets_IntRect& regionA, int32 widthA, int32 heightA );
    ets_Float2DAlt alt( const ets_FloatRect& rectA, ets_AltType altTypeA ) const; // carries this one onto rectA

    ets_Float2DVec vecMin;
    ets_Float2DVec vecMax;

protected:
    bool convert( const ebs_Object& objectA );
};

class ets_FloatRectObj : public ebs_Object
{
    K_OBJECT( ets_FloatRectObj )
    void fields( ebs_Fields& f ) override;

    ets_FloatRect rect;
};
