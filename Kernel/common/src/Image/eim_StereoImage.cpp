/*
 * Holds a left and a right image and passes most operations on to both. A half is created by
 * image() when it is first needed, in the type that elementTypeE names, so that type has to be
 * settled before a half is touched. It comes from the constructor, from the first pair assigned or
 * from a stream, and type() reports it shifted into the range of stereo types.
 */
#include "eim_StereoImage.h"

#include "ebs_Fields.h"

static const int32 gap = 4; // between the images when they are painted

// Accepts the type of a pair or of its elements: eim_STEREO_IMAGE + t and t both lead to
// elementTypeE = t.
eim_StereoImage::eim_StereoImage( eim_ImageType typeA )
    : elementTypeE( typeA > eim_STEREO_IMAGE && typeA < eim_IMAGE_SEQUENCE ? eim_ImageType( typeA - eim_STEREO_IMAGE )
                                                                           : typeA ),
      hasTypeE( true )
{
}

eim_StereoImage& eim_StereoImage::operator=( const eim_StereoImage& pairA )
{
    if( &pairA == this )
        return *this;
    // Only a pair without a type takes over that of the source. Its halves are released first, as
    // existing ones would otherwise keep their former type.
    if( !hasTypeE )
    {
        free();
        elementTypeE = pairA.elementTypeE;
        hasTypeE = pairA.hasTypeE;
    }
    left() = pairA.left();
    right() = pairA.right();
    return *this;
}

ebs_Object& eim_StereoImage::operator=( const ebs_Object& objectA )
{
    ebs_assign( *this, objectA, &eim_StereoImage::convert );
    return *this;
}

eim_Image& eim_StereoImage::operator=( const eim_Image& imageA )
{
    *this = static_cast<const ebs_Object&>( imageA );
    return *this;
}

eim_Image& eim_StereoImage::image( ebs_ObjectRef& refA ) const
{
    if( !refA )
    {
        const bool isKnown = elementTypeE < eim_STEREO_IMAGE; // a pair of pairs would never end
        const eim_ImagePtr created = eim_ImagePtr().create( isKnown ? elementTypeE : eim_BYTE_IMAGE );
        // Stored in the reference, so that later calls return the same image.
        refA.share( ebs_ObjectPtr( created ) );
    }
    return refA.object<eim_Image>();
}

// A single image can't become a pair, so both paths end in an error: one for objects that are no
// images, one naming the image type.
bool eim_StereoImage::convert( const ebs_Object& objectA )
{
    const eim_Image* const image = ebs_as<eim_Image>( &objectA );
    if( !image )
        ebs_refuse( eim_Image::record(), objectA );
    ert_raiseError( "operator=( const eim_Image& ) cannot copy image of type '%s'into StereoImage",
                    ebs_names( image->type() ).name( image->type() ) );
}

bool eim_StereoImage::operator==( const eim_Image& imageA ) const
{
    if( !eim_Image::operator==( imageA ) )
        return false;
    ert_raiseNotImplementedError(
        "bool eim_StereoImage::operator==( const eim_StereoImage& /* stereoImageA */ ) const: "
        "not impleneted" );
}

void eim_StereoImage::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    if( !f.reading() )
    {
        // Writing creates halves that don't exist yet, so a stream holds two images even for an
        // unused pair.
        f.value( left() );
        f.value( right() );
        return;
    }
    // Loaded into locals and compared first, so that a mismatch leaves the pair as it was.
    eim_ImagePtr left, right;
    left.load( f.in() );
    right.load( f.in() );
    if( left->type() != right->type() || left->width() != right->width() || left->height() != right->height() )
        ert_raiseError( "esm_InStream& eim_StereoImage::read( esm_InStream& inA ): left and right image have different "
                        "settings " );
    leftE.share( ebs_ObjectPtr( left ) );
    rightE.share( ebs_ObjectPtr( right ) );
    elementTypeE = left->type();
    hasTypeE = true;
}

eim_ImageType eim_StereoImage::type() const
{
    // Reverses the constructor's mapping; an element type that has no stereo counterpart is
    // reported as plain eim_STEREO_IMAGE.
    return elementTypeE < eim_STEREO_IMAGE ? eim_ImageType( eim_STEREO_IMAGE + elementTypeE ) : eim_STEREO_IMAGE;
}

void eim_StereoImage::size( int32 widthA, int32 heightA )
{
    left().size( widthA, heightA );
    right().size( widthA, heightA );
}

void eim_StereoImage::shrink( bool shrinkA )
{
    left().shrink( shrinkA );
    right().shrink( shrinkA );
}

// The element type stays, so halves created afterwards are of the same kind.
void eim_StereoImage::free()
{
    leftE.release();
    rightE.release();
}

// Another pair is combined half by half, any other image with both halves. The same holds for the
// two operators below.
eim_Image& eim_StereoImage::operator+=( const eim_Image& imageA )
{
    const auto* const pair = ebs_as<eim_StereoImage>( &imageA );
    left() += pair ? pair->left() : imageA;
    right() += pair ? pair->right() : imageA;
    return *this;
}

eim_Image& eim_StereoImage::operator-=( const eim_Image& imageA )
{
    const auto* const pair = ebs_as<eim_StereoImage>( &imageA );
    left() -= pair ? pair->left() : imageA;
    right() -= pair ? pair->right() : imageA;
    return *this;
}

eim_Image& eim_StereoImage::operator*=( const eim_Image& imageA )
{
    const auto* const pair = ebs_as<eim_StereoImage>( &imageA );
    left() *= pair ? pair->left() : imageA;
    right() *= pair ? pair->right() : imageA;
    return *this;
}

void eim_StereoImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    left().paint( graphicsA, xA, yA );
    right().paint( graphicsA, xA + left().width() + gap, yA );
}

void eim_StereoImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const
{
    // Each half gives up half of the gap: a width of 100 leaves 48 for each, with the right one
    // starting at 52. With an odd width the last column stays free.
    const int32 width = widthA / 2 - gap / 2;
    left().paint( graphicsA, xA, yA, width, heightA );
    right().paint( graphicsA, xA + width + gap, yA, width, heightA );
}
