#pragma once

#include "vin_Convolution.h"
#include "vin_Layer.h"

// Each position of the result has a bundle of sums: those of the products of each kernel with a window of the front.
struct vin_ConvSettings
{
    const vin_ImageSize& fArea() const { return front; }
    const vin_ImageSize& rArea() const { return result; }
    vin_ImageSize reads() const;
    vin_ImageSize writes() const { return vin_area( double( steps.w ) * std::max( kernels.count, 1 ), steps.h ); }
    void fields( ebs_Fields& f );
    template<class Windows, class Image>
    void map( Windows& windowsA, const vin_Offset& rOffA, Image& rImgA ) const;

    vin_KernelShape kernels;
    vin_ImageSize front;
    ets_Int2DVec step = { 1, 1 }; // positions and rows from one window to the next
    vin_ImageSize steps;          // windows
    vin_ImageSize result;
};

// The same where each result is the greatest sum in a group of windows, the others being forgotten.
struct vin_ConvPoolSettings
{
    const vin_ImageSize& fArea() const { return front; }
    const vin_ImageSize& rArea() const { return result; }
    vin_ImageSize reads() const;
    vin_ImageSize writes() const
    {
        return vin_area( double( poolSteps.w ) * std::max( kernels.count, 1 ), poolSteps.h );
    }
    void fields( ebs_Fields& f );
    template<class Windows, class Image>
    void map( Windows& windowsA, const vin_Offset& rOffA, Image& rImgA ) const;

    vin_KernelShape kernels;
    vin_ImageSize front;
    ets_Int2DVec convStep = { 1, 1 }; // columns, not positions, from one window to the next; rows of windows touch
    vin_ImageSize poolSize;           // windows in a group
    vin_ImageSize poolSteps;          // groups, which are poolSize * convStep apart
    vin_ImageSize result;
};

template<class Settings>
class vin_ConvLayer : public vin_Layer<vin_Net, Settings>
{
public:
    using Base = vin_Layer<vin_Net, Settings>;
    using Base::operator=;
    void fields( ebs_Fields& f ) override;
    void free() override;
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                 vin_Image& rImgA ) const override;
    float minWeight() const override { return weightImageArrE.minValue(); }
    float maxWeight() const override { return weightImageArrE.maxValue(); }
    bool hasNaN() const override { return weightImageArrE.hasNaN(); }

protected:
    vin_ImageArr weightImageArrE;
    int32 rExpE = -6; // for the 8-bit form

private:
    ebs_TurnedRows kernelsE; // the weights once more
};

template<class Settings>
class vin_ConvInt8Layer : public vin_Layer<vin_Int8Net, Settings>
{
public:
    using Base = vin_Layer<vin_Int8Net, Settings>;
    using Base::operator=;
    vin_ConvInt8Layer() = default;
    vin_ConvInt8Layer( const Settings& settingsA, const vin_ImageArr& weightImageArrA, int32 rExpA );
    void fields( ebs_Fields& f ) override;
    void free() override;
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA, vin_Int8Image& rImgA,
                 ebs_ObjectStack& stackA ) const override;

private:
    vin_Int8ImageArr weightImageArrE;
    int32 rExpE = -6;
    vin_Int8Kernels kernelsE; // the weights once more
};

class vin_BundledConvLayer : public vin_ConvLayer<vin_ConvSettings>
{
    K_OBJECT( vin_BundledConvLayer, vin_Net )
    void fields( ebs_Fields& f ) override { vin_ConvLayer::fields( f ); }
    ebs_ObjectRef convertToInt8() const override;
};

class vin_BundledConvPoolFwdLayer : public vin_ConvLayer<vin_ConvPoolSettings>
{
    K_OBJECT( vin_BundledConvPoolFwdLayer, vin_Net )
    void fields( ebs_Fields& f ) override { vin_ConvLayer::fields( f ); }
    ebs_ObjectRef convertToInt8() const override;
};

class vin_BundledConvInt8Layer : public vin_ConvInt8Layer<vin_ConvSettings>
{
    K_OBJECT( vin_BundledConvInt8Layer, vin_Int8Net )
    using vin_ConvInt8Layer::vin_ConvInt8Layer;
    void fields( ebs_Fields& f ) override { vin_ConvInt8Layer::fields( f ); }
};

class vin_BundledConvPoolInt8Layer : public vin_ConvInt8Layer<vin_ConvPoolSettings>
{
    K_OBJECT( vin_BundledConvPoolInt8Layer, vin_Int8Net )
    using vin_ConvInt8Layer::vin_ConvInt8Layer;
    void fields( ebs_Fields& f ) override { vin_ConvInt8Layer::fields( f ); }
    int32 fBundle() const { return settingsE.kernels.bundle; }
    int32 rBundle() const { return settingsE.kernels.count; }
};
