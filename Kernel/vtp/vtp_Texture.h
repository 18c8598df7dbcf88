#pragma once

#include "ets_Float3DVec.h"

class eim_Image;

// A picture as it is read between its pixels, whose centres lie at 0.5, 1.5 and so on. Beyond the outermost centres it
// goes on as it is there. One that is narrower or lower than two pixels is black.
class vtp_Texture
{
public:
    static constexpr int32 most = 128; // samples at once
    using Samples = float[3][most];

    vtp_Texture( const eim_Image& imageA, const char* signatureA ); // an eim_ByteImage or eim_RGBByteImage
    int32 channels() const { return channelsE; }                    // 1 or 3

    // At positions that go on by a step: a row of numbers for each channel.
    void sample( const ets_Float2DVec& positionA, const ets_Float2DVec& stepA, int32 countA, Samples& samplesA ) const;

private:
    const uint8* dataE;
    int32 widthE;
    int32 heightE;
    int32 channelsE;
};

// A single sample, as red, green and blue or as their mean.
ets_Float3DVec vtp_rgbVec( const eim_Image& imageA, const ets_Float2DVec& posA );
float vtp_floatPixel( const eim_Image& imageA, const ets_Float2DVec& posA );
