/*
 * Images of ebs_UVByte pixels: the pixel work lies in eim_TypedImage, and this code adds the
 * serialised form, the check of the type on conversion and the refusals before a copy. Both copies
 * refuse an image as its own source before they hand over to the base class.
 */
#include "eim_UVByteImage.h"

#include "eim_PreImage.h"
#include "eim_TypedImage.hpp"

template class eim_TypedImage<ebs_UVByte>;

eim_UVByteImage::eim_UVByteImage( int32 widthA, int32 heightA, bool shrinkA )
{
    size( widthA, heightA );
    shrink( shrinkA );
}

void eim_UVByteImage::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    pixels( f, true );
}

bool eim_UVByteImage::convert( const ebs_Object& objectA )
{
    // Where this succeeds the object is dealt with, and neither the type test nor convertImage
    // sees it.
    if( eim_takePreImage( *this, objectA ) )
        return true;
    const eim_ImageType type = ebs_as<eim_Image>( &objectA )->type();
    if( type != eim_UV_BYTE_IMAGE )
        ert_raiseError(
            "eim_Image& eim_UVByteImage::operator=( const eim_Image& imageA ): attempt to copy an unhandled "
            "type \"%s\"",
            ebs_names( type ).name( type ) );
    return convertImage( objectA );
}

void eim_UVByteImage::copy( const eim_Image& imageA, const ets_IntRect& sectionA )
{
    if( &imageA == this )
        ert_raiseError( "%s:\n: destination and source is the same image",
                        "void eim_UVByteImage::copy( const eim_Image& imageA, const ets_IntRect& sectionA )" );
    eim_TypedImage<ebs_UVByte>::copy( imageA, sectionA );
}

void eim_UVByteImage::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA )
{
    const char* const signature =
        "void eim_UVByteImage::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA )";
    // Asked first, so that copying an empty image onto itself returns quietly instead of raising
    // an error.
    if( !imageA.size() )
        return;
    if( &imageA == this )
        ert_raiseError( "%s:\ndestination and source is the same image", signature );
    // Both ends have to lie on the same side: a section of 3 columns put at -3 ends at -1 and
    // misses, one of 4 ends at 0 and is copied. The sum in 64 bits cannot overflow.
    const auto misses = []( int64 firstA, int64 countA, int32 sizeA )
    { return ( firstA < 0 && firstA + countA - 1 < 0 ) || ( firstA > sizeA && firstA + countA - 1 > sizeA ); };
    if( misses( xA, sectionA.width(), width() ) || misses( yA, sectionA.height(), height() ) )
        ert_printMessage( "%s:\nno section shared by destination and source rectangle", signature );
    else
        eim_TypedImage<ebs_UVByte>::copy( xA, yA, imageA, sectionA );
}
