#pragma once

#include "ebs_Number.h"
#include "eim_Image.h"
#include "ets_Float2DVec.h"

#include <vector>

// Four units resample, each with rounding of its own that stored models count on:
//   eim_Sampling        eim_Image::rescale(), rotate() and warp(), in floats
//   eim_Scaling         the scales that scanners look at, in integers
//   eim_PlaneSampling   chrominance, which may be coarser than its luminance
//   eim_Warp            patches cut out of pictures through an affine map, in fixed point

// Where images are read between their pixels: two neighbours and the weight of the second one. Beyond the border both
// are the border's pixel.
struct eim_Sample
{
    int32 first;
    int32 second;
    float weight;
};

// The sample at a position of a row or column of sizeA pixels.
inline eim_Sample eim_sampleAt( float positionA, int32 sizeA )
{
    // Whole positions, however little they are off, stand for their own pixel.
    const int32 first = ebs_round( float( positionA - 0.49999 ) );
    if( first < 0 )
        return { 0, 0, 0 };
    if( first >= sizeA - 1 )
        return { sizeA - 1, sizeA - 1, 0 };
    return { first, first + 1, positionA - first };
}

inline float eim_blend( float firstA, float secondA, float weightA )
{
    return firstA * ( 1 - weightA ) + secondA * weightA;
}

// The nearest whole number, ties to even, in loops over many: a float of that size has no room for a fraction.
inline float eim_rounded( float valueA )
{
    constexpr float roundsOff = 3 << 22;
    return valueA + roundsOff - roundsOff;
}

// A row of a warped image, whose pixels lie at positions in the source that go on by a step: the same as single
// samples. The source has two rows and columns at least.
void eim_warpRow( const uint8* sourceA, int32 widthA, int32 heightA, ets_Float2DVec positionA,
                  const ets_Float2DVec& stepA, uint8* outA, int32 countA );

// Where the pixels of a stretched row or column come from: each from one of the source and the next one.
struct eim_Stretch
{
    // Enlarged, the first and the last pixel stay such. Stored models count on how each kind of picture rounds: the
    // weights of grey ones as if they lay a pixel further on, the steps of coloured ones only once.
    eim_Stretch( int32 sourceSizeA, int32 sizeA, eim_ImageType typeA );

    int32 next; // 1, but 0 when the source is a single pixel
    std::vector<int32> firsts;
    std::vector<float> weights; // of the next ones
};

// A source row at the columns wanted, and a row of the result between two of them.
template<class Number>
void eim_stretchRow( const Number* rowA, const eim_Stretch& columnsA, float* outA )
{
    for( size_t x = 0; x < columnsA.firsts.size(); ++x )
    {
        const Number* const first = rowA + columnsA.firsts[x];
        outA[x] = eim_blend( first[0], first[columnsA.next], columnsA.weights[x] );
    }
}
void eim_stretchRow( const uint8* rowA, const eim_Stretch& columnsA, float* outA );

template<class Number>
void eim_blendRows( const float* upperA, const float* lowerA, float weightA, Number* outA, int32 countA )
{
    for( int32 x = 0; x < countA; ++x )
        outA[x] = Number( eim_blend( upperA[x], lowerA[x], weightA ) );
}
void eim_blendRows( const float* upperA, const float* lowerA, float weightA, int32* outA, int32 countA );
void eim_blendRows( const float* upperA, const float* lowerA, float weightA, uint8* outA, int32 countA );
