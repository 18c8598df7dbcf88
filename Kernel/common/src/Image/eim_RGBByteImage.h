/*
 * Declares the image of RGB pixels, built on eim_TypedImage, with overrides for streaming,
 * arithmetic, painting, resampling and mirroring. Construction from an object is an assignment to
 * an empty image, so both accept the same sources. The operators change the image in place and
 * return it as eim_Image.
 */
#pragma once

#include "ebs_RGBByte.h"
#include "eim_TypedImage.h"

// Sums and differences stay within 0 to 255.
class eim_RGBByteImage : public eim_TypedImage<ebs_RGBByte>
{
    K_OBJECT( eim_RGBByteImage, eim_Image )
    eim_RGBByteImage() = default;
    explicit eim_RGBByteImage( const ebs_Object& objectA ) { *this = objectA; }
    eim_RGBByteImage& operator=( const egr_Bitmap& bitmapA );

    esm_OutStream& write( esm_OutStream& outA ) const override; // picture io types give picture files
    esm_InStream& read( esm_InStream& inA ) override;
    void fields( ebs_Fields& f ) override;

    eim_Image& operator+=( const eim_Image& imageA ) override;
    eim_Image& operator-=( const eim_Image& imageA ) override;

    using eim_Image::paint;
    void paint( const egr_Graphics& graphicsA ) const { paint( graphicsA, 0, 0 ); }
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const override;
    egr_Bitmap& convertTo( egr_Bitmap& bitmapA ) const override;

    // Returns the part of the source that the result stands for, which is smaller than the section
    // where halving drops odd last columns or rows.
    ets_IntRect rescale( const eim_Image& imageA, int32 widthA, int32 heightA ) override;
    ets_IntRect rescale( const eim_Image& imageA, const ets_IntRect& sectionA, int32 widthA, int32 heightA ) override;
    void warp( const eim_Image& imageA, const ets_Float2DAlt& altA, int32 widthA, int32 heightA ) override;
    void mirrorX() override { mirrorColumns(); }
    void mirrorY() override { mirrorRows(); }

protected:
    // Returns false if the object is of no kind that can become RGB pixels.
    bool convert( const ebs_Object& objectA );
};
