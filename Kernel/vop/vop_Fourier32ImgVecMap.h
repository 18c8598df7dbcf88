#pragma once

#include "ebs_Cache.h"
#include "eim_ImageTrafo.h"

#include <vector>

// The spectrum of a grey picture of 32 x 32 pixels: the magnitudes of the frequencies from f min up to f max, in
// radians per pixel, each weighted by its frequency. Computed in whole numbers, it is the same on every machine.
class vop_Fourier32ImgVecMap : public eim_ImageVecMap
{
    K_OBJECT( vop_Fourier32ImgVecMap, eim_ImageVecMap )
    void fields( ebs_Fields& f ) override;
    void map( const eim_Image& imageA, ets_FloatVec& vecA ) const override;

private:
    struct Frequency
    {
        int32 row;
        int32 column;
        int32 weight; // 16 times the square of its distance from frequency 0
    };
    const std::vector<Frequency>& frequencies() const;

    float fMinE = 0;
    float fMaxE = 0;
    bool normalizeE = true;
    ebs_Cache<std::vector<Frequency>> frequenciesE;
};
