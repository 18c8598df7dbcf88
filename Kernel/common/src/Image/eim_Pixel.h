#pragma once

#include "ebs_Complex.h"
#include "ebs_Number.h"
#include "ebs_RGBByte.h"
#include "eim_Image.h"

#include <type_traits>

template<class... Types>
struct eim_PixelTypes
{
};

// What the image of a kind of pixels is called, from which pixels it is made, which ones are added to it or multiplied
// with it, from which images it copies sections, and what it says to others.
template<class Pixel>
struct eim_Pixel;

template<>
struct eim_Pixel<uint8>
{
    static constexpr eim_ImageType imageType = eim_BYTE_IMAGE;
    static constexpr const char* className = "eim_ByteImage";
    using Sources = eim_PixelTypes<uint8, float, ebs_Complex, ebs_RGBByte, int32, int16>;
    using Operands = eim_PixelTypes<uint8, float, int32>;
    using Sections = eim_PixelTypes<uint8, float>;
    static constexpr const char* noSource =
        "eim_Image& eim_ByteImage::operator=( const eim_Image& imageA ): attempt to copy an unknown type";
    static constexpr const char* noSection =
        "void eim_ByteImage::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA ): cannot "
        "copy from '%s'";
};

template<>
struct eim_Pixel<float>
{
    static constexpr eim_ImageType imageType = eim_FLOAT_IMAGE;
    static constexpr const char* className = "eim_FloatImage";
    using Sources = eim_PixelTypes<uint8, float, ebs_Complex, ebs_AbsPhase, int32>;
    using Operands = Sources;
    using Sections = eim_PixelTypes<uint8, float, ebs_Complex, ebs_AbsPhase>;
    static constexpr const char* noSource =
        "eim_FloatImage::operator=( const eim_Image& ): attempt to copy an unknown type";
    static constexpr const char* noSection =
        "eim_FloatImage::copy( const eim_Image&, const ets_IntRect& ): source image type unknown";
};

template<>
struct eim_Pixel<int32>
{
    static constexpr eim_ImageType imageType = eim_INT_IMAGE;
    static constexpr const char* className = "eim_IntImage";
    using Sources = eim_PixelTypes<uint8, float, int32>;
    using Operands = Sources;
    using Sections = Sources;
    static constexpr const char* noSource =
        "eim_Image& eim_IntImage::operator=( const eim_Image& imageA ): attempt to copy an unknown type";
    static constexpr const char* noSection =
        "eim_IntImage::copy( const eim_Image&, const ets_IntRect& ): source image type unknown";
};

template<>
struct eim_Pixel<int16>
{
    static constexpr eim_ImageType imageType = eim_SHORT_IMAGE;
    static constexpr const char* className = "eim_ShortImage";
    using Sources = eim_PixelTypes<uint8, float, ebs_Complex, ebs_RGBByte, int32, int16>;
    using Operands = eim_PixelTypes<uint8, float, int32, int16>;
    using Sections = eim_PixelTypes<uint8, float, int16>;
    static constexpr const char* noSource =
        "eim_Image& eim_ShortImage::operator=( const eim_Image& imageA ): attempt to copy an unknown type";
    static constexpr const char* noSection =
        "void eim_ShortImage::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA ): source "
        "image type unknown";
};

template<>
struct eim_Pixel<ebs_Complex>
{
    static constexpr eim_ImageType imageType = eim_COMPLEX_IMAGE;
    static constexpr const char* className = "eim_ComplexImage";
    using Sources = eim_PixelTypes<uint8, float, ebs_Complex, ebs_AbsPhase>;
    using Operands = Sources;
    using Sections = Sources;
    static constexpr const char* noSource =
        "eim_Image& eim_ComplexImage::operator=( const eim_Image& imageA ): attempt to copy an unknown type";
    static constexpr const char* noSection =
        "void eim_ComplexImage::copy( const eim_Image&, const ets_IntRect& ): source image type unknown";
};

template<>
struct eim_Pixel<ebs_AbsPhase>
{
    static constexpr eim_ImageType imageType = eim_ABS_PHASE_IMAGE;
    static constexpr const char* className = "eim_AbsPhaseImage";
    using Sources = eim_PixelTypes<uint8, float, ebs_Complex, ebs_AbsPhase>;
    using Operands = Sources;
    using Sections = Sources;
    static constexpr const char* noSource =
        "eim_Image& eim_AbsPhaseImage::operator=( const eim_Image& imageA ): attempt to copy an unknown type";
    static constexpr const char* noSection =
        "eim_AbsPhaseImage::copy( const eim_Image&, const ets_IntRect& ): source image type unknown";
};

