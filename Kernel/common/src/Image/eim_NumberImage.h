/*
 * Adds arithmetic, rescaling, turning and mirroring to images whose pixels are plain numbers.
 * Other headers need only these declarations; the bodies are in eim_NumberImage.hpp, and a source
 * that includes it instantiates the template for its pixel type.
 */
#pragma once

#include "eim_TypedImage.h"

// An image of numbers: it is added, scaled and turned.
template<class Number>
class eim_NumberImage : public eim_TypedImage<Number>
{
public:
    using eim_Image::operator=;
    eim_Image& operator+=( const eim_Image& imageA ) override;
    eim_Image& operator-=( const eim_Image& imageA ) override;
    eim_Image& operator*=( const eim_Image& imageA ) override;

    // Returns the part of the source that the result covers.
    ets_IntRect rescale( const eim_Image& imageA, int32 widthA, int32 heightA ) override;
    ets_IntRect rescale( const eim_Image& imageA, const ets_IntRect& sectionA, int32 widthA, int32 heightA ) override;
    void rotate( const eim_Image& imageA, float angleA, int32 xA, int32 yA ) override;
    void rotate( const eim_Image& imageA, float angleA, const ets_Int2DVec& centerA ) override;
    void mirrorX() override { this->mirrorColumns(); }
    void mirrorY() override { this->mirrorRows(); }
};
