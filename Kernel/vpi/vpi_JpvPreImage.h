#pragma once

#include "eim_PreImage.h"
#include "vpi_CodedImage.h"
#include "vpi_Jpv.h"

// A picture in a few kilobytes.
class vpi_JpvPreImage : public vpi_CodedImage<eim_PreImage, vpi_JpvParam>
{
    K_OBJECT( vpi_JpvPreImage, eim_PreImage )
    void fields( ebs_Fields& f ) override;
    int32 binarySize() const { return binarySizeE; }
    bool isValid() const { return true; }

private:
    friend class vpi_JpvPreImageCreator;
};

class vpi_JpvPreImageCreator : public eim_PreImageCreator
{
    K_OBJECT( vpi_JpvPreImageCreator, eim_PreImageCreator )
    void fields( ebs_Fields& f ) override;
    const ebs_ClassId& preImageClassId() const override { return vpi_JpvPreImage::record(); }
    using eim_PreImageCreator::createPreImage;
    void createPreImage( const eim_Image& imageA, eim_PreImage& preImageA ) const override;
    void createPreImage( const ebs_String& fileNameA, eim_PreImage& preImageA ) const override;

private:
    bool allowColorE = true;
    vpi_CodingParam<vpi_JpvParam> codingE;
};
