#pragma once

#include "ebs_Complex.h"
#include "eim_TypedImage.h"

// Spectra and responses of wavelets. Numbers without an imaginary part count as such with 0.
class eim_ComplexImage : public eim_TypedImage<ebs_Complex>
{
    K_OBJECT( eim_ComplexImage, eim_Image )
    void fields( ebs_Fields& f ) override;

    eim_Image& operator+=( const eim_Image& imageA ) override;
    eim_Image& operator-=( const eim_Image& imageA ) override;
    eim_Image& operator*=( const eim_Image& imageA ) override;
    eim_Image& operator+=( const ebs_Complex& valueA );

protected:
    bool convert( const ebs_Object& objectA ) { return convertImage( objectA ); }
};