template<>
struct eim_Pixel<ebs_RGBByte>
{
    static constexpr eim_ImageType imageType = eim_RGB_BYTE_IMAGE;
    static constexpr const char* className = "eim_RGBByteImage";
    using Sources = eim_PixelTypes<uint8, ebs_RGBByte>;
    using Operands = eim_PixelTypes<ebs_RGBByte>;
    using Sections = eim_PixelTypes<ebs_RGBByte>;
    static constexpr const char* noSource =
        "eim_Image& eim_RGBByteImage::operator=( const eim_Image& imageA ): attempt to copy an unhandled type";
    static constexpr const char* noSection =
        "eim_RGBByteImage::copy( const eim_Image&, const ets_IntRect& ): source image type unknown";
};

template<>
struct eim_Pixel<ebs_UVByte>
{
    static constexpr eim_ImageType imageType = eim_UV_BYTE_IMAGE;
    static constexpr const char* className = "eim_UVByteImage";
    using Sources = eim_PixelTypes<ebs_UVByte>;
    using Operands = eim_PixelTypes<>;
    using Sections = eim_PixelTypes<ebs_UVByte>;
    static constexpr const char* noSource =
        "eim_Image& eim_UVByteImage::operator=( const eim_Image& imageA ): attempt to copy an unhandled type \"%s\"";
    static constexpr const char* noSection =
        "void eim_UVByteImage::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA ):\n: "
        "source image (%s) not handled";
};

// A pixel as one of another kind. Integers take the low bits of a value that is cut toward zero.
template<class Pixel, class Source>
Pixel eim_pixel( const Source& valueA )
{
    constexpr bool isNumber = std::is_arithmetic_v<Pixel>;
    if constexpr( std::is_same_v<Pixel, Source> )
        return valueA;
    else if constexpr( std::is_same_v<Source, ebs_RGBByte> )
        return valueA.gray();
    else if constexpr( std::is_same_v<Pixel, ebs_RGBByte> )
        return { valueA, valueA, valueA };
    else if constexpr( isNumber && std::is_same_v<Source, ebs_Complex> )
        return eim_pixel<Pixel>( valueA.abs() );
    else if constexpr( isNumber && std::is_same_v<Source, ebs_AbsPhase> )
        return eim_pixel<Pixel>( valueA.magnitude );
    else if constexpr( std::is_same_v<Source, ebs_AbsPhase> )
        return ebs_Complex( valueA );
    else if constexpr( std::is_same_v<Source, ebs_Complex> )
        return ebs_AbsPhase( valueA.abs(), ebs_Phase( valueA ) );
    else if constexpr( std::is_same_v<Pixel, ebs_Complex> )
        return ebs_Complex( valueA, 0 );
    else if constexpr( std::is_same_v<Pixel, ebs_AbsPhase> )
        return ebs_AbsPhase( std::fabs( float( valueA ) ), ebs_Phase( 0 ) );
    else if constexpr( std::is_floating_point_v<Source> && std::is_unsigned_v<Pixel> )
        return Pixel( ebs_toUInt32( valueA ) );
    else if constexpr( std::is_floating_point_v<Source> && std::is_integral_v<Pixel> )
        return Pixel( ebs_toInt32( valueA ) );
    else
        return Pixel( valueA );
}

// A part of a complex value.
inline float eim_part( const ebs_Complex& pixelA, ebs_CmplConvType typeA )
{
    return typeA == ebs_REAL ? pixelA.re : typeA == ebs_IMAGINARY ? pixelA.im : pixelA.abs();
}
inline float eim_part( const ebs_AbsPhase& pixelA, ebs_CmplConvType typeA )
{
    if( typeA == ebs_MAGNITUDE )
        return pixelA.magnitude;
    return pixelA.magnitude * ( typeA == ebs_REAL ? pixelA.phase.cos() : pixelA.phase.sin() );
}

template<class Pixel>
bool eim_isEqual( const Pixel& pixel1A, const Pixel& pixel2A )
{
    if constexpr( std::is_same_v<Pixel, ebs_Complex> )
        return ebs_floatEqual( pixel1A.re, pixel2A.re ) && ebs_floatEqual( pixel1A.im, pixel2A.im );
    else if constexpr( std::is_same_v<Pixel, ebs_AbsPhase> )
        return ebs_floatEqual( pixel1A.magnitude, pixel2A.magnitude ) &&
               std::abs( int16( ( pixel1A.phase - pixel2A.phase ).angle ) ) <= 9;
    else if constexpr( std::is_same_v<Pixel, ebs_RGBByte> )
        return pixel1A.r == pixel2A.r && pixel1A.g == pixel2A.g && pixel1A.b == pixel2A.b;
    else
        return pixel1A == pixel2A;
}
