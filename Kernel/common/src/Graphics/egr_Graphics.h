#pragma once

#include "ebs_Object.h"

class egr_Bitmap;

// A surface to draw on. What a surface does not override draws nothing. Images, graphs and point sets get a const one
// to paint themselves on; they choose colours on a clone of it, which draws on the same picture.
class egr_Graphics : public ebs_Object
{
    K_OBJECT( egr_Graphics )
    virtual int32 width() const { return 0; }
    virtual int32 height() const { return 0; }
    virtual void setColor( int32 /*redA*/, int32 /*greenA*/, int32 /*blueA*/ ) {} // 0 to 255 each
    virtual void drawLine( int32 /*x1A*/, int32 /*y1A*/, int32 /*x2A*/, int32 /*y2A*/ ) const {}
    virtual void drawRect( int32 /*xA*/, int32 /*yA*/, int32 /*widthA*/, int32 /*heightA*/ ) const {} // a filled one
    virtual void drawBall( int32 /*xA*/, int32 /*yA*/, int32 /*radiusA*/ ) const {}
    virtual void drawPoint( int32 /*xA*/, int32 /*yA*/, int32 /*sizeA*/ ) const {}
    // Stretches a rectangle of the bitmap over the one on the surface, which comes first.
    virtual void drawBitmap( int32 /*xA*/, int32 /*yA*/, int32 /*widthA*/, int32 /*heightA*/,
                             const egr_Bitmap& /*bitmapA*/, int32 /*srcXA*/, int32 /*srcYA*/, int32 /*srcWidthA*/,
                             int32 /*srcHeightA*/ ) const
    {
    }
    virtual void refresh() const {} // shows what was drawn
};

class egr_GraphicsPtr : public ert_TmplPtr<egr_Graphics>
{
public:
    using ert_TmplPtr<egr_Graphics>::ert_TmplPtr;
    using ert_TmplPtr<egr_Graphics>::operator=;
    egr_GraphicsPtr& operator=( const ebs_ObjectPtr& objectPtrA ); // refuses what is no surface
};
