/*
 * Keeps an image at level 0 and smaller copies derived from it. Assignment, sizing and arithmetic
 * act on level 0 and then call create(), which rebuilds the other levels in order, each from the
 * one before. Painting and the size queries use level 0 alone. Pixels changed directly through
 * level() do not reach the smaller copies until create() runs again.
 */
#include "eim_PyramidalImage.h"

#include "ebs_Fields.h"
#include "eim_RGBByteImage.h"
#include "eim_Scaling.h"
#include "eim_SegmLCByteImage.h"

eim_PyramidalImage::eim_PyramidalImage()
{
    // Level 0 must exist from the start, since width(), size() and others use it unasked.
    free();
}

void eim_PyramidalImage::free()
{
    // This also drops the other levels, so setLevels() must be called again to have them back.
    levelsE.assign( 1, ebs_ObjectRef( eim_ByteImage::record() ) );
}

void eim_PyramidalImage::setLevels( int32 countA )
{
    // A count of 0 or less still leaves level 0. Added entries hold no image until create() gives
    // them one.
    levelsE.resize( std::max( countA, 1 ) );
    create();
}

bool eim_PyramidalImage::convert( const ebs_Object& objectA )
{
    if( !ebs_as<eim_Image>( &objectA ) )
        ebs_refuse( eim_Image::record(), objectA );
    // Level 0 is replaced before the others are built. With a single level an image of another
    // class, such as float, is accepted; with more, halve() raises an error for it.
    levelsE[0] = objectA;
    create();
    return true;
}

bool eim_PyramidalImage::operator==( const eim_Image& imageA ) const
{
    if( !eim_Image::operator==( imageA ) )
        return false;
    ert_raiseNotImplementedError(
        "bool eim_PyramidalImage::operator==( const eim_PyramidalImage& /* pyramidalImageA */ "
        ") const: not impleneted" );
}

void eim_PyramidalImage::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    const char* const blank = f.text() ? "" : " ";
    if( f.reading() )
        ert_raiseNotImplementedError( "read(%sesm_InStream& inA%s) not yet implemented", blank, blank );
    ert_raiseNotImplementedError( "write(%sesm_OutStream& outA%s) not yet implemented", blank, blank );
}

void eim_PyramidalImage::size( int32 widthA, int32 heightA )
{
    level( 0 ).size( widthA, heightA );
    create();
}

void eim_PyramidalImage::shrink( bool shrinkA )
{
    for( int32 i = 0; i < levels(); ++i )
        level( i ).shrink( shrinkA );
}

static const eim_Image& firstLevel( const eim_Image& imageA )
{
    // A pyramid as operand stands for its first level; its smaller ones are ignored, as they are
    // rebuilt here anyway.
    const auto* const pyramid = ebs_as<eim_PyramidalImage>( &imageA );
    return pyramid ? pyramid->level( 0 ) : imageA;
}

eim_Image& eim_PyramidalImage::operator+=( const eim_Image& imageA )
{
    level( 0 ) += firstLevel( imageA );
    create();
    return *this;
}

eim_Image& eim_PyramidalImage::operator-=( const eim_Image& imageA )
{
    level( 0 ) -= firstLevel( imageA );
    create();
    return *this;
}

eim_Image& eim_PyramidalImage::operator*=( const eim_Image& imageA )
{
    level( 0 ) *= firstLevel( imageA );
    create();
    return *this;
}

void eim_PyramidalImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    level( 0 ).paint( graphicsA, xA, yA );
}

void eim_PyramidalImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const
{
    level( 0 ).paint( graphicsA, xA, yA, widthA, heightA );
}

static void halve( const eim_Image& srcA, eim_Image& dstA )
{
    // The static casts below rely on create(), which gives the target the class of the source. Odd
    // sizes of byte and RGB images are rounded down here, so 5 becomes 2 and 1 becomes 0.
    const int32 width = srcA.width(), height = srcA.height();
    if( const auto* const bytes = ebs_as<eim_ByteImage>( &srcA ) )
    {
        dstA.size( width / 2, height / 2 );
        eim_halveBytePlane( static_cast<eim_ByteImage&>( dstA ).data(), bytes->data(), width, width, height );
    }
    else if( const auto* const colors = ebs_as<eim_RGBByteImage>( &srcA ) )
    {
        dstA.size( width / 2, height / 2 );
        eim_halveRGBPlane( static_cast<eim_RGBByteImage&>( dstA ).data(), colors->data(), width, width, height );
    }
    else if( const auto* const planes = ebs_as<eim_SegmLCByteImage>( &srcA ) )
        static_cast<eim_SegmLCByteImage&>( dstA ).downsampleBy2( *planes, UVSampleFast );
    else
        ert_raiseError( "void eim_PyramidalImage::create() : instance of baseImageL '%s' is not handled",
                        srcA.classId().name() );
}

void eim_PyramidalImage::create()
{
    // The order must be upward, since each level reads the one before: 640 x 480 bytes give 320 x
    // 240, then 160 x 120.
    for( int32 i = 1; i < levels(); ++i )
    {
        const ebs_ClassId& classId = level( 0 ).classId();
        // After an RGB image replaced a grey one, the old grey levels must go. A level of the
        // right class is kept and only refilled.
        if( !levelsE[i] || levelsE[i].get()->classId().id() != classId.id() )
            levelsE[i].create( classId );
        halve( level( i - 1 ), level( i ) );
    }
}
