#pragma once

#include "ebs_testing.h"
#include "eim_testing.h"
#include "vde_DetInfo.h"
#include "vpf_RectFeature.h"

// What tests of patch features share.
namespace vpf_testing
{

// Knows a bright square of 24 x 24 pixels whose middle third is dark.
inline vpf_RectFeature squareFeature()
{
    std::vector<float> acts;
    for( int32 i = 0; i < 40; ++i )
        acts.push_back( float( 10 * i - 280 ) );
    vpf_RectFeature feature( 24, 24, 40 );
    feature.add( { { 0, 0, 24, 24, 20 / 1024.0f }, { 8, 8, 8, 8, -180 / 1024.0f } }, 0, acts, 0 );
    return feature;
}

// A faint pattern with such a square of that many pixels.
inline eim_ByteImage squarePicture( int32 widthA, int32 heightA, int32 xA, int32 yA, int32 sizeA )
{
    eim_ByteImage image( widthA, heightA );
    for( int32 y = 0; y < heightA; ++y )
        for( int32 x = 0; x < widthA; ++x )
        {
            const int32 inX = x - xA, inY = y - yA, third = sizeA / 3;
            const auto isIn = [=]( int32 fromA, int32 endA )
            { return std::min( inX, inY ) >= fromA && std::max( inX, inY ) < endA; };
            image.row( y )[x] = uint8( isIn( third, sizeA - third ) ? 40
                                       : isIn( 0, sizeA )           ? 200
                                                                    : 100 + ( 3 * x + 5 * y ) % 4 );
        }
    return image;
}

// A feature of several stages without any sense.
inline vpf_RectFeature randomFeature( int32 widthA, int32 heightA, int32 tblSizeA = 16 )
{
    uint32 state = 1;
    const auto random = [&state]( int32 countA )
    { return int32( ( ( state = state * 1664525 + 1013904223 ) >> 8 ) % uint32( countA ) ); };
    vpf_RectFeature feature( widthA, heightA, tblSizeA );
    for( int32 i = 0; i < 24; ++i )
    {
        std::vector<vpf_Rect> rects;
        for( int32 rect = 0; rect < 2 + i % 2; ++rect )
        {
            const int32 x = random( widthA - 1 ), y = random( heightA - 1 );
            rects.push_back( { x, y, 1 + random( widthA - x ), 1 + random( heightA - y ), 0 } );
        }
        // Weights that sum up to about nothing on a plain patch, in steps that a compact feature can tell.
        for( size_t rect = 0; rect < rects.size(); ++rect )
        {
            const float share = rect ? -1.0f / float( rects.size() - 1 ) : 1;
            const int32 pixels = rects[rect].width * rects[rect].height;
            rects[rect].weight = float( int32( share * 8192 / float( pixels ) ) ) / 1024;
        }
        std::vector<float> acts;
        for( int32 bin = 0; bin < tblSizeA; ++bin )
            acts.push_back( float( random( 200 ) - 90 ) / 16 );
        feature.add( rects, -7.3f, acts, i % 6 == 5 ? -3.0f * float( i ) / 6 : vpf_RectFeature::NO_STAGE_END );
    }
    return feature;
}

// Knows a square whose dark part is at its left side.
inline vpf_RectFeature sideFeature( float thresholdA )
{
    std::vector<float> acts;
    for( int32 i = 0; i < 40; ++i )
        acts.push_back( float( 10 * i ) - thresholdA );
    vpf_RectFeature feature( 24, 24, 40 );
    feature.add( { { 0, 0, 24, 24, 20 / 1024.0f }, { 2, 8, 8, 8, -180 / 1024.0f } }, 0, acts, 0 );
    return feature;
}
// Such a square at ( 26, 26 ) and scale 2, turned to the right by quarters.
inline eim_ByteImage sidePicture( int32 quartersA )
{
    eim_ByteImage image = squarePicture( 100, 100, 26, 26, 48 );
    const ets_Int2DVec corners[] = { { 4, 16 }, { 16, 4 }, { 28, 16 }, { 16, 28 } };
    for( int32 y = 0; y < 48; ++y )
        for( int32 x = 0; x < 48; ++x )
        {
            const int32 inX = x - corners[quartersA].x, inY = y - corners[quartersA].y;
            const bool isDark = inX >= 0 && inX < 16 && inY >= 0 && inY < 16;
            image.row( 26 + y )[26 + x] = isDark ? 40 : 200;
        }
    return image;
}

inline void expectAt( const vde_DetInfo& infoA, float xA, float yA, float scaleA )
{
    EXPECT_NEAR( infoA.uls.x, xA, 1.5f * scaleA );
    EXPECT_NEAR( infoA.uls.y, yA, 1.5f * scaleA );
    EXPECT_NEAR( infoA.uls.z, scaleA, 0.1f * scaleA );
}

} // namespace vpf_testing
