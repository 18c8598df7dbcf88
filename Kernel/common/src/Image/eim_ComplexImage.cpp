/*
 * Adds, subtracts, multiplies and stores images of complex pixels. Each operator between images
 * hands a function for one pair of pixels to eim_combine(), which applies it to this image and the
 * operand. If that returns false, the operand is refused with an error that names the operator.
 */
#include "eim_ComplexImage.h"

#include "eim_TypedImage.hpp"

template class eim_TypedImage<ebs_Complex>;

void eim_ComplexImage::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    pixels( f, true );
}

eim_Image& eim_ComplexImage::operator+=( const eim_Image& imageA )
{
    const auto sum = []( const ebs_Complex& a, const auto& pixel )
    {
        // The operand may have another pixel type, so its pixel is made complex first.
        const auto b = eim_pixel<ebs_Complex>( pixel );
        return ebs_Complex( a.re + b.re, a.im + b.im );
    };
    if( !eim_combine( *this, imageA, "operator+=", sum ) )
        eim_refuseOperand<ebs_Complex>( "operator+=", "add" );
    return *this;
}

eim_Image& eim_ComplexImage::operator-=( const eim_Image& imageA )
{
    const auto difference = []( const ebs_Complex& a, const auto& pixel )
    {
        const auto b = eim_pixel<ebs_Complex>( pixel );
        return ebs_Complex( a.re - b.re, a.im - b.im );
    };
    if( !eim_combine( *this, imageA, "operator-=", difference ) )
        eim_refuseOperand<ebs_Complex>( "operator-=", "subtract" );
    return *this;
}

eim_Image& eim_ComplexImage::operator*=( const eim_Image& imageA )
{
    const auto product = []( const ebs_Complex& a, const auto& pixel )
    {
        const auto b = eim_pixel<ebs_Complex>( pixel );
        // The complex product: ( 1, 2 ) times ( 3, 4 ) gives ( 3 - 8, 4 + 6 ), that is ( -5, 10 ).
        return ebs_Complex( a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re );
    };
    if( !eim_combine( *this, imageA, "operator*=", product ) )
        eim_refuseOperand<ebs_Complex>( "operator*=", "multiply with" );
    return *this;
}

eim_Image& eim_ComplexImage::operator+=( const ebs_Complex& valueA )
{
    // One value is added to all pixels, so no sizes or types have to match, and an empty image
    // stays as it is.
    for( ebs_Complex& pixel : *this )
        pixel = { pixel.re + valueA.re, pixel.im + valueA.im };
    return *this;
}
