#pragma once

#include "egc_FFT2D.h"
#include "egc_FrqKernel.h"
#include "eim_ComplexImage.h"

#include <array>

class egc_GaborParam;

// The responses of wavelets at all points of a picture, by way of its spectrum. Pictures are square, and their width is
// a power of two, from 64 on.
class egc_FrqTrafo : public ebs_Object
{
    K_OBJECT( egc_FrqTrafo )
    void fields( ebs_Fields& f ) override; // there is no stored form
    void free() override { *this = egc_FrqTrafo(); }

    void init( const egc_GaborParam& gaborParamA, int32 widthA );
    int32 width() const { return widthE; } // 0 before init()
    const egc_FrqKernel& kernel( int32 indexA ) const { return kernelsE[indexA]; }

    void createFrqImage( const eim_Image& inImageA, eim_ComplexImage& frqImageA ) const; // the spectrum

    // The response of one wavelet, of complex values or magnitudes, as the type of the image tells. It is smaller than
    // the picture and lacks the waves of the kernel's k offset.
    void filter( int32 kernelIndexA, const eim_ComplexImage& frqImageA, eim_Image& outImageA ) const;

private:
    struct Work
    {
        std::array<egc_FFT2D, 31> ffts; // for each logarithm of a width
        eim_ComplexImage section;
    };
    int32 widthE = 0;
    std::vector<egc_FrqKernel> kernelsE;
    ebs_Cache<Work> workE;
};
