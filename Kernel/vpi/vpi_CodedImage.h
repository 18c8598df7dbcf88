#pragma once

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "eim_UVByteImage.h"
#include "vpi_PlaneCodec.h"

// The planes of a picture to be coded: none when it is of another kind, and no chrominance unless colour is wanted.
// Errors name the function by its signature.
struct vpi_Planes
{
    vpi_Planes( const eim_Image& imageA, bool allowColorA, const char* signatureA );
    const eim_ByteImage* y = nullptr;
    const eim_UVByteImage* uv = nullptr;
};

// The standard deviation of the grey values within an ellipse, whose radius is in percent of the half picture.
float vpi_contrast( const eim_ByteImage& imageA, int32 radiusA );

void vpi_rescaleUV( eim_UVByteImage& imageA, const eim_UVByteImage& sourceA, float factorA, int32 widthA,
                    int32 heightA ); // which may be one

// How a creator codes pictures.
template<class Param>
struct vpi_CodingParam
{
    void fields( ebs_Fields& f )
    {
        f( "uv scale = ", uvScale );
        f( "y param =  ", yParam );
        f( "uv param = ", uvParam );
        f( "y ref contrast = ", yRefContrast );
        f.check( uvScale > 0, "the chrominance needs a size" );
    }
    Param yParamFor( const eim_ByteImage& imageA ) const
    {
        Param param = yParam;
        if( yRefContrast > 0 )
        {
            const float factor = vpi_contrast( imageA, yParam.radius ) / yRefContrast;
            param.factor *= factor;
            param.base *= factor;
        }
        return param;
    }

    float uvScale = 1; // of the chrominance to the luminance
    Param yParam;
    Param uvParam;
    float yRefContrast = -1; // for which yParam is made: others change the steps. Not above 0, yParam holds for all
};

// A pre-image of any kind that keeps coded planes. Creators fill it.
template<class PreImage, class Param>
class vpi_CodedImage : public PreImage
{
public:
    using PreImage::operator=;
    int32 width() const override { return widthE; }
    int32 height() const override { return heightE; }
    bool hasByteImage() const override { return true; }
    void getByteImage( eim_ByteImage& imageA ) const override
    {
        vpi_decode( yParamE, yDataE, imageA );
        checkSize( imageA );
    }
    bool hasUVByteImage() const override { return uvDataE.size() > 0; }
    void getUVByteImage( eim_UVByteImage& imageA ) const override
    {
        if( !hasUVByteImage() )
            PreImage::getUVByteImage( imageA );
        vpi_decode( uvParamE, uvDataE, imageA );
        if( uvScaleE != 1 )
            vpi_rescaleUV( imageA, imageA, 1 / uvScaleE, widthE, heightE );
        checkSize( imageA );
    }

protected:
    // Two groups of fields, between which others may stand.
    void dataFields( ebs_Fields& f )
    {
        f( "width =       ", widthE );
        f( "height =      ", heightE );
        f( "binary size = ", binarySizeE );
        f( "y data =      ", yDataE );
        f( "uv data =     ", uvDataE );
        constexpr int64 mostForByte = 256; // pixels
        f.check( widthE >= 0 && heightE >= 0 && int64( widthE ) * heightE <= mostForByte * yDataE.size(),
                 "the data cannot hold a picture of that size" );
    }
    void paramFields( ebs_Fields& f )
    {
        f( "uv scale =    ", uvScaleE );
        f( "y param =     ", yParamE );
        f( "uv param =    ", uvParamE );
        f.check( uvScaleE > 0, "the chrominance needs a size" );
    }

    // Codes the planes, of which the chrominance has its final size and may be missing. Other fields are set before.
    void code( const eim_ByteImage& yA, const eim_UVByteImage* uvA, const vpi_CodingParam<Param>& paramA )
    {
        widthE = yA.width();
        heightE = yA.height();
        uvScaleE = paramA.uvScale;
        yParamE = paramA.yParamFor( yA );
        uvParamE = paramA.uvParam;
        vpi_encode( yParamE, yA, yDataE );
        uvDataE.free();
        if( uvA )
            vpi_encode( uvParamE, *uvA, uvDataE );

        ebs_ByteArr bytes;
        binarySizeE = 0;
        this->writeToMem( bytes, esm_IO_BINARY );
        binarySizeE = bytes.size();
    }

    int32 binarySizeE = 0; // of the stored form

private:
    void checkSize( const eim_Image& imageA ) const
    {
        if( imageA.width() != widthE || imageA.height() != heightE )
            ert_raiseError( "void vpi_CodedImage::checkSize( const eim_Image& imageA ) const:\n"
                            "the data hold a picture of another size" );
    }

    int32 widthE = 0;
    int32 heightE = 0;
    ebs_ByteArr yDataE;
    ebs_ByteArr uvDataE;
    float uvScaleE = 1;
    Param yParamE;
    Param uvParamE;
};
