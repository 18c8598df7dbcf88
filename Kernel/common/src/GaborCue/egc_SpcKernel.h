#pragma once

#include "eim_ShortImage.h"
#include "ets_Float2DVec.h"

// A wavelet as an image that is laid over another one. Where its waves are long, that other one is a smaller copy of
// the picture.
class egc_SpcKernel : public ebs_Object
{
    K_OBJECT( egc_SpcKernel )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override; // there is no stored form
    void free() override;

    // For pictures of a width, which may be halved so many times. Builds nothing twice.
    void init( const ets_Float2DVec& kA, float sigmaA, float precisionA, int32 imageWidthA, int32 maxShrinkA );

    int32 shrinkCount() const { return shrinkCountE; } // how often it halves the picture
    int32 side() const { return realE.height(); }
    int32 computedTaps() const { return computedTapsE; } // of which it keeps none if they hold no waves

    // The sum of the products with the pixels, times the scale, is the response. Each row has zeros behind its taps, up
    // to a multiple of eight.
    float scale() const { return scaleE; }
    const eim_ShortImage& real() const { return realE; }
    const eim_ShortImage& imaginary() const { return imaginaryE; }

    // How far the waves get from the centre of the smaller copy's pixel to this place within it: a pixel of the picture
    // and what the place is away from that.
    ebs_Phase correction( int32 xA, int32 yA, const ets_Float2DVec& restA ) const;

private:
    ets_Float2DVec kE;
    float sigmaE = 0;
    float precisionE = 0;
    int32 imageWidthE = 0;
    int32 shrinkCountE = 0;
    int32 maxShrinkE = 0;
    int32 computedTapsE = 0;
    float scaleE = 0;
    eim_ShortImage realE;
    eim_ShortImage imaginaryE;
};
