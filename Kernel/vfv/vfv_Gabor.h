#pragma once

#include "ebs_IntArr.h"
#include "ets_Float2DVec.h"

class eim_ByteImage;

// Computes the response of a single Gabor wavelet at any place of an image, in whole numbers.
class vfv_Gabor : public ebs_Object
{
    K_OBJECT( vfv_Gabor )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vfv_Gabor>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { weightsE.clear(); }

    // The real and the imaginary part, whatever the mean of the image. Pixel i covers i to i + 1. The wavelet has the
    // wave vector kA and a standard deviation of sigmaA / |kA|, and ends where it fades to e^-logPrecA.
    ets_Float2DVec response( const eim_ByteImage& imageA, const ets_Float2DVec& posA, const ets_Float2DVec& kA,
                             float sigmaA, float logPrecA ) const;

private:
    struct Weights // of the envelope
    {
        ebs_IntArr columns;
        ebs_IntArr rows;
    };
    ebs_Cache<Weights> weightsE;
};
