#pragma once

#include "eim_RGBByteImage.h"
#include "eim_Sampling.h"
#include "vtp_Raster.h"
#include "vtp_Texture.h"

#include <cstring>
#include <limits>

// What covers a pixel of a canvas.
enum vtp_Cover : uint8
{
    vtp_NOTHING, // or a triangle that faces away
    vtp_TEXTURE,
    vtp_MISSING_TEXTURE
};

// Tells which pixels of a row lie before what is there, and how many. Their depths, which go on by a step, take its
// place.
int32 vtp_testDepths( float depthA, float stepA, int32 countA, float* depthsA, int32* isBeforeA );

// An image that triangles are drawn into, with the depth and the kind of what each pixel shows.
template<class Pixel>
class vtp_Canvas
{
public:
    static constexpr int32 most = vtp_Texture::most; // pixels at once

    vtp_Canvas( eim_TmplImage<Pixel>& imageA, int32 widthA, int32 heightA, const ebs_RGBByte& backgroundA )
        : imageE( imageA ), backgroundE( pixelOf( backgroundA ) )
    {
        imageE.size( widthA, heightA );
        std::fill( imageE.begin(), imageE.end(), backgroundE );
        depthsE.size( imageE.size() );
        std::fill( depthsE.begin(), depthsE.end(), std::numeric_limits<float>::max() );
        coversE.size( imageE.size() );
        std::fill( coversE.begin(), coversE.end(), vtp_NOTHING );
    }

    static Pixel pixelOf( const ebs_RGBByte& colorA )
    {
        if constexpr( std::is_same_v<Pixel, uint8> )
            return colorA.gray();
        else
            return colorA;
    }

    // pixelsA( x, y, count, out ) gives the pixels of a part of a row.
    template<class Pixels>
    void draw( const ets_Triangle3D& triangleA, const ets_Float3DVec& normalA, vtp_Cover coverA, const Pixels& pixelsA )
    {
        const float factor = normalA.z == 0 ? 0 : -1 / normalA.z;
        const float stepX = normalA.x * factor, stepY = normalA.y * factor;
        const ets_Float3DVec& corner = triangleA.p1;
        vtp_forEachRow( triangleA, imageE.width(), imageE.height(),
                        [&]( int32 yA, int32 beginA, int32 endA )
                        {
                            for( int32 x = beginA; x < endA; x += most )
                            {
                                const float depth = corner.z + ( float( yA ) + 0.5f - corner.y ) * stepY +
                                                    ( float( x ) + 0.5f - corner.x ) * stepX;
                                drawPart( x, yA, std::min( most, endA - x ), depth, stepX, coverA, pixelsA );
                            }
                        } );
    }

    // Fills what lacks its texture from the pixels beside it in the row.
    void interpolateMissing()
    {
        for( int32 y = 0; y < imageE.height(); ++y )
        {
            const uint8 *const covers = coverRow( y ), *const behind = covers + imageE.width();
            const auto isMissing = []( uint8 coverA ) { return coverA == vtp_MISSING_TEXTURE; };
            const void* gap;
            for( const uint8* end = covers;
                 end != behind && ( gap = std::memchr( end, vtp_MISSING_TEXTURE, size_t( behind - end ) ) ); )
            {
                const auto* const begin = static_cast<const uint8*>( gap );
                end = std::find_if_not( begin, behind, isMissing );
                fillGap( covers, imageE.row( y ), int32( begin - covers ), int32( end - covers ) );
            }
        }
    }

    // Lets the face fade into the background on both sides.
    void smoothBackground()
    {
        for( int32 y = 0; y < imageE.height(); ++y )
        {
            const uint8 *const covers = coverRow( y ), *const behind = covers + imageE.width();
            const auto isCovered = []( uint8 coverA ) { return coverA != vtp_NOTHING; };
            const uint8* const first = std::find_if( covers, behind, isCovered );
            if( first == covers || first == behind )
                continue;
            Pixel* const row = imageE.row( y );
            const auto begin = int32( first - covers );
            const auto end = int32( std::find_if_not( first, behind, isCovered ) - covers );
            float share = 1;
            for( int32 x = begin - 1; x >= 0; --x )
                row[x] = mixed( backgroundE, row[begin], share *= 0.99f );
            share = 1;
            for( int32 x = end; x < imageE.width(); ++x )
                row[x] = mixed( backgroundE, row[end - 1], share *= 0.99f );
        }
    }

private:
    static uint8 mixed( uint8 firstA, uint8 secondA, float weightA )
    {
        return uint8( eim_rounded( eim_blend( firstA, secondA, weightA ) ) );
    }
    static ebs_RGBByte mixed( const ebs_RGBByte& firstA, const ebs_RGBByte& secondA, float weightA )
    {
        return { mixed( firstA.r, secondA.r, weightA ), mixed( firstA.g, secondA.g, weightA ),
                 mixed( firstA.b, secondA.b, weightA ) };
    }

    uint8* coverRow( int32 yA ) { return coversE.data() + int64( yA ) * imageE.width(); }

    template<class Pixels>
    void drawPart( int32 xA, int32 yA, int32 countA, float depthA, float stepA, vtp_Cover coverA,
                   const Pixels& pixelsA )
    {
        int32 isBefore[most];
        float* const depths = depthsE.data() + int64( yA ) * imageE.width() + xA;
        const int32 visible = vtp_testDepths( depthA, stepA, countA, depths, isBefore );
        if( !visible )
            return;
        Pixel pixels[most];
        constexpr int32 step = 8; // loops without a rest are quicker
        pixelsA( xA, yA, ( countA + step - 1 ) / step * step, pixels );
        Pixel* const row = imageE.row( yA ) + xA;
        uint8* const covers = coverRow( yA ) + xA;
        if( visible == countA )
        {
            std::copy_n( pixels, countA, row );
            std::fill_n( covers, countA, coverA );
            return;
        }
        for( int32 i = 0; i < countA; ++i )
            if( isBefore[i] )
            {
                row[i] = pixels[i];
                covers[i] = coverA;
            }
    }

    // A neighbour counts if it has its texture, or if there is no other one.
    void fillGap( const uint8* coversA, Pixel* rowA, int32 beginA, int32 endA ) const
    {
        const bool isFirst = beginA == 0, isLast = endA == imageE.width();
        const bool hasLeft = !isFirst && ( isLast || coversA[beginA - 1] == vtp_TEXTURE );
        const bool hasRight = !isLast && ( isFirst || coversA[endA] == vtp_TEXTURE );
        const Pixel left = hasLeft ? rowA[beginA - 1] : hasRight ? rowA[endA] : backgroundE;
        const Pixel right = hasRight ? rowA[endA] : left;
        for( int32 x = beginA; x < endA; ++x )
            rowA[x] = mixed( left, right, ( float( x - beginA ) + 0.5f ) / float( endA - beginA ) );
    }

    eim_TmplImage<Pixel>& imageE;
    const Pixel backgroundE;
    ert_TmplArr<float> depthsE;
    ert_TmplArr<uint8> coversE;
};
