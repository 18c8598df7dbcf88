/*
 * Rescales and warps images of different pixel types. eim_rescale() cuts out a section, halves its
 * columns and then its rows while twice the wanted size is there, and leaves the rest to
 * eim_stretch(), which keeps two stretched source rows at hand. eim_warp() goes the other way
 * round: it walks over the target and reads the source at the inverse position, through
 * eim_warpRow() for bytes or eim_pixelAt() otherwise. Averages, mixing and blending round
 * differently by type, so the steps cannot be swapped without changing results.
 */
#pragma once

// How images of any kind of pixels are rescaled and warped.

#include "eim_Sampling.h"
#include "eim_TypedImage.hpp"
#include "ets_Float2DAlt.h"

template<class Pixel>
Pixel eim_average( const Pixel& pixel1A, const Pixel& pixel2A )
{
    // Colour and chrominance pixels are averaged by channel, each channel in a call of its own.
    // The last branch rounds halves up, so 1 and 2 give 2, while int32 drops the half and gives 1.
    if constexpr( std::is_same_v<Pixel, ebs_RGBByte> )
        return { eim_average( pixel1A.r, pixel2A.r ), eim_average( pixel1A.g, pixel2A.g ),
                 eim_average( pixel1A.b, pixel2A.b ) };
    else if constexpr( std::is_same_v<Pixel, ebs_UVByte> )
        return { eim_average( pixel1A.u, pixel2A.u ), eim_average( pixel1A.v, pixel2A.v ) };
    else if constexpr( std::is_same_v<Pixel, float> )
        return ( pixel1A + pixel2A ) * 0.5f;
    else if constexpr( std::is_same_v<Pixel, int32> )
        return ( pixel1A + pixel2A ) / 2;
    else
        return Pixel( ( pixel1A + pixel2A + 1 ) >> 1 );
}

// Half as many columns or rows, each the mean of two; an odd last one drops out. The pixels may replace the source's.
template<class Pixel>
void eim_averageColumns( const eim_TmplImage<Pixel>& imageA, Pixel* outA )
{
    const int32 half = imageA.width() / 2;
    // Writing in place works because the output trails the input: result pixel n needs pixels 2n
    // and 2n + 1. The result rows are packed at the halved width, so the caller has to set the new
    // size afterwards.
    for( int32 y = 0; y < imageA.height(); ++y )
        for( const Pixel* in = imageA.row( y ), *end = in + 2 * half; in < end; in += 2 )
            *outA++ = eim_average( in[0], in[1] );
}
template<class Pixel>
void eim_averageRows( const eim_TmplImage<Pixel>& imageA, Pixel* outA )
{
    const int32 width = imageA.width();
    // In place, row 0 is its own first input, which std::transform permits; later result rows lie
    // before the two they are made from.
    for( int32 y = 0; y < imageA.height() / 2; ++y )
        std::transform( imageA.row( 2 * y ), imageA.row( 2 * y + 1 ), imageA.row( 2 * y + 1 ),
                        outA + int64( y ) * width, eim_average<Pixel> );
}

// Calls halveA as long as a size is at least twice the one wanted. Returns how many pixels of the first size were left
// over, since odd last ones drop out.
template<class Halve>
int32 eim_halveTo( int32 wantedA, int32 sizeA, const Halve& halveA )
{
    int32 dropped = 0;
    // A pixel dropped after some halvings stands for 1 << step first ones. From 15 to 3: 15 drops
    // 1, 7 drops one worth 2, so 3 are left over and 12 are covered. Without the test for wantedA
    // > 0, a wanted size of 0 would go on for ever.
    for( int32 size = sizeA, step = 0; wantedA > 0 && size / 2 >= wantedA; size /= 2, ++step )
    {
        dropped += ( size & 1 ) << step;
        halveA();
    }
    return dropped;
}

// Fills an image with another one, stretched bilinearly. The type is that of the picture, which it may be a plane of.
template<class Number>
void eim_stretch( const eim_TmplImage<Number>& imageA, eim_TmplImage<Number>& outA,
                  eim_ImageType typeA = eim_Pixel<Number>::imageType )
{
    const int32 width = outA.width();
    const eim_Stretch columns( imageA.width(), width, typeA ), rows( imageA.height(), outA.height(), typeA );
    std::vector<float> upper( width ), lower( width );
    int32 lowerRow = -1; // the source row that lower holds; upper holds the one before it
    for( int32 y = 0; y < outA.height(); ++y )
    {
        // Source rows are stretched when first needed and then kept. From 3 rows to 5, the pairs
        // are 0-1, 0-1, 1-2, 1-2 and 1-2: the third swaps row 1 into upper and stretches row 2
        // alone. With a single source row, first and second are equal and both buffers hold it.
        const int32 first = rows.firsts[y], second = first + rows.next;
        if( first == lowerRow )
            upper.swap( lower );
        else if( second != lowerRow )
            eim_stretchRow( imageA.row( first ), columns, upper.data() );
        if( second != lowerRow )
            eim_stretchRow( imageA.row( lowerRow = second ), columns, lower.data() );
        eim_blendRows( upper.data(), lower.data(), rows.weights[y], outA.row( y ), width );
    }
}

