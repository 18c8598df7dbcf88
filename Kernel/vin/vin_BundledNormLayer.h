/*
 * Declares the normalization of bundles for float and byte images, whose layers share their
 * settings through vin_Layer. Input and output have the same area, of which the first xBundles
 * bundles in a row are read and written; the layers leave numbers to the right of them alone.
 * convertToInt8 hands the settings on to the byte layer.
 */
#pragma once

#include "vin_Layer.h"

// Each bundle at the length 1, nearly: the ground is added to its squared length.
struct vin_NormSettings
{
    const vin_ImageSize& fArea() const { return area; }
    const vin_ImageSize& rArea() const { return area; }
    // In double against overflow; a bundle of 0 counts as 1, so the image bounds xBundles too.
    vin_ImageSize reads() const { return vin_area( double( xBundles ) * std::max( bundle, 1 ), area.h ); }
    vin_ImageSize writes() const { return reads(); }
    void fields( ebs_Fields& f );

    vin_ImageSize area;
    int32 bundle = 0;
    float ground = 0.01f;
    int32 xBundles = 0; // in a row
};

class vin_BundledNormLayer : public vin_Layer<vin_Net, vin_NormSettings>
{
    K_OBJECT( vin_BundledNormLayer, vin_Net )
    void fields( ebs_Fields& f ) override { settingsFields( f ); }
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                 vin_Image& rImgA ) const override;
    ebs_ObjectRef convertToInt8() const override;
};

// Its results have the exponent -7.
class vin_BundledNormInt8Layer : public vin_Layer<vin_Int8Net, vin_NormSettings>
{
    K_OBJECT( vin_BundledNormInt8Layer, vin_Int8Net )
    using vin_Layer::vin_Layer;
    void fields( ebs_Fields& f ) override { settingsFields( f ); }
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA, vin_Int8Image& rImgA,
                 ebs_ObjectStack& stackA ) const override;
};
