/*
 * Declares the activation layers in two families, one for float images and one for 8-bit images
 * with an exponent. In both, a base class walks over the rows of the area and a derived class
 * supplies mapRow() for one row. All of them share settings that consist of a single area, since
 * the result is as large as what is read. A float layer may offer convertToInt8(), which gives its
 * partner in the other family.
 */
#pragma once

#include "vin_Layer.h"

// Layers that change each value by itself, some after they have added that of a bias image.

struct vin_ActSettings
{
    // Front and result are the same area, and it is read and written as a whole, so these four
    // agree. Changing one alone would let the checks of the areas pass for sizes that mapRow()
    // does not keep to.
    const vin_ImageSize& fArea() const { return area; }
    const vin_ImageSize& rArea() const { return area; }
    vin_ImageSize reads() const { return area; }
    vin_ImageSize writes() const { return area; }
    void fields( ebs_Fields& f ) { f( "r area = ", area ); }

    vin_ImageSize area;
};

class vin_ActLayer : public vin_Layer<vin_Net, vin_ActSettings>
{
public:
    using vin_Layer::operator=;
    void fields( ebs_Fields& f ) override { settingsFields( f ); }
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                 vin_Image& rImgA ) const override;

protected:
    // Both pointers are already at the start of the area's row, and yA counts from the top of the
    // area.
    virtual void mapRow( int32 yA, const float* inA, float* outA ) const = 0; // as many values as the area is wide
};

// Adds a bias image to the input before the function is applied. The image must hold the whole
// area, starting at its own top left corner; fwdMap() checks this before it touches a row.
class vin_BiasedActLayer : public vin_ActLayer
{
public:
    using vin_ActLayer::operator=;
    void fields( ebs_Fields& f ) override;
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                 vin_Image& rImgA ) const override;
    // The biases are the only weights here, so these three tell about them alone.
    float minWeight() const override { return biasE.min(); }
    float maxWeight() const override { return biasE.max(); }
    bool hasNaN() const override { return biasE.hasNaN(); }

protected:
    vin_Image biasE;
};

// 1 / ( 1 + e^-x ), nearly: see fastFermi(). It has no 8-bit form.
class vin_BiasedFermiLayer : public vin_BiasedActLayer
{
    K_OBJECT( vin_BiasedFermiLayer, vin_Net )
    void fields( ebs_Fields& f ) override { vin_BiasedActLayer::fields( f ); }
    // Afterwards minWeight() is 0.
    void free() override { biasE.free(); }

protected:
    void mapRow( int32 yA, const float* inA, float* outA ) const override;
};

// Does not override free(), so its biases are still there after that call; a test holds it to
// this.
class vin_BiasedTanhLayer : public vin_BiasedActLayer
{
    K_OBJECT( vin_BiasedTanhLayer, vin_Net )
    void fields( ebs_Fields& f ) override { vin_BiasedActLayer::fields( f ); }
    ebs_ObjectRef convertToInt8() const override;

protected:
    void mapRow( int32 yA, const float* inA, float* outA ) const override;
};

// Has no weights, so its 8-bit form needs the settings alone.
class vin_TanhLayer : public vin_ActLayer
{
    K_OBJECT( vin_TanhLayer, vin_Net )
    void fields( ebs_Fields& f ) override { vin_ActLayer::fields( f ); }
    ebs_ObjectRef convertToInt8() const override;

protected:
    void mapRow( int32 yA, const float* inA, float* outA ) const override;
};

// Clips to the range from -1 to 1.
class vin_ClinActLayer : public vin_ActLayer
{
    K_OBJECT( vin_ClinActLayer, vin_Net )
    void fields( ebs_Fields& f ) override { vin_ActLayer::fields( f ); }
    ebs_ObjectRef convertToInt8() const override;

protected:
    void mapRow( int32 yA, const float* inA, float* outA ) const override;
};

