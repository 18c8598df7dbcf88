#pragma once

#include "eim_NumberImage.h"

class eim_FloatImage : public eim_NumberImage<float>
{
    K_OBJECT( eim_FloatImage, eim_Image )
    void fields( ebs_Fields& f ) override;

    using eim_NumberImage<float>::operator*=;
    eim_Image& operator*=( float factorA );
    float min() const; // 0 without pixels
    float max() const;

    using eim_Image::paint;
    // From the least value to the greatest, and only at its own size.
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const override;
    void warp( const eim_Image& imageA, const ets_Float2DAlt& altA, int32 widthA, int32 heightA ) override;

protected:
    bool convert( const ebs_Object& objectA ) { return convertImage( objectA ); }
};
