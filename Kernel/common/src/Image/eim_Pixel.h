/*
 * Relates the pixel types to one another at compile time and converts single pixels between them.
 * Each specialization of eim_Pixel names the image type of its pixel, the pixel types it can be
 * combined with for each use, and the error texts for other images. The functions below it work on
 * values: eim_pixel converts, eim_part takes one component of a complex value, and eim_isEqual
 * compares with a tolerance where rounding is to be expected.
 */
#pragma once

#include "ebs_Complex.h"
#include "ebs_Number.h"
#include "ebs_RGBByte.h"
#include "eim_Image.h"

#include <type_traits>

// Holds no data; the list of types is the whole content, for templates that unpack it.
template<class... Types>
struct eim_PixelTypes
{
};

// What the images of a kind of pixels have in common: from which pixels they are made, which ones are added to them or
// multiplied with them, from which images they copy sections, and what they say to others. The texts name their own
// class and that of the other image.
template<eim_ImageType imageTypeA, class SourcesA, class OperandsA = SourcesA, class SectionsA = SourcesA>
struct eim_PixelKind
{
    // With only a list of sources given, the same list also serves for operands and sections.
    static constexpr eim_ImageType imageType = imageTypeA;
    using Sources = SourcesA;
    using Operands = OperandsA;
    using Sections = SectionsA;
    // The texts are format strings. A specialization that declares a member of the same name hides
    // the one here, so users must go through eim_Pixel and not through this base.
    static constexpr const char* noSource =
        "eim_Image& %s::operator=( const eim_Image& imageA ): attempt to copy an unknown type";
    static constexpr const char* noSection =
        "%s::copy( const eim_Image&, const ets_IntRect& ): source image type unknown";
};

// Declared without a body, so that a pixel type without a specialization fails to compile.
template<class Pixel>
struct eim_Pixel;

// Complex, RGB and int16 images can be assigned to a byte image, but not added or multiplied, and
// sections come only from byte and float images.
template<>
struct eim_Pixel<uint8>
    : eim_PixelKind<eim_BYTE_IMAGE, eim_PixelTypes<uint8, float, ebs_Complex, ebs_RGBByte, int32, int16>,
                    eim_PixelTypes<uint8, float, int32>, eim_PixelTypes<uint8, float>>
{
    static constexpr const char* noSection =
        "void %s::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA ): cannot copy from "
        "'%s'";
};

template<>
struct eim_Pixel<float> : eim_PixelKind<eim_FLOAT_IMAGE, eim_PixelTypes<uint8, float, ebs_Complex, ebs_AbsPhase, int32>,
                                        eim_PixelTypes<uint8, float, ebs_Complex, ebs_AbsPhase, int32>,
                                        eim_PixelTypes<uint8, float, ebs_Complex, ebs_AbsPhase>>
{
    static constexpr const char* noSource = "%s::operator=( const eim_Image& ): attempt to copy an unknown type";
};

// The one list counts for assignment, arithmetic and sections alike.
template<>
struct eim_Pixel<int32> : eim_PixelKind<eim_INT_IMAGE, eim_PixelTypes<uint8, float, int32>>
{
};

template<>
struct eim_Pixel<int16>
    : eim_PixelKind<eim_SHORT_IMAGE, eim_PixelTypes<uint8, float, ebs_Complex, ebs_RGBByte, int32, int16>,
                    eim_PixelTypes<uint8, float, int32, int16>, eim_PixelTypes<uint8, float, int16>>
{
    static constexpr const char* noSection =
        "void %s::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA ): source image type "
        "unknown";
};

template<>
struct eim_Pixel<ebs_Complex>
    : eim_PixelKind<eim_COMPLEX_IMAGE, eim_PixelTypes<uint8, float, ebs_Complex, ebs_AbsPhase>>
{
    static constexpr const char* noSection =
        "void %s::copy( const eim_Image&, const ets_IntRect& ): source image type unknown";
};

template<>
struct eim_Pixel<ebs_AbsPhase>
    : eim_PixelKind<eim_ABS_PHASE_IMAGE, eim_PixelTypes<uint8, float, ebs_Complex, ebs_AbsPhase>>
{
};

// Grey bytes can become colours by assignment, while arithmetic and sections take RGB only.
template<>
struct eim_Pixel<ebs_RGBByte> : eim_PixelKind<eim_RGB_BYTE_IMAGE, eim_PixelTypes<uint8, ebs_RGBByte>,
                                              eim_PixelTypes<ebs_RGBByte>, eim_PixelTypes<ebs_RGBByte>>
{
    static constexpr const char* noSource =
        "eim_Image& %s::operator=( const eim_Image& imageA ): attempt to copy an unhandled type";
};

template<>
struct eim_Pixel<ebs_UVByte> : eim_PixelKind<eim_UV_BYTE_IMAGE, eim_PixelTypes<ebs_UVByte>>
{
    // This text has a second place to fill, for the source image, after that for the class.
    static constexpr const char* noSection =
        "void %s::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA ):\n: source image "
        "(%s) not handled";
};

// A pixel as one of another kind. Integers take the low bits of a value that is cut toward zero.
template<class Pixel, class Source>
Pixel eim_pixel( const Source& valueA )
{
    // True for the integer and float pixels. These take the magnitude of a complex value, while
    // the complex kinds keep the phase as well.
    constexpr bool isNumber = std::is_arithmetic_v<Pixel>;
    // The order of the branches counts, as the later ones rely on what the earlier ones have taken
    // out. Complex sources call the function again with their magnitude, so that the cut to
    // integers happens in one place: 3 + 4i gives 5. Floats reach small integers by way of 32
    // bits, because a direct cast of a value out of range is undefined in C++; 300.7 as uint8
    // becomes 300 and then 44.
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
    // A type that is neither real nor imaginary gives the magnitude.
    return typeA == ebs_REAL ? pixelA.re : typeA == ebs_IMAGINARY ? pixelA.im : pixelA.abs();
}
inline float eim_part( const ebs_AbsPhase& pixelA, ebs_CmplConvType typeA )
{
    // The magnitude is stored as such, so only the other parts cost a cosine or a sine.
    if( typeA == ebs_MAGNITUDE )
        return pixelA.magnitude;
    // Here what is not ebs_REAL counts as imaginary. A magnitude of 2 at a quarter turn has a real
    // part of about 0 and an imaginary part of about 2.
    return pixelA.magnitude * ( typeA == ebs_REAL ? pixelA.phase.cos() : pixelA.phase.sin() );
}

template<class Pixel>
bool eim_isEqual( const Pixel& pixel1A, const Pixel& pixel2A )
{
    // The phase difference is cast to int16 so that a small step backwards stays small: 65533
    // becomes -3 and passes the limit of 9. Plain numbers, floats among them, must match exactly.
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
