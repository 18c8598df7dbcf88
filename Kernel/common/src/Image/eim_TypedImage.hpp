/*
 * Converts, compares, copies, stores and combines images whose pixel type is known only at run
 * time. The traits of the target's pixel type list the types accepted for each purpose, and a
 * visitor finds the one that the other image has and runs the work on it. Helpers return false
 * when the type is not listed, and their callers turn that into an error. The copy() overloads all
 * end in the one that takes a position and a section, which clips and repeats border pixels.
 */
#pragma once

// The definitions of eim_TypedImage.h, for the sources of its classes.

#include "ebs_Elements.h"
#include "eim_Pixel.h"
#include "eim_TypedImage.h"

// Calls workA with the pixels of the image if they are of one of the types. False when they are not.
template<class... Types, class Work>
bool eim_visit( eim_PixelTypes<Types...>, const eim_Image& imageA, const Work& workA )
{
    // Instantiated once for each listed type. The fold stops at the first cast that succeeds, and
    // an empty list gives false.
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
    // The type is a constant of the pixel, so messages can name the class without an image of it.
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
                          // Sizing does not keep the old pixels, so the source should be an image
                          // other than the target.
                          targetA.size( sourceA.width(), sourceA.height() );
                          std::transform( sourceA.begin(), sourceA.end(), targetA.begin(), eim_pixel<Pixel, Source> );
                      } );
}

// The pixels of an image that the target is made from: a copy if they are of another kind or the target's own.
template<class Pixel>
const eim_TmplImage<Pixel>& eim_source( const eim_Image& imageA, const eim_TmplImage<Pixel>& targetA,
                                        eim_TmplImage<Pixel>& copyA )
{
    // The target's own pixels are not handed out, because they would change while the result is
    // being written. The reference returned points into imageA or copyA, so both must outlive its
    // use.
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
    // Objects that are no images and images of an unlisted type raise different errors; false is
    // never returned.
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
    // Images of another pixel type are unequal even if their values match. The sides are compared
    // first, so 2 x 3 differs from 3 x 2 and the pixel loop stays within both arrays.
    const auto* const other = dynamic_cast<const Store*>( &imageA );
    return other && width() == other->width() && height() == other->height() &&
           std::equal( this->begin(), this->end(), other->begin(), eim_isEqual<Pixel> );
}

// A row of the section: firstA is its first column in the source, whose border pixels repeat beyond it.
template<class Source, class Pixel>
void eim_copyRow( const Source* rowA, int32 widthA, int64 firstA, Pixel* outA, int32 countA )
{
    // Output columns before "inside" lie left of the source, those from "behind" on lie right of
    // it. With width 4, first column -2 and count 8 these are 2 and 6: two copies of the first
    // pixel, the four pixels, two copies of the last. The row needs at least one pixel.
    const int32 inside = int32( std::clamp<int64>( -firstA, 0, countA ) );
    const int32 behind = int32( std::clamp<int64>( widthA - firstA, inside, countA ) );
    std::fill( outA, outA + inside, eim_pixel<Pixel>( rowA[0] ) );
    // A section wholly beside the source has nothing to transform, and the pointers would then lie
    // outside the row.
    if( behind > inside )
        std::transform( rowA + firstA + inside, rowA + firstA + behind, outA + inside, eim_pixel<Pixel, Source> );
    std::fill( outA + behind, outA + countA, eim_pixel<Pixel>( rowA[widthA - 1] ) );
}

