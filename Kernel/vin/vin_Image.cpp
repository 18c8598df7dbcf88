#include "vin_Image.h"

#include "ebs_DotProduct.h"
#include "ebs_Elements.h"
#include "ebs_ObjectCollection.h"
#include "ets_FloatVec.h"

#include <cfloat>

void vin_ImageSize::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "w = ", w );
            f( "h = ", h );
        } );
    f.check( w >= 0 && h >= 0, "an image cannot have a negative side" );
    if( f.reading() ) // most sizes become images of floats
        f.in().allows( ebs_saturate<int64>( cost() * sizeof( float ) ) );
}

bool vin_ImageSize::fits( const vin_Offset& offsetA, const vin_ImageSize& areaA ) const
{
    return offsetA.x >= 0 && offsetA.y >= 0 && areaA.w <= int64( w ) - offsetA.x && areaA.h <= int64( h ) - offsetA.y;
}

void vin_Region::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "offset = ", offset );
            f( "size =   ", size );
        } );
}

template<class Image, class Number>
bool vin_Sections<Image, Number>::fits( const vin_Offset& offsetA, const vin_ImageSize& areaA ) const
{
    return vin_ImageSize( image().width(), image().height() ).fits( offsetA, areaA );
}

template<class Image, class Number>
void vin_Sections<Image, Number>::checkContains( const vin_Offset& offsetA, const vin_ImageSize& areaA,
                                                 const char* signatureA ) const
{
    if( !fits( offsetA, areaA ) )
        ert_raiseError( "%s:\noffset (%i,%i) and area (%i,%i) does not fit into image (%i,%i)", signatureA, offsetA.x,
                        offsetA.y, areaA.w, areaA.h, image().width(), image().height() );
}

static void copyExp( const vin_Image&, vin_Image& ) {}
static void copyExp( const vin_Int8Image& sourceA, vin_Int8Image& imageA )
{
    imageA.exp( sourceA.exp() );
}

template<class Image, class Number>
void vin_Sections<Image, Number>::getSubImage( const vin_Offset& offsetA, const vin_ImageSize& sizeA,
                                               Image& imageA ) const
{
    if( !fits( offsetA, sizeA ) )
    {
        const char* const name = Image::record().name();
        const ebs_String signature( "void %s::getSubImage( const vin_Offset& offsetA, const vin_ImageSize& sizeA, %s& "
                                    "imageA ) const",
                                    name, name );
        checkContains( offsetA, sizeA, signature.text() );
    }
    imageA.size( sizeA );
    copyExp( image(), imageA );
    for( int32 y = 0; y < sizeA.h; ++y )
        std::copy_n( image().row( offsetA.y + y ) + offsetA.x, sizeA.w, imageA.row( y ) );
}

template<class Image, class Number>
void vin_Sections<Image, Number>::getSubImage( const vin_Offset& offsetA, const ets_Int2DVec& stepA,
                                               const vin_ImageSize& sizeA, int32 xBundleA, Image& imageA ) const
{
    const vin_ImageSize area( ebs_toInt32( xBundleA * ( ( sizeA.w - 1.0 ) * stepA.x + 1 ) ),
                              ebs_toInt32( ( sizeA.h - 1.0 ) * stepA.y + 1 ) );
    if( !fits( offsetA, area ) )
    {
        const char* const name = Image::record().name();
        const ebs_String signature( "void %s::getSubImage( const vin_Offset& offsetA, const ets_Int2DVec& stepA, const "
                                    "vin_ImageSize& sizeA, int32 xBundleA, %s& imageA ) const",
                                    name, name );
        checkContains( offsetA, area, signature.text() );
    }
    imageA.size( xBundleA * sizeA.w, sizeA.h );
    copyExp( image(), imageA );
    for( int32 y = 0; y < sizeA.h; ++y )
    {
        const auto* const row = image().row( offsetA.y + y * stepA.y ) + offsetA.x;
        for( int32 x = 0; x < sizeA.w; ++x )
            std::copy_n( row + x * stepA.x * xBundleA, xBundleA, imageA.row( y ) + x * xBundleA );
    }
}

template<class Image, class Number>
void vin_Sections<Image, Number>::bundleMax( const vin_Offset& offsetA, int32 bundleA, const vin_ImageSize& sizeA,
                                             Number* outA ) const
{
    std::fill_n( outA, bundleA, std::numeric_limits<Number>::lowest() );
    for( int32 y = 0; y < sizeA.h; ++y )
    {
        const Number* position = image().row( offsetA.y + y ) + offsetA.x;
        for( int32 x = 0; x < sizeA.w; ++x, position += bundleA )
            for( int32 c = 0; c < bundleA; ++c )
                outA[c] = std::max( outA[c], position[c] );
    }
}