// 0 in place of what is negative.
class vin_RlinActLayer : public vin_ActLayer
{
    K_OBJECT( vin_RlinActLayer, vin_Net )
    void fields( ebs_Fields& f ) override { vin_ActLayer::fields( f ); }
    ebs_ObjectRef convertToInt8() const override;

protected:
    void mapRow( int32 yA, const float* inA, float* outA ) const override;
};

// The 8-bit counterpart of vin_ActLayer. A value v stands for v * 2^exp, so fwdMap() also sets the
// exponent of the result and tells mapRow() that of the input.
class vin_Int8ActLayer : public vin_Layer<vin_Int8Net, vin_ActSettings>
{
public:
    using vin_Layer::operator=;
    using vin_Layer::vin_Layer;
    void fields( ebs_Fields& f ) override { settingsFields( f ); }
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA, vin_Int8Image& rImgA,
                 ebs_ObjectStack& stackA ) const override;

protected:
    // Clipping and rectifying leave the scale as it is; a layer whose results have a fixed range
    // overrides this.
    virtual int32 resultExp( int32 expA ) const { return expA; }
    virtual void mapRow( int32 yA, const int8* inA, int32 expA, int8* outA ) const = 0;
};

class vin_TanhInt8Layer : public vin_Int8ActLayer
{
    K_OBJECT( vin_TanhInt8Layer, vin_Int8Net )
    using vin_Int8ActLayer::vin_Int8ActLayer;
    void fields( ebs_Fields& f ) override { vin_Int8ActLayer::fields( f ); }

protected:
    // tanh() lies between -1 and 1, which steps of 1/128 spread over all 8 bits whatever the
    // input's exponent: 0.5 is 64, while 1 itself has to be 127.
    int32 resultExp( int32 ) const override { return -7; }
    void mapRow( int32 yA, const int8* inA, int32 expA, int8* outA ) const override;
};

// Adds 8-bit biases whose exponent need not be that of the input; mapRow() brings both to one
// scale.
class vin_BiasedTanhInt8Layer : public vin_Int8ActLayer
{
    K_OBJECT( vin_BiasedTanhInt8Layer, vin_Int8Net )
    vin_BiasedTanhInt8Layer() = default;
    // Takes the biases as floats and keeps only their quantized form.
    vin_BiasedTanhInt8Layer( const vin_ActSettings& settingsA, const vin_Image& biasA );
    void fields( ebs_Fields& f ) override;
    // Unlike the float layer it is made from, this one gives up its biases.
    void free() override { biasE.free(); }
    // Checks the size of the bias image, then goes on as the base class does.
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA, vin_Int8Image& rImgA,
                 ebs_ObjectStack& stackA ) const override;

protected:
    int32 resultExp( int32 ) const override { return -7; }
    void mapRow( int32 yA, const int8* inA, int32 expA, int8* outA ) const override;

private:
    vin_Int8Image biasE;
};

// Clips to -1 and 1 by finding the integer that means 1 at the input's exponent. The result keeps
// that exponent.
class vin_ClinActInt8Layer : public vin_Int8ActLayer
{
    K_OBJECT( vin_ClinActInt8Layer, vin_Int8Net )
    using vin_Int8ActLayer::vin_Int8ActLayer;
    void fields( ebs_Fields& f ) override { vin_Int8ActLayer::fields( f ); }

protected:
    void mapRow( int32 yA, const int8* inA, int32 expA, int8* outA ) const override;
};

// Puts 0 in place of negative values. The exponent is passed on unchanged and plays no part in it.
class vin_RlinActInt8Layer : public vin_Int8ActLayer
{
    K_OBJECT( vin_RlinActInt8Layer, vin_Int8Net )
    using vin_Int8ActLayer::vin_Int8ActLayer;
    void fields( ebs_Fields& f ) override { vin_Int8ActLayer::fields( f ); }

protected:
    void mapRow( int32 yA, const int8* inA, int32 expA, int8* outA ) const override;
};
