#pragma once

#include "eim_BackgrSuppr.h"

// Pulls each pixel outside the region towards one grey level, the more the farther out it lies. Byte and float images.
class eim_ToneDownBckSpp : public eim_BackgrSuppr
{
    K_OBJECT( eim_ToneDownBckSpp, eim_BackgrSuppr )
    esm_InStream& read( esm_InStream& inA ) override; // leaves data of other classes, with a warning
    void fields( ebs_Fields& f ) override;

    int32 backgrSupprType() const override { return 1; }
    using eim_BackgrSuppr::toneDecFactor;
    void toneDecFactor( double factorA ) override; // the share that a pixel keeps for each step outwards

    using eim_BackgrSuppr::suppress;
    void suppress( eim_Image& imageA, const ets_IntPolygon& polygonA ) const override;
    void suppress( eim_Image& imageA, int32 widthA ) const override;
    void suppress( eim_Image& imageA, const ets_IntRect& rectA, int32 widthA ) const override;

private:
    double toneDownLength() const; // the steps after which a pixel keeps a tenth
    int32 ringDistance( int32 widthA ) const;

    double toneDecFactorE = 0.8;
    eim_PixelAvgType pixelAvgTypeE = PixelAvgBackground;
};
