#pragma once

#include "ebs_Complex.h"
#include "eim_NumberImage.h"

// Results are cut to their low 16 bits.
class eim_ShortImage : public eim_NumberImage<int16>
{
    K_OBJECT( eim_ShortImage, eim_Image )
    void fields( ebs_Fields& f ) override;

    // Takes values of minA to maxA, spread over -32767 to 32767.
    eim_ShortImage& import( const eim_Image& imageA, ebs_CmplConvType typeA, float minA, float maxA );

    using eim_Image::paint;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const override;

protected:
    bool convert( const ebs_Object& objectA );
};