// False when such images are no source.
template<class Pixel>
bool eim_copySection( eim_TmplImage<Pixel>& targetA, int32 xA, int32 yA, const eim_Image& imageA,
                      const ets_IntRect& sectionA )
{
    // The difference of two int32 corners may not fit into int32.
    const int64 width = int64( sectionA.vecMax.x ) - sectionA.vecMin.x;
    const int64 height = int64( sectionA.vecMax.y ) - sectionA.vecMin.y;
    const int32 left = std::max( xA, 0 ), top = std::max( yA, 0 );
    // The clipped area of the target: xA = -2 and a section 5 wide give the columns 0 to 2, and
    // the source is then read from the third column of the section.
    const int32 right = int32( std::clamp<int64>( xA + width, 0, targetA.width() ) );
    const int32 bottom = int32( std::clamp<int64>( yA + height, 0, targetA.height() ) );
    // With nothing to copy the pixel type is not looked at, so even an unlisted one is accepted.
    if( !imageA.size() || left >= right || top >= bottom )
        return true;
    return eim_visit( typename eim_Pixel<Pixel>::Sections(), imageA,
                      [&]( const auto& sourceA )
                      {
                          for( int32 y = top; y < bottom; ++y )
                          {
                              const int64 row = int64( y ) - yA + sectionA.vecMin.y;
                              // Rows above or below the source repeat its first or last row.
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
    // Rows already written could be read again as source, so a copy of the image serves as the
    // source.
    if( &imageA == this )
        copy( xA, yA, dynamic_cast<const eim_Image&>( *this->clone() ), sectionA );
    else if( !eim_copySection( *this, xA, yA, imageA, sectionA ) )
        eim_refuseSection<Pixel>( imageA );
}

template<class Pixel>
void eim_TypedImage<Pixel>::copy( const eim_Image& imageA, const ets_IntRect& sectionA )
{
    // The resizing below would lose the pixels that are still to be read.
    if( &imageA == this )
    {
        copy( dynamic_cast<const eim_Image&>( *this->clone() ), sectionA );
        return;
    }
    Store::size( sectionA.width(), sectionA.height() );
    // An empty source has no border pixels to repeat, and the call below would leave the new
    // pixels unset.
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
    // The stored size of a pixel. If it differs from the size in memory, the pixels cannot go as
    // one block and are handled singly.
    constexpr int64 bytes = std::is_same_v<Pixel, ebs_AbsPhase> ? 6 : sizeof( Pixel );
    if( f.reading() )
    {
        // Checked before the product is formed, since two negative sides would give a positive
        // count. The stream is asked about that count before memory is taken for it.
        f.check( width >= 0 && height >= 0, "an image cannot have a negative side" );
        f.in().covers( int64( width ) * height, bytes );
        Store::size( width, height );
    }

    if( !f.text() && bytes == sizeof( Pixel ) )
        ebs_block( f, f.elements( *this ), bytes * size() );
    else if( !f.text() )
        for( int32 i = 0; i < size(); ++i )
            f.value( f.elements( *this )[i] );
    else
        for( int32 i = 0; i < size(); ++i )
        {
            // The loop runs only if there are pixels, so width is not 0 here. With width 3 the
            // index 2 ends a row: "1, 2, 3" has no comma at the end, whereas the other form keeps
            // its last blank.
            const bool endsRow = ( i + 1 ) % width == 0;
            ebs_elementText( f, f.elements( *this )[i] );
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
                          // Only the number of pixels counts, not the shape: 2 x 3 goes with 3 x
                          // 2, and of a larger operand the first pixels are used.
                          if( sourceA.size() < imageA.size() )
                              ert_raiseError(
                                  "eim_Image& %s::%s( const eim_Image& imageA ):\nimageA has %i pixels, this "
                                  "image has %i",
                                  eim_className<Pixel>().text(), functionA, sourceA.size(), imageA.size() );
                          // Reads and writes the same position in step, so an image may be its own
                          // operand. combineA gets this image's pixel first.
                          std::transform( imageA.begin(), imageA.end(), sourceA.begin(), imageA.begin(), combineA );
                      } );
}

// For callers to whom eim_combine() returned false; attemptA is the verb in the message.
template<class Pixel>
[[noreturn]] void eim_refuseOperand( const char* functionA, const char* attemptA )
{
    ert_raiseError( "eim_Image& %s::%s( const eim_Image& imageA ): attempt to %s an unknown type",
                    eim_className<Pixel>().text(), functionA, attemptA );
}
