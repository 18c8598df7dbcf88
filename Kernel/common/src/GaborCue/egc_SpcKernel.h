#pragma once

#include "ebs_ComplexArr.h"
#include "eim_ShortImage.h"
#include "ets_Float2DVec.h"

// A wavelet as an image that is laid over another one. Where its waves are long, that other one is a smaller copy of
// the picture.
class egc_SpcKernel : public ebs_Object
{
    K_OBJECT( egc_SpcKernel )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override; // there is no stored form
    void free() override { *this = egc_SpcKernel(); }

    // For pictures of a width, which may be halved so many times. Builds nothing twice.
    void init( const ets_Float2DVec& kA, float sigmaA, float precisionA, int32 imageWidthA, int32 maxShrinkA );

    int32 shrinkCount() const { return shrinkCountE; } // how many times the picture is halved
    int32 side() const { return real.height(); }
    ebs_Complex correction( int32 xA,
                            int32 yA ) const; // from the centre of a small copy's pixel to this one of the picture

    // The response is the sum of the products with the pixels, times the scale. Zeros fill the rows up to a multiple of
    // eight taps.
    float scale() const { return scaleE; }
    eim_ShortImage real;
    eim_ShortImage imaginary;

private:
    ets_Float2DVec kE;
    float sigmaE = 0;
    float precisionE = 0;
    int32 imageWidthE = 0;
    int32 shrinkCountE = 0;
    int32 maxShrinkE = 0;
    float scaleE = 0;
    ebs_ComplexArr xCorrectionsE;
    ebs_ComplexArr yCorrectionsE;
};
