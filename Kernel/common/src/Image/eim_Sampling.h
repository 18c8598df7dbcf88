#pragma once

#include "ebs_Number.h"

#include <vector>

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

// The samples that stretch sourceSizeA pixels over sizeA ones. Enlarged, the first and the last pixel stay such.
inline std::vector<eim_Sample> eim_stretchSamples( int32 sourceSizeA, int32 sizeA )
{
    const float ratio = float( sizeA ) / sourceSizeA;
    const float step = ratio < 1 ? 1 / ratio : ratio > 1 ? float( sourceSizeA - 1 ) / ( sizeA - 1 ) : 1;
    std::vector<eim_Sample> samples( sizeA );
    float position = 0;
    for( eim_Sample& sample : samples )
    {
        const int32 first = int32( position );
        if( first + 1 < sourceSizeA )
            sample = { first, first + 1, position - first };
        else
            sample = { sourceSizeA - 1, sourceSizeA - 1, 0 };
        position += step;
    }
    return samples;
}

inline float eim_blend( float firstA, float secondA, float weightA )
{
    return firstA * ( 1 - weightA ) + secondA * weightA;
}
