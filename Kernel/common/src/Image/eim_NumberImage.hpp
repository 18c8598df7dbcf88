/*
 * Defines the pixel arithmetic, rescaling and turning of number images. The operators hand a
 * function for one pair of pixels to eim_combine and raise an error when it does not accept the
 * operand's type. Rescaling settles the empty cases itself and leaves the rest to eim_rescale.
 * Turning goes through the result pixel by pixel and blends four source pixels, taking the image
 * as if it repeated without end.
 */
#pragma once

// The definitions of eim_NumberImage.h, for the sources of its classes.

#include "eim_NumberImage.h"
#include "eim_Sampling.hpp"

template<class Number>
eim_Image& eim_NumberImage<Number>::operator+=( const eim_Image& imageA )
{
    // The operand is converted first and the sum afterwards, so a fraction in b is lost before it
    // is added.
    const auto sum = []( Number a, auto b ) { return Number( a + eim_pixel<Number>( b ) ); };
    if( !eim_combine( *this, imageA, "operator+=", sum ) )
        eim_refuseOperand<Number>( "operator+=", "add" );
    return *this;
}

template<class Number>
eim_Image& eim_NumberImage<Number>::operator-=( const eim_Image& imageA )
{
    const auto difference = []( Number a, auto b ) { return Number( a - eim_pixel<Number>( b ) ); };
    if( !eim_combine( *this, imageA, "operator-=", difference ) )
        eim_refuseOperand<Number>( "operator-=", "subtract" );
    return *this;
}

template<class Number>
eim_Image& eim_NumberImage<Number>::operator*=( const eim_Image& imageA )
{
    const auto product = []( Number a, auto b )
    {
        // A fraction matters in a factor: 3 * 1.5 gives 4, while converting 1.5 first would give
        // 3.
        if constexpr( std::is_same_v<decltype( b ), float> ) // cut after the product
            return eim_pixel<Number>( float( a ) * b );
        else
            return Number( a * eim_pixel<Number>( b ) );
    };
    if( !eim_combine( *this, imageA, "operator*=", product ) )
        eim_refuseOperand<Number>( "operator*=", "multiply with" );
    return *this;
}

template<class Number>
ets_IntRect eim_NumberImage<Number>::rescale( const eim_Image& imageA, int32 widthA, int32 heightA )
{
    return rescale( imageA, imageA.rect(), widthA, heightA );
}

template<class Number>
ets_IntRect eim_NumberImage<Number>::rescale( const eim_Image& imageA, const ets_IntRect& sectionA, int32 widthA,
                                              int32 heightA )
{
    // A result without pixels comes first; a source or section without pixels then still gives the
    // requested size, filled with 0.
    if( widthA <= 0 || heightA <= 0 )
        this->size( 0, 0 );
    else if( sectionA.width() <= 0 || sectionA.height() <= 0 || !imageA.size() )
    {
        this->size( widthA, heightA );
        this->fill( 0 );
    }
    else
        return eim_rescale( *this, imageA, sectionA, widthA, heightA );
    return sectionA;
}

// A position in an image of sizeA pixels that repeats without end.
inline eim_Sample eim_periodicSample( float positionA, int32 sizeA )
{
    float position = positionA;
    // Moves the position into the image: -0.25 with 4 pixels becomes -0.25 + 4 = 3.75, which lies
    // between pixel 3 and pixel 0 with weight 0.75.
    if( position < 0 || position >= sizeA )
        position -= sizeA * std::floor( position / sizeA );
    const int32 whole = ebs_toInt32( position );
    // A tiny negative position plus 4 can round to exactly 4; pixel 0 is then taken with weight 0.
    const int32 first = whole >= 0 && whole < sizeA ? whole : 0; // rounding can end just outside
    return { first, first + 1 < sizeA ? first + 1 : 0, position - whole };
}

template<class Number>
void eim_NumberImage<Number>::rotate( const eim_Image& imageA, float angleA, int32 xA, int32 yA )
{
    eim_TmplImage<Number> copy;
    // Has to come before size(), since imageA may be this very image; copy must outlive the loops,
    // as source can refer to it.
    const eim_TmplImage<Number>& source = eim_source( imageA, *this, copy );
    this->size( source.width(), source.height() );
    // The inner maximum keeps the upper limit at 0 for an empty image, because std::clamp needs
    // limits in order.
    const float centerX = float( std::clamp( xA, 0, std::max( source.width() - 1, 0 ) ) );
    const float centerY = float( std::clamp( yA, 0, std::max( source.height() - 1, 0 ) ) );
    const float c = float( std::cos( double( angleA ) ) ), s = float( std::sin( double( angleA ) ) );
    Number* out = this->data();
    for( int32 y = 0; y < source.height(); ++y )
    {
        // Computes where a result pixel comes from, not where a source pixel goes, so the result
        // has no gaps. At a quarter turn c is about 0 and s is 1: moving along x walks down a
        // source column.
        const float rowX = centerX - ( y - centerY ) * s, rowY = centerY + ( y - centerY ) * c;
        for( int32 x = 0; x < source.width(); ++x )
        {
            const eim_Sample column = eim_periodicSample( rowX + ( x - centerX ) * c, source.width() );
            const eim_Sample row = eim_periodicSample( rowY + ( x - centerX ) * s, source.height() );
            // The row after the last one is the first again, so lower can lie above upper in
            // memory.
            const Number *upper = source.row( row.first ), *lower = source.row( row.second );
            const float top = eim_blend( upper[column.first], upper[column.second], column.weight );
            const float bottom = eim_blend( lower[column.first], lower[column.second], column.weight );
            *out++ = eim_pixel<Number>( bottom * row.weight + top * ( 1.0 - row.weight ) );
        }
    }
}

template<class Number>
void eim_NumberImage<Number>::rotate( const eim_Image& imageA, float angleA, const ets_Int2DVec& centerA )
{
    rotate( imageA, angleA, centerA.x, centerA.y );
}
