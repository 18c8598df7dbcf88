#pragma once

// The definitions of eim_TypedImage.h, for the sources of its classes.

#include "ebs_Elements.h"
#include "eim_Pixel.h"
#include "eim_Sampling.h"
#include "eim_TypedImage.h"
#include "ets_Float2DAlt.h"

// Calls workA with the pixels of the image if they are of one of the types. False when they are not.
template<class... Types, class Work>
bool eim_visit( eim_PixelTypes<Types...>, const eim_Image& imageA, const Work& workA )
{
    const auto visits = [&]( const auto* pixelsA )
    {
        if( pixelsA )
            workA( *pixelsA );
        return pixelsA != nullptr;
    };
    return ( visits( dynamic_cast<const eim_TmplImage<Types>*>( &imageA ) ) || ... );
}

// The class of the images with such pixels.
template<class Pixel>
ebs_String eim_className()
{
    constexpr eim_ImageType type = eim_Pixel<Pixel>::imageType;
    return ebs_String( "eim_%s", ebs_names( type ).name( type ) );
}

template<class Pixel>
[[noreturn]] void eim_refuse( const char* formatA, const eim_Image& imageA )
{
    ert_raiseError( formatA, eim_className<Pixel>().text(), imageA.classId().name() );
}

template<class Pixel>
[[noreturn]] void eim_refuseSection( const eim_Image& imageA )
{
    if constexpr( std::is_same_v<Pixel, uint8> )
        ert_raiseNotImplementedError( eim_Pixel<Pixel>::noSection, eim_className<Pixel>().text(),
                                      imageA.classId().name() );
    eim_refuse<Pixel>( eim_Pixel<Pixel>::noSection, imageA );
}

template<class Pixel>
eim_ImageType eim_TypedImage<Pixel>::type() const
{
    return eim_Pixel<Pixel>::imageType;
}

// Takes over the pixels of an image. False when such images are no source.
template<class Pixel>
bool eim_convert( eim_TmplImage<Pixel>& targetA, const eim_Image& imageA )
{
    return eim_visit( typename eim_Pixel<Pixel>::Sources(), imageA,
                      [&]( const auto& sourceA )
                      {
                          using Source = typename std::decay_t<decltype( sourceA )>::value_type;
                          targetA.size( sourceA.width(), sourceA.height() );
                          std::transform( sourceA.begin(), sourceA.end(), targetA.begin(), eim_pixel<Pixel, Source> );
                      } );
}

// The pixels of an image that the target is made from: a copy if they are of another kind or the target's own.
template<class Pixel>
const eim_TmplImage<Pixel>& eim_source( const eim_Image& imageA, const eim_TmplImage<Pixel>& targetA,
                                        eim_TmplImage<Pixel>& copyA )
{
    const auto* const pixels = dynamic_cast<const eim_TmplImage<Pixel>*>( &imageA );
    if( pixels && pixels != &targetA )
        return *pixels;
    if( !eim_convert( copyA, imageA ) )
        eim_refuse<Pixel>( eim_Pixel<Pixel>::noSource, imageA );
    return copyA;
}

template<class Pixel>
bool eim_TypedImage<Pixel>::convertImage( const ebs_Object& objectA )
{
    const eim_Image* const image = ebs_as<eim_Image>( &objectA );
    if( !image )
        ebs_refuse( eim_Image::record(), objectA );
    if( !eim_convert( *this, *image ) )
        eim_refuse<Pixel>( eim_Pixel<Pixel>::noSource, *image );
    return true;
}

template<class Pixel>
bool eim_TypedImage<Pixel>::operator==( const eim_Image& imageA ) const
{
    const auto* const other = dynamic_cast<const Store*>( &imageA );
    return other && width() == other->width() && height() == other->height() &&
           std::equal( this->begin(), this->end(), other->begin(), eim_isEqual<Pixel> );
}

