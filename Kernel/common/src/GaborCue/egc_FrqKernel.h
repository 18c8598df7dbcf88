#pragma once

#include "eim_FloatImage.h"
#include "ets_Float2DVec.h"
#include "ets_IntRect.h"

// A wavelet as a section of the spectrum that a picture is multiplied with. The rest of the spectrum is next to 0, so
// the response is a smaller picture.
class egc_FrqKernel : public ebs_Object
{
    K_OBJECT( egc_FrqKernel )
    void fields( ebs_Fields& f ) override;
    void free() override;

    void init( const ets_Float2DVec& kA, float sigmaA, float precisionA, int32 imageWidthA );

    const eim_FloatImage& kernel() const { return kernelE; }
    const ets_IntRect& section() const { return sectionE; }    // of the spectrum, with frequency 0 in its middle
    const ets_Float2DVec& kOffset() const { return kOffsetE; } // the frequency in the middle of the section
    int32 widthExp() const { return widthExpE; }               // the logarithm of its width, to base 2

private:
    eim_FloatImage kernelE;
    ets_Float2DVec kE;
    float sigmaE = 0;
    float precisionE = 0;
    ets_Float2DVec kOffsetE;
    int32 widthExpE = 0;
    ets_IntRect sectionE;
    int32 imageWidthE = 0;
};
