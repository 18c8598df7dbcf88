/*
 * Declares fully connected layers for floats and for 8-bit numbers, which share their settings.
 * The settings tell the base template the areas, and the layers add weights and the computation. A
 * layer of floats can produce its 8-bit form, for which it carries the exponent of the result.
 */
#pragma once

#include "vin_Layer.h"

// Each result value has a weight image for the whole front area.
struct vin_FullSettings
{
    const vin_ImageSize& fArea() const { return front; }
    const vin_ImageSize& rArea() const { return result; }
    // One pass reads the whole front area and writes the whole result area.
    vin_ImageSize reads() const { return front; }
    vin_ImageSize writes() const { return result; }
    void fields( ebs_Fields& f );

    vin_ImageSize front;
    vin_ImageSize result;
};

class vin_FullLayer : public vin_Layer<vin_Net, vin_FullSettings>
{
    K_OBJECT( vin_FullLayer, vin_Net )
    void fields( ebs_Fields& f ) override;
    void free() override { gradImageArrE.free(); } // the weights stay
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                 vin_Image& rImgA ) const override;
    float minWeight() const override { return weightImageArrE.minValue(); }
    float maxWeight() const override { return weightImageArrE.maxValue(); }
    bool hasNaN() const override { return weightImageArrE.hasNaN(); }
    ebs_ObjectRef convertToInt8() const override;

private:
    // One image per result value, row by row.
    vin_ImageArr weightImageArrE;
    vin_ImageArr gradImageArrE; // of the training
    // Results are in steps of two to this power: -6 covers -2 to 127 / 64.
    int32 rExpE = -6;           // for the 8-bit form
};

class vin_FullInt8Layer : public vin_Layer<vin_Int8Net, vin_FullSettings>
{
    K_OBJECT( vin_FullInt8Layer, vin_Int8Net )
    vin_FullInt8Layer() = default;
    vin_FullInt8Layer( const vin_FullSettings& settingsA, const vin_ImageArr& weightImageArrA, int32 rExpA );
    void fields( ebs_Fields& f ) override;
    // Unlike the form for floats, this drops the weights, so fwdMap() has nothing to work with
    // afterwards.
    void free() override { weightImageArrE.free(); }
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA, vin_Int8Image& rImgA,
                 ebs_ObjectStack& stackA ) const override;

private:
    vin_Int8ImageArr weightImageArrE;
    // fwdMap() gives this exponent to its result image.
    int32 rExpE = -6;
};