// A row of the section: firstA is its first column in the source, whose border pixels repeat beyond it.
template<class Source, class Pixel>
void eim_copyRow( const Source* rowA, int32 widthA, int64 firstA, Pixel* outA, int32 countA )
{
    const int32 inside = int32( std::clamp<int64>( -firstA, 0, countA ) );
    const int32 behind = int32( std::clamp<int64>( widthA - firstA, inside, countA ) );
    std::fill( outA, outA + inside, eim_pixel<Pixel>( rowA[0] ) );
    if( behind > inside )
        std::transform( rowA + firstA + inside, rowA + firstA + behind, outA + inside, eim_pixel<Pixel, Source> );
    std::fill( outA + behind, outA + countA, eim_pixel<Pixel>( rowA[widthA - 1] ) );
}

// False when such images are no source.
template<class Pixel>
bool eim_copySection( eim_TmplImage<Pixel>& targetA, int32 xA, int32 yA, const eim_Image& imageA,
                      const ets_IntRect& sectionA )
{
    const int64 width = int64( sectionA.vecMax.x ) - sectionA.vecMin.x;
    const int64 height = int64( sectionA.vecMax.y ) - sectionA.vecMin.y;
    const int32 left = std::max( xA, 0 ), top = std::max( yA, 0 );
    const int32 right = int32( std::clamp<int64>( xA + width, 0, targetA.width() ) );
    const int32 bottom = int32( std::clamp<int64>( yA + height, 0, targetA.height() ) );
    if( !imageA.size() || left >= right || top >= bottom )
        return true;
    return eim_visit( typename eim_Pixel<Pixel>::Sections(), imageA,
                      [&]( const auto& sourceA )
                      {
                          for( int32 y = top; y < bottom; ++y )
                          {
                              const int64 row = int64( y ) - yA + sectionA.vecMin.y;
                              const int32 nearest = int32( std::clamp<int64>( row, 0, sourceA.height() - 1 ) );
                              eim_copyRow( sourceA.row( nearest ), sourceA.width(),
                                           int64( left ) - xA + sectionA.vecMin.x, targetA.row( y ) + left,
                                           right - left );
                          }
                      } );
}

template<class Pixel>
void eim_TypedImage<Pixel>::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA )
{
    if( &imageA == this )
        copy( xA, yA, dynamic_cast<const eim_Image&>( *this->clone() ), sectionA );
    else if( !eim_copySection( *this, xA, yA, imageA, sectionA ) )
        eim_refuseSection<Pixel>( imageA );
}

template<class Pixel>
void eim_TypedImage<Pixel>::copy( const eim_Image& imageA, const ets_IntRect& sectionA )
{
    if( &imageA == this )
    {
        copy( dynamic_cast<const eim_Image&>( *this->clone() ), sectionA );
        return;
    }
    Store::size( sectionA.width(), sectionA.height() );
    if( !imageA.size() )
        fill( Pixel{} );
    copy( 0, 0, imageA, sectionA );
}

template<class Pixel>
void eim_TypedImage<Pixel>::copy( int32 xA, int32 yA, const eim_Image& imageA )
{
    copy( xA, yA, imageA, imageA.rect() );
}

template<class Pixel>
void eim_TypedImage<Pixel>::copy( const ets_Int2DVec& positionA, const eim_Image& imageA )
{
    copy( positionA.x, positionA.y, imageA, imageA.rect() );
}

template<class Pixel>
void eim_TypedImage<Pixel>::copy( const ets_Int2DVec& positionA, const eim_Image& imageA, const ets_IntRect& sectionA )
{
    copy( positionA.x, positionA.y, imageA, sectionA );
}