// A square window whose size the compiler knows: each channel is written once.
template<int32 side, class Number>
static void squareMax( const Number* cornerA, int32 widthA, int32 bundleA, Number* outA )
{
    for( int32 c = 0; c < bundleA; ++c )
    {
        Number greatest = std::numeric_limits<Number>::lowest();
        for( int32 y = 0; y < side; ++y )
            for( int32 x = 0; x < side; ++x )
                greatest = std::max( greatest, cornerA[y * widthA + x * bundleA + c] );
        outA[c] = greatest;
    }
}

template<class Image, class Number>
void vin_Sections<Image, Number>::bundleMax2x2( const vin_Offset& offsetA, int32 bundleA, Number* outA ) const
{
    squareMax<2>( image().row( offsetA.y ) + offsetA.x, image().width(), bundleA, outA );
}

template<class Image, class Number>
void vin_Sections<Image, Number>::bundleMax3x3( const vin_Offset& offsetA, int32 bundleA, Number* outA ) const
{
    squareMax<3>( image().row( offsetA.y ) + offsetA.x, image().width(), bundleA, outA );
}

template class vin_Sections<vin_Image, float>;
template class vin_Sections<vin_Int8Image, int8>;

bool vin_Image::convert( const ebs_Object& objectA )
{
    const auto* const image = ebs_as<eim_FloatImage>( &objectA );
    if( image )
        eim_FloatImage::operator=( *image );
    return image;
}

void vin_Image::init( int32 wA, int32 hA, float valueA )
{
    size( wA, hA );
    fill( valueA );
}

void vin_Image::copyToVec( ets_FloatVec& vecA ) const
{
    vecA.size( size() );
    std::copy( begin(), end(), vecA.begin() );
}

vin_Image& vin_Image::refFromVec( int32 wA, int32 hA, const ets_FloatVec& vecA )
{
    if( vecA.size() != int64( wA ) * hA )
        ert_raiseError( "%s:\n vector size (%i) differs from required size (%ix%i)",
                        "vin_Image& vin_Image::refFromVec( int32 wA, int32 hA, const ets_FloatVec& vecA )", vecA.size(),
                        wA, hA );
    borrow( vecA.data(), wA, hA );
    return *this;
}

static void checkSize( const vin_Image& image1A, const vin_Image& image2A, const char* signatureA )
{
    if( image1A.size() != image2A.size() )
        ert_raiseError( "%s:\nimages differ in size (%i vs. %i)", signatureA, image1A.size(), image2A.size() );
}

vin_Image& vin_Image::operator+=( const vin_Image& imageA )
{
    checkSize( *this, imageA, "vin_Image& operator+=( const vin_Image& imageA )" );
    std::transform( begin(), end(), imageA.begin(), begin(), std::plus<float>() );
    return *this;
}

vin_Image& vin_Image::operator-=( const vin_Image& imageA )
{
    checkSize( *this, imageA, "vin_Image& operator-=( const vin_Image& imageA )" );
    std::transform( begin(), end(), imageA.begin(), begin(), std::minus<float>() );
    return *this;
}

bool vin_Image::hasNaN() const
{
    return std::any_of( begin(), end(), []( float value ) { return std::isnan( value ); } );
}

float vin_Image::dotProduct( const vin_Image& imageA ) const
{
    return ebs_dotProduct( data(), imageA.data(), size() );
}

float vin_Image::correlate( const vin_Offset& offsetA, const vin_Image& kernelA ) const
{
    double sum = 0;
    for( int32 y = 0; y < kernelA.height(); ++y )
        sum += ebs_dotProduct( kernelA.row( y ), row( offsetA.y + y ) + offsetA.x, kernelA.width() );
    return float( sum );
}

float vin_Image::maxValue( const vin_Offset& offsetA, const ets_Int2DVec& stepA, const vin_ImageSize& sizeA ) const
{
    float greatest = -FLT_MAX;
    for( int32 y = 0; y < sizeA.h; ++y )
    {
        const float* const values = row( offsetA.y + y * stepA.y ) + offsetA.x;
        for( int32 x = 0; x < sizeA.w; ++x )
            greatest = std::max( greatest, values[x * stepA.x] );
    }
    return greatest;
}

