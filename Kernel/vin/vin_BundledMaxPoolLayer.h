/*
 * Declares max pooling for float and byte images, with settings that both layers take as a
 * parameter of vin_Layer. fields fills the settings, reads and writes derive from them the areas
 * that the windows take, and pool does the work. The float layer hands its settings to the byte
 * layer in convertToInt8.
 */
#pragma once

#include "vin_Layer.h"

// The greatest value of each channel in windows of positions.
struct vin_MaxPoolSettings
{
    const vin_ImageSize& fArea() const { return front; }
    const vin_ImageSize& rArea() const { return result; }
    vin_ImageSize reads() const;
    vin_ImageSize writes() const;
    void fields( ebs_Fields& f );
    // Defined in the source file, so it is instantiated there, for vin_Image and vin_Int8Image.
    template<class Image>
    void pool( const vin_Offset& fOffA, const vin_Offset& rOffA, const Image& fImgA, Image& rImgA ) const;

    // Numbers at a position, one for each channel.
    int32 bundle = 0;
    vin_ImageSize front;
    vin_ImageSize window;
    ets_Int2DVec step; // positions and rows from one window to the next
    vin_ImageSize result;
    vin_ImageSize steps; // windows
};

class vin_BundledMaxPoolLayer : public vin_Layer<vin_Net, vin_MaxPoolSettings>
{
    K_OBJECT( vin_BundledMaxPoolLayer, vin_Net )
    void fields( ebs_Fields& f ) override { settingsFields( f ); }
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                 vin_Image& rImgA ) const override;
    ebs_ObjectRef convertToInt8() const override;
};

class vin_BundledMaxPoolInt8Layer : public vin_Layer<vin_Int8Net, vin_MaxPoolSettings>
{
    K_OBJECT( vin_BundledMaxPoolInt8Layer, vin_Int8Net )
    using vin_Layer::vin_Layer;
    void fields( ebs_Fields& f ) override { settingsFields( f ); }
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA, vin_Int8Image& rImgA,
                 ebs_ObjectStack& stackA ) const override;
};