// Rows of text hold their values with commas between them or a blank behind each.
template<class Pixel>
void eim_TypedImage<Pixel>::pixels( ebs_Fields& f, bool hasCommasA )
{
    int32 width = this->width(), height = this->height();
    f( "width = ", width );
    f( "height = ", height );
    constexpr int64 bytes = std::is_same_v<Pixel, ebs_AbsPhase> ? 6 : sizeof( Pixel );
    if( f.reading() )
    {
        f.check( width >= 0 && height >= 0, "an image cannot have a negative side" );
        f.in().covers( int64( width ) * height, bytes );
        Store::size( width, height );
    }

    if( !f.text() && bytes == sizeof( Pixel ) )
        ebs_block( f, this->data(), bytes * size() );
    else if( !f.text() )
        for( Pixel& pixel : *this )
            f.value( pixel );
    else
        for( int32 i = 0; i < size(); ++i )
        {
            const bool endsRow = ( i + 1 ) % width == 0;
            ebs_elementText( f, this->data()[i] );
            if( !hasCommasA || !endsRow )
                f.word( hasCommasA ? ", " : " " );
            if( endsRow )
                f.line( "" );
        }
}

// Pixel by pixel; combineA gives the new one. False when such images are no operand.
template<class Pixel, class Combine>
bool eim_combine( eim_TmplImage<Pixel>& imageA, const eim_Image& otherA, const char* functionA,
                  const Combine& combineA )
{
    return eim_visit( typename eim_Pixel<Pixel>::Operands(), otherA,
                      [&]( const auto& sourceA )
                      {
                          if( sourceA.size() < imageA.size() )
                              ert_raiseError(
                                  "eim_Image& %s::%s( const eim_Image& imageA ):\nimageA has %i pixels, this "
                                  "image has %i",
                                  eim_className<Pixel>().text(), functionA, sourceA.size(), imageA.size() );
                          std::transform( imageA.begin(), imageA.end(), sourceA.begin(), imageA.begin(), combineA );
                      } );
}

template<class Pixel>
[[noreturn]] void eim_refuseOperand( const char* functionA, const char* attemptA )
{
    ert_raiseError( "eim_Image& %s::%s( const eim_Image& imageA ): attempt to %s an unknown type",
                    eim_className<Pixel>().text(), functionA, attemptA );
}

template<class Number>
eim_Image& eim_NumberImage<Number>::operator+=( const eim_Image& imageA )
{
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
        if constexpr( std::is_same_v<decltype( b ), float> ) // cut after the product
            return eim_pixel<Number>( float( a ) * b );
        else
            return Number( a * eim_pixel<Number>( b ) );
    };
    if( !eim_combine( *this, imageA, "operator*=", product ) )
        eim_refuseOperand<Number>( "operator*=", "multiply with" );
    return *this;
}

template<class Pixel>
Pixel eim_average( const Pixel& pixel1A, const Pixel& pixel2A )
{
    if constexpr( std::is_same_v<Pixel, ebs_RGBByte> )
        return { eim_average( pixel1A.r, pixel2A.r ), eim_average( pixel1A.g, pixel2A.g ),
                 eim_average( pixel1A.b, pixel2A.b ) };
    else if constexpr( std::is_same_v<Pixel, float> )
        return ( pixel1A + pixel2A ) * 0.5f;
    else if constexpr( std::is_same_v<Pixel, int32> )
        return ( pixel1A + pixel2A ) / 2;
    else
        return Pixel( ( pixel1A + pixel2A + 1 ) >> 1 );
}

// Halves the columns while there are at least twice as many as wanted. Odd last ones drop out; returns how many columns
// of the first image they stand for.
template<class Pixel>
int32 eim_halveColumns( eim_TmplImage<Pixel>& imageA, int32 widthA )
{
    int32 dropped = 0;
    for( int32 step = 0; imageA.width() / 2 >= widthA; ++step )
    {
        const int32 half = imageA.width() / 2;
        dropped += ( imageA.width() & 1 ) << step;
        Pixel* out = imageA.data();
        for( int32 y = 0; y < imageA.height(); ++y )
            for( const Pixel* in = imageA.row( y ), *end = in + 2 * half; in < end; in += 2 )
                *out++ = eim_average( in[0], in[1] );
        imageA.size( half, imageA.height() );
    }
    return dropped;
}

