#pragma once

#include "ebs_Object.h"
#include "ets_Float2DVec.h"

class egr_Graphics;
class ets_FloatRect;
class ets_VectorMap2D;

// What has a place in the plane.
class ege_Object2D : public ebs_Object
{
    K_OBJECT( ege_Object2D )
    virtual ets_Float2DVec center() const = 0;
    virtual void translate( const ets_Float2DVec& vecA ) = 0;
    virtual void scale( float factorA, const ets_Float2DVec& centerA ) = 0;
    virtual void rotate( float angleA, const ets_Float2DVec& centerA ) = 0;
    virtual void map( const ets_VectorMap2D& mapA ) = 0;

    // Becomes the other object, which may be this one, as seen in an image of that size that shows the section.
    virtual void rescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float tgtWidthA,
                          float tgtHeightA ) = 0;
    // The way back, out of the image.
    virtual void invRescale( const ege_Object2D& object2DA, const ets_FloatRect& sectionA, float srcWidthA,
                             float srcHeightA ) = 0;

    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const;
    void paint( const egr_Graphics& graphicsA, const ets_Int2DVec& vecA ) const { paint( graphicsA, vecA.x, vecA.y ); }
};
