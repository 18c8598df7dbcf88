#pragma once

#include "eim_ImageTrafo.h"

class ets_FloatPolygon;

// Spreads the grey values of a byte image evenly over 0 to 255, as they are found in all of it or in a part.
class eim_HistEqualization : public eim_ImageTrafo
{
    K_OBJECT( eim_HistEqualization, eim_ImageTrafo )
    void fields( ebs_Fields& f ) override;
    bool isSupported( const ebs_ClassId& inClassIdA, const ebs_ClassId& outClassIdA ) const override;

    using eim_ImageTrafo::process;
    void process( const eim_Image& inImageA, eim_Image& outImageA ) const override;
    // A part without size leaves the image as it is. A rectangle doesn't count the last column and row of the image.
    void process( const eim_Image& inImageA, const ets_IntRect& rectA, eim_Image& outImageA ) const;
    void process( const eim_Image& inImageA, const ets_FloatPolygon& polygonA, eim_Image& outImageA ) const;
};