template<class Pixel>
int32 eim_halveRows( eim_TmplImage<Pixel>& imageA, int32 heightA )
{
    int32 dropped = 0;
    for( int32 step = 0; imageA.height() / 2 >= heightA; ++step )
    {
        const int32 half = imageA.height() / 2;
        dropped += ( imageA.height() & 1 ) << step;
        for( int32 y = 0; y < half; ++y )
            std::transform( imageA.row( 2 * y ), imageA.row( 2 * y + 1 ), imageA.row( 2 * y + 1 ), imageA.row( y ),
                            eim_average<Pixel> );
        imageA.size( imageA.width(), half );
    }
    return dropped;
}

// Fills an image with another one, stretched bilinearly.
template<class Number>
void eim_stretch( const eim_TmplImage<Number>& imageA, eim_TmplImage<Number>& outA )
{
    const int32 width = outA.width();
    const eim_Stretch columns( imageA.width(), width ), rows( imageA.height(), outA.height() );
    std::vector<float> upper( width ), lower( width );
    int32 lowerRow = -1; // the source row that lower holds; upper holds the one before it
    for( int32 y = 0; y < outA.height(); ++y )
    {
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
    ets_IntRect covered = sectionA;
    covered.vecMax.x -= eim_halveColumns( section, widthA );
    covered.vecMax.y -= eim_halveRows( section, heightA );
    targetA.size( widthA, heightA );
    if( section.width() == widthA && section.height() == heightA )
        std::copy( section.begin(), section.end(), targetA.begin() );
    else
        eim_stretch( section, targetA );
    return covered;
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
    if( position < 0 || position >= sizeA )
        position -= sizeA * std::floor( position / sizeA );
    const int32 whole = ebs_toInt32( position );
    const int32 first = whole >= 0 && whole < sizeA ? whole : 0; // rounding can end just outside
    return { first, first + 1 < sizeA ? first + 1 : 0, position - whole };
}

template<class Number>
void eim_NumberImage<Number>::rotate( const eim_Image& imageA, float angleA, int32 xA, int32 yA )
{
    eim_TmplImage<Number> copy;
    const eim_TmplImage<Number>& source = eim_source( imageA, *this, copy );
    this->size( source.width(), source.height() );
    const float centerX = float( std::clamp( xA, 0, std::max( source.width() - 1, 0 ) ) );
    const float centerY = float( std::clamp( yA, 0, std::max( source.height() - 1, 0 ) ) );
    const float c = float( std::cos( double( angleA ) ) ), s = float( std::sin( double( angleA ) ) );
    Number* out = this->data();
    for( int32 y = 0; y < source.height(); ++y )
    {
        const float rowX = centerX - ( y - centerY ) * s, rowY = centerY + ( y - centerY ) * c;
        for( int32 x = 0; x < source.width(); ++x )
        {
            const eim_Sample column = eim_periodicSample( rowX + ( x - centerX ) * c, source.width() );
            const eim_Sample row = eim_periodicSample( rowY + ( x - centerX ) * s, source.height() );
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

template<class Number>
Number eim_mix( Number upper1A, Number upper2A, Number lower1A, Number lower2A, float columnWeightA, float rowWeightA )
{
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
    const eim_TmplImage<Pixel>& source = eim_source( imageA, targetA, copy );
    targetA.size( widthA, heightA );
    if( !source.size() )
    {
        std::fill( targetA.begin(), targetA.end(), Pixel{} );
        return;
    }
    ets_Float2DAlt inverse = altA;
    inverse.invert();
    const ets_Float2DMat& mat = inverse.mat;
    for( int32 y = 0; y < targetA.height(); ++y )
    {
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