// Takes over the objects of a collection, each as the image that it can become.
template<class Arr>
static bool importEach( Arr& arrA, const ebs_Object& objectA )
{
    const auto* const images = ebs_as<ebs_ObjectCollection>( &objectA );
    if( !images )
        return false;
    arrA.size( images->size() );
    for( int32 i = 0; i < arrA.size(); ++i )
        if( const ebs_Object* const image = images->at( i ) )
            arrA[i] = *image;
        else
            arrA[i].free();
    return true;
}

bool vin_ImageArr::convert( const ebs_Object& objectA )
{
    return importEach( *this, objectA );
}

void vin_ImageArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.bracedList( *this );
}

float vin_ImageArr::minValue() const
{
    float least = size() ? FLT_MAX : 0;
    for( const vin_Image& image : *this )
        least = std::min( least, image.min() );
    return least;
}

float vin_ImageArr::maxValue() const
{
    float greatest = size() ? -FLT_MAX : 0;
    for( const vin_Image& image : *this )
        greatest = std::max( greatest, image.max() );
    return greatest;
}

bool vin_ImageArr::hasNaN() const
{
    return std::any_of( begin(), end(), []( const vin_Image& image ) { return image.hasNaN(); } );
}

bool vin_Int8Image::operator==( const ebs_Object& objectA ) const
{
    const auto* const other = ebs_as<vin_Int8Image>( &objectA );
    return other && width() == other->width() && height() == other->height() && expE == other->expE &&
           std::equal( begin(), end(), other->begin() );
}

bool vin_Int8Image::convert( const ebs_Object& objectA )
{
    const auto* const image = ebs_as<vin_Image>( &objectA );
    if( image )
        quantize( *image );
    return image;
}

void vin_Int8Image::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    int32 width = f.reading() ? 0 : this->width(), height = f.reading() ? 0 : this->height();
    f.block(
        [&]
        {
            f( "width =  ", width );
            f( "height = ", height );
            if( f.reading() )
            {
                f.check( width >= 0 && height >= 0, "an image cannot have a negative side" );
                f.in().covers( int64( width ) * height, 1 );
                size( width, height );
            }
            f( "exp =    ", expE );
            pixels( f );
        } );
}

void vin_Int8Image::pixels( ebs_Fields& f )
{
    if( !f.text() )
        ebs_block( f, f.elements( *this ), size() );
    else if( f.reading() )
        for( int8& pixel : *this )
            f.value( pixel );
    else
        for( int32 y = 0; y < height(); ++y )
        {
            for( int32 x = 0; x < width(); ++x )
                f.out().write( ebs_String( "% 4i ", std::as_const( *this ).row( y )[x] ).text() );
            f.line( "" );
        }
}

void vin_Int8Image::fill( int8 valueA, int32 expA )
{
    expE = expA;
    std::fill( begin(), end(), valueA );
}

void vin_Int8Image::init( int32 wA, int32 hA, int8 valueA, int32 expA )
{
    size( wA, hA );
    fill( valueA, expA );
}

void vin_Int8Image::quantize( const eim_FloatImage& imageA, int32 expA )
{
    size( imageA.width(), imageA.height() );
    expE = expA;
    const double scale = std::ldexp( 1.0, -expA );
    std::transform( imageA.begin(), imageA.end(), begin(), [=]( float value ) { return vin_toInt8( scale * value ); } );
}

void vin_Int8Image::quantize( const eim_FloatImage& imageA )
{
    float greatest = 0;
    for( const float value : imageA )
        greatest = std::max( greatest, std::abs( value ) );
    greatest = std::min( greatest, FLT_MAX );

    int32 exp = 0;
    for( ; greatest > 0 && greatest < 127; greatest *= 2 )
        --exp;
    for( ; greatest > 127; greatest /= 2 )
        ++exp;
    quantize( imageA, exp );
}

void vin_Int8Image::copyToVec( ets_FloatVec& vecA ) const
{
    vecA.size( size() );
    const float unit = float( std::ldexp( 1.0, expE ) );
    std::transform( begin(), end(), vecA.begin(), [=]( int8 value ) { return value * unit; } );
}

int32 vin_Int8Image::dotProduct( const vin_Int8Image& imageA ) const
{
    return ebs_dotProduct( data(), imageA.data(), size() );
}

bool vin_Int8ImageArr::convert( const ebs_Object& objectA )
{
    return importEach( *this, objectA );
}

void vin_Int8ImageArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.bracedList( *this );
}

void vin_Int8ImageArr::quantize( const vin_ImageArr& arrA )
{
    size( arrA.size() );
    for( int32 i = 0; i < size(); ++i )
        ( *this )[i].quantize( arrA[i] );
}
