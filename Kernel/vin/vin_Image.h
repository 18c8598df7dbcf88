#pragma once

#include "eim_FloatImage.h"
#include "ets_Float2DVec.h"

class ets_FloatVec;

// Activation images are what flows through networks. The channels of a position, its bundle, stand side by side:
// channel c of position (x, y) is in column x * bundle + c of row y. Offsets and areas count columns and rows, not
// positions.

using vin_Offset = ets_Int2DVec;

class vin_ImageSize : public ebs_Object
{
    K_OBJECT( vin_ImageSize )
    vin_ImageSize() = default;
    vin_ImageSize( int32 wA, int32 hA ) : w( wA ), h( hA ) {}
    void fields( ebs_Fields& f ) override;
    bool fits( const vin_Offset& offsetA, const vin_ImageSize& areaA ) const; // into this size
    // Of a pass over all pixels. Empty rows take time, too.
    double cost() const { return double( std::max( w, 1 ) ) * std::max( h, 1 ); }

    int32 w = 0;
    int32 h = 0;
};

class vin_Region : public ebs_Object
{
    K_OBJECT( vin_Region )
    void fields( ebs_Fields& f ) override;

    vin_Offset offset;
    vin_ImageSize size;
};

// What images of floats and of 8-bit numbers have in common.
template<class Image, class Number>
class vin_Sections
{
public:
    bool fits( const vin_Offset& offsetA, const vin_ImageSize& areaA ) const;
    void checkContains( const vin_Offset& offsetA, const vin_ImageSize& areaA, const char* signatureA ) const;

    // Copies a section. The second form takes a grid of bundles, a step apart from one another.
    void getSubImage( const vin_Offset& offsetA, const vin_ImageSize& sizeA, Image& imageA ) const;
    void getSubImage( const vin_Offset& offsetA, const ets_Int2DVec& stepA, const vin_ImageSize& sizeA, int32 xBundleA,
                      Image& imageA ) const;

    // The greatest value of each channel in a window of positions, which the caller sees to be inside.
    void bundleMax( const vin_Offset& offsetA, int32 bundleA, const vin_ImageSize& sizeA, Number* outA ) const;
    void bundleMax2x2( const vin_Offset& offsetA, int32 bundleA, Number* outA ) const;
    void bundleMax3x3( const vin_Offset& offsetA, int32 bundleA, Number* outA ) const;

private:
    const Image& image() const { return static_cast<const Image&>( *this ); }
};

class vin_Image : public eim_FloatImage, public vin_Sections<vin_Image, float>
{
    K_OBJECT( vin_Image, eim_FloatImage )
    vin_Image() = default;
    explicit vin_Image( const vin_ImageSize& sizeA ) { size( sizeA.w, sizeA.h ); }
    vin_Image( const vin_ImageSize& sizeA, float valueA ) { init( sizeA.w, sizeA.h, valueA ); }
    using eim_FloatImage::operator==;
    bool operator==( const ebs_Object& objectA ) const override
    {
        return ebs_as<vin_Image>( &objectA ) && eim_FloatImage::operator==( objectA );
    }
    void fields( ebs_Fields& f ) override { eim_FloatImage::fields( f ); }

    using eim_FloatImage::size;
    void size( const vin_ImageSize& sizeA ) { size( sizeA.w, sizeA.h ); }
    void init( int32 wA, int32 hA, float valueA );
    void copyToVec( ets_FloatVec& vecA ) const;
    vin_Image& refFromVec( int32 wA, int32 hA, const ets_FloatVec& vecA ); // a view, to be read as a constant

    using eim_FloatImage::operator+=;
    using eim_FloatImage::operator-=;
    virtual vin_Image& operator+=( const vin_Image& imageA );
    virtual vin_Image& operator-=( const vin_Image& imageA );
    bool hasNaN() const;

    // The caller sees to it that the other image and the window are large enough.
    virtual float dotProduct( const vin_Image& imageA ) const;
    float correlate( const vin_Offset& offsetA, const vin_Image& kernelA ) const;
    float maxValue( const vin_Offset& offsetA, const ets_Int2DVec& stepA, const vin_ImageSize& sizeA ) const;

protected:
    bool convert( const ebs_Object& objectA ); // any image of floats
};

class vin_ImageArr : public ebs_Object, public ert_TmplArr<vin_Image>
{
    K_OBJECT( vin_ImageArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    float minValue() const; // 0 when there is none
    float maxValue() const;
    bool hasNaN() const;

protected:
    bool convert( const ebs_Object& objectA ); // any collection of such images; what is missing there becomes empty
};

// A pixel q stands for q * 2^exp.
class vin_Int8Image : public ebs_Object, public eim_TmplImage<int8>, public vin_Sections<vin_Int8Image, int8>
{
    K_OBJECT( vin_Int8Image )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    int32 exp() const { return expE; }
    void exp( int32 expA ) { expE = expA; }
    using eim_TmplImage<int8>::size;
    void size( const vin_ImageSize& sizeA ) { size( sizeA.w, sizeA.h ); }
    void fill( int8 valueA, int32 expA );
    void init( int32 wA, int32 hA, int8 valueA, int32 expA );
    virtual int8* pixelPtr( int32 indexA ) { return data() + indexA; }
    virtual const int8* pixelPtr( int32 indexA ) const { return data() + indexA; }

    void quantize( const eim_FloatImage& imageA, int32 expA );
    void quantize( const eim_FloatImage& imageA ); // with the least exponent that keeps all values within 127
    void copyToVec( ets_FloatVec& vecA ) const;

    // The caller sees to it that the other image and the window are large enough.
    virtual int32 dotProduct( const vin_Int8Image& imageA ) const;

protected:
    bool convert( const ebs_Object& objectA ); // a vin_Image, as quantize() does

private:
    void pixels( ebs_Fields& f );

    int32 expE = 0;
};

class vin_Int8ImageArr : public ebs_Object, public ert_TmplArr<vin_Int8Image>
{
    K_OBJECT( vin_Int8ImageArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
    void quantize( const vin_ImageArr& arrA );

protected:
    bool convert( const ebs_Object& objectA ); // any collection of such images or of vin_Image
};

// The nearest 8-bit number, ties to even. What is no number becomes the least one.
inline int8 vin_toInt8( double valueA )
{
    return !( valueA >= -128 ) ? -128 : valueA < 127 ? int8( std::lrint( valueA ) ) : 127;
}