// Brings a section to another size: halved as often as that leaves enough, then stretched. Returns what it covers.
template<class Pixel>
ets_IntRect eim_rescale( eim_TmplImage<Pixel>& targetA, const eim_Image& imageA, const ets_IntRect& sectionA,
                         int32 widthA, int32 heightA )
{
    const auto* const pixels = dynamic_cast<const eim_TmplImage<Pixel>*>( &imageA );
    // The copy can be left out if the whole image is wanted, has these pixels and needs no
    // halving. The target must be another image, because resizing it would otherwise destroy the
    // source.
    if( pixels && pixels != &targetA && sectionA.vecMin.x == 0 && sectionA.vecMin.y == 0 &&
        sectionA.vecMax.x == pixels->width() && sectionA.vecMax.y == pixels->height() && pixels->width() / 2 < widthA &&
        pixels->height() / 2 < heightA )
    {
        targetA.size( widthA, heightA );
        eim_stretch( *pixels, targetA );
        return sectionA;
    }

    eim_TmplImage<Pixel> section;
    section.size( sectionA.width(), sectionA.height() );
    if( !eim_copySection( section, 0, 0, imageA, sectionA ) )
        eim_refuseSection<Pixel>( imageA );
    const auto halveColumns = [&section]
    {
        // The averages are written into the section itself before it shrinks, so this relies on
        // size() keeping the leading pixels.
        eim_averageColumns( section, section.data() );
        section.size( section.width() / 2, section.height() );
    };
    const auto halveRows = [&section]
    {
        eim_averageRows( section, section.data() );
        section.size( section.width(), section.height() / 2 );
    };
    ets_IntRect covered = sectionA;
    covered.vecMax.x -= eim_halveTo( widthA, section.width(), halveColumns );
    covered.vecMax.y -= eim_halveTo( heightA, section.height(), halveRows );
    targetA.size( widthA, heightA );
    // A size reached by halving alone is copied, which spares it the rounding of a stretch.
    if( section.width() == widthA && section.height() == heightA )
        std::copy( section.begin(), section.end(), targetA.begin() );
    else
        eim_stretch( section, targetA );
    return covered;
}

template<class Number>
Number eim_mix( Number upper1A, Number upper2A, Number lower1A, Number lower2A, float columnWeightA, float rowWeightA )
{
    // The blend stays in float throughout, so whole-number pixels are rounded once, at the end.
    const float value = eim_blend( eim_blend( upper1A, upper2A, columnWeightA ),
                                   eim_blend( lower1A, lower2A, columnWeightA ), rowWeightA );
    if constexpr( std::is_integral_v<Number> )
        return Number( ebs_round( value ) );
    else
        return value;
}
inline ebs_RGBByte eim_mix( ebs_RGBByte upper1A, ebs_RGBByte upper2A, ebs_RGBByte lower1A, ebs_RGBByte lower2A,
                            float columnWeightA, float rowWeightA )
{
    return { eim_mix( upper1A.r, upper2A.r, lower1A.r, lower2A.r, columnWeightA, rowWeightA ),
             eim_mix( upper1A.g, upper2A.g, lower1A.g, lower2A.g, columnWeightA, rowWeightA ),
             eim_mix( upper1A.b, upper2A.b, lower1A.b, lower2A.b, columnWeightA, rowWeightA ) };
}

// The image at a position between its pixels.
template<class Pixel>
Pixel eim_pixelAt( const eim_TmplImage<Pixel>& imageA, float xA, float yA )
{
    // Beyond the border, both samples of an axis are the same pixel, so the edge continues
    // outwards without end.
    const eim_Sample column = eim_sampleAt( xA, imageA.width() ), row = eim_sampleAt( yA, imageA.height() );
    const Pixel *const upper = imageA.row( row.first ), *const lower = imageA.row( row.second );
    return eim_mix( upper[column.first], upper[column.second], lower[column.first], lower[column.second], column.weight,
                    row.weight );
}

template<class Pixel>
void eim_warp( eim_TmplImage<Pixel>& targetA, const eim_Image& imageA, const ets_Float2DAlt& altA, int32 widthA,
               int32 heightA )
{
    eim_TmplImage<Pixel> copy;
    // The source has to be settled before the target is resized, since imageA may be the target.
    const eim_TmplImage<Pixel>& source = eim_source( imageA, targetA, copy );
    targetA.size( widthA, heightA );
    if( !source.size() )
    {
        // An empty source has no border pixel to repeat, so the target gets zero pixels.
        std::fill( targetA.begin(), targetA.end(), Pixel{} );
        return;
    }
    ets_Float2DAlt inverse = altA;
    // altA leads from the source to the target, but the loops need the source position of each
    // target pixel.
    inverse.invert();
    const ets_Float2DMat& mat = inverse.mat;
    for( int32 y = 0; y < targetA.height(); ++y )
    {
        // Each row starts from a fresh product, so the rounding errors of the steps along one row
        // do not reach the next.
        ets_Float2DVec position( inverse.vec.x + mat.xy * y, inverse.vec.y + mat.yy * y );
        if constexpr( std::is_same_v<Pixel, uint8> )
            if( source.width() > 1 && source.height() > 1 )
            {
                eim_warpRow( source.data(), source.width(), source.height(), position, { mat.xx, mat.yx },
                             targetA.row( y ), widthA );
                continue;
            }
        for( Pixel *out = targetA.row( y ), *end = out + targetA.width(); out < end; ++out )
        {
            *out = eim_pixelAt( source, position.x, position.y );
            position += { mat.xx, mat.yx };
        }
    }
}
