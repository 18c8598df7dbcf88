/*
 * Keeps a picture as a luminance plane with one value per pixel and a chrominance plane whose
 * pixels each cover a square of 2^log2SizeRatioE pixels a side. The offsets tell how many pixels
 * of the first square lie before the picture, so pixel x finds its colour in column ( x +
 * uvOffsetXE ) >> log2SizeRatioE. The chrominance's size follows from this layout and the
 * luminance, so a new layout is set before size() is called. Work that needs both planes pixel by
 * pixel brings the ratio to 0 first; picture files and painting go through an RGB image.
 */
#include "eim_SegmLCByteImage.h"

#include "ebs_Fields.h"
#include "egr_Bitmap.h"
#include "eim_ColorModel.h"
#include "eim_PlaneSampling.h"
#include "eim_PreImage.h"
#include "eim_RGBByteImage.h"
#include "eim_Sampling.hpp"

// Both chrominance values have their zero at 128, so this pair means grey.
static const ebs_UVByte noColor = { 128, 128 };

// How often a size is doubled until it reaches the one wanted.
static int32 doublings( int32 sizeA, int32 wantedA )
{
    int32 count = 0;
    // A size of 0 would never reach anything, so it counts as no doublings. The shift is done in
    // 64 bits, as the doubled size may pass the range of an int32. The wanted size need not be met
    // exactly: 3 reaches 5 after one doubling, at 6.
    while( sizeA && int64( sizeA ) << count < wantedA )
        ++count;
    return count;
}

void eim_SegmLCByteImage::setLayout( int32 log2SizeRatioA, int32 uvOffsetXA, int32 uvOffsetYA )
{
    log2SizeRatioE = log2SizeRatioA;
    uvOffsetXE = uvOffsetXA;
    uvOffsetYE = uvOffsetYA;
}

bool eim_SegmLCByteImage::planesFit() const
{
    const auto isOffset = [this]( int32 offsetA ) { return offsetA >= 0 && offsetA < 1 << log2SizeRatioE; };
    // The ratio is tested before the offsets, since isOffset() shifts by it and a negative shift
    // is undefined. An offset stays within one square: at ratio 2 it is 0 to 3. An empty image
    // passes with any chrominance plane, and a plane may be larger than needed.
    return log2SizeRatioE >= 0 && log2SizeRatioE <= 15 && isOffset( uvOffsetXE ) && isOffset( uvOffsetYE ) &&
           ( !size() || ( uvPlaneE->width() >= uvWidth() && uvPlaneE->height() >= uvHeight() ) );
}

void eim_SegmLCByteImage::setPlanes( const ert_TmplPtr<eim_ByteImage>& yPlaneA,
                                     const ert_TmplPtr<eim_UVByteImage>& uvPlaneA )
{
    yPlaneE.share( yPlaneA );
    uvPlaneE.share( uvPlaneA );
    // Columns tell the ratio, unless there is but one, which goes with any that is coarse enough.
    const int32 fromColumns = doublings( uvPlaneA->width(), width() );
    // A chrominance of 1 x 2 for a luminance of 2 x 8 needs one doubling by its columns but two by
    // its rows; the larger number is taken.
    const int32 fromRows = uvPlaneA->width() == 1 ? doublings( uvPlaneA->height(), height() ) : 0;
    setLayout( std::max( fromColumns, fromRows ), 0, 0 );
    if( !uvPlaneA->size() )
    {
        // The plane is shared with the caller, so it is let go before one is sized and filled
        // here.
        uvPlaneE.free();
        uvPlaneE->size( width(), height() );
        uvPlaneE->fill( noColor );
    }
    if( !planesFit() )
        ert_raiseError( "eim_SegmLCByteImage::setPlanes: a chrominance of %i x %i pixels does not cover a luminance of "
                        "%i x %i",
                        uvPlaneE->width(), uvPlaneE->height(), width(), height() );
}

bool eim_SegmLCByteImage::convert( const ebs_Object& objectA )
{
    if( eim_takePreImage( *this, objectA ) )
        return true;
    const eim_Image* const image = ebs_as<eim_Image>( &objectA );
    const auto* const bytes = ebs_as<eim_ByteImage>( image );
    const auto* const colors = ebs_as<eim_RGBByteImage>( image );
    if( !bytes && !colors )
        ert_raiseError( "eim_Image& eim_SegmLCByteImage::operator=( const eim_Image& imageA ): attempt to copy an "
                        "unhandled type '%s'",
                        image->classId().name() );
    // Ratio 0 gives one chrominance value per pixel. The transform below relies on that, as it
    // writes one for each colour without looking at the plane's end.
    setLayout( 0, 0, 0 );
    size( image->width(), image->height() );
    *yPlaneE = *image;
    if( bytes )
        uvPlaneE->fill( noColor );
    else
        std::transform( colors->begin(), colors->end(), uvPlaneE->begin(), eim_rgbToUV );
    return true;
}

bool eim_SegmLCByteImage::operator==( const eim_Image& imageA ) const
{
    // The same picture stored at another ratio or offset is not equal, as the layouts are compared
    // too.
    const auto* const other = ebs_as<eim_SegmLCByteImage>( &imageA );
    return other && log2SizeRatioE == other->log2SizeRatioE && uvOffsetXE == other->uvOffsetXE &&
           uvOffsetYE == other->uvOffsetYE && *yPlaneE == *other->yPlaneE && *uvPlaneE == *other->uvPlaneE;
}

bool eim_SegmLCByteImage::ownData() const
{
    ert_raiseError(
        "bool eim_SegmLCByteImage::ownData() const: not implemented, use yOwnData() or uvOwnData() instead" );
}

int32 eim_SegmLCByteImage::allocatedSize() const
{
    ert_raiseError( "int32 eim_SegmLCByteImage::allocatedSize() const: not implemented, doesn't make much sense here" );
}

void eim_SegmLCByteImage::size( int32 widthA, int32 heightA )
{
    yPlaneE->size( widthA, heightA );
    uvPlaneE->size( uvWidth(), uvHeight() );
}

void eim_SegmLCByteImage::shrink( bool shrinkA )
{
    yPlaneE->shrink( shrinkA );
    uvPlaneE->shrink( shrinkA );
}

void eim_SegmLCByteImage::free()
{
    yPlaneE.free();
    uvPlaneE.free();
    uvOffsetXE = uvOffsetYE = 0;
}

esm_OutStream& eim_SegmLCByteImage::write( esm_OutStream& outA ) const
{
    return egr_isPictureType( outA.ioType() ) ? eim_RGBByteImage( *this ).write( outA ) : eim_Image::write( outA );
}

esm_InStream& eim_SegmLCByteImage::read( esm_InStream& inA )
{
    if( !egr_isPictureType( inA.ioType() ) )
        return eim_Image::read( inA );
    eim_RGBByteImage image;
    image.read( inA );
    *this = image;
    return inA;
}

void eim_SegmLCByteImage::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101, ebs_INLINE, ebs_VALUE );
    f.line( "luminance image (y):" );
    f.value( *yPlaneE );
    if( version > 100 )
    {
        f( "log2SizeRatio = ", log2SizeRatioE );
        f( "uvOffsetX = ", uvOffsetXE );
        f( "uvOffsetY = ", uvOffsetYE );
    }
    f.line( "chrominance image (uv):" );
    f.value( *uvPlaneE );
    // Up to version 100 the stream has no layout. The ratio then comes from the sizes, which are
    // known only now that both planes are read: 50 x 50 for 100 x 100 gives 1.
    if( version <= 100 )
        setLayout( std::max( doublings( uvPlaneE->width(), width() ), doublings( uvPlaneE->height(), height() ) ), 0,
                   0 );
    // Layout and planes are read independently of each other, while methods such as copy() pick
    // chrominance columns by the layout without testing it again.
    f.check( planesFit(), "the chrominance does not cover the luminance" );
}

void eim_SegmLCByteImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    eim_RGBByteImage( *this ).paint( graphicsA, xA, yA );
}

void eim_SegmLCByteImage::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const
{
    eim_RGBByteImage( *this ).paint( graphicsA, xA, yA, widthA, heightA );
}

// The last column of chrominance may reach beyond the luminance. As the first one it begins before it by as much.
void eim_SegmLCByteImage::mirrorX()
{
    if( !size() )
        return;
    const int32 columns = uvWidth();
    yPlaneE->mirrorX();
    uvPlaneE->mirrorColumns( columns );
    // With 5 pixels at ratio 1 and offset 0, 3 columns cover 6 pixels. The spare one is now in
    // front, so the offset becomes 1; mirroring again gives 6 - 5 - 1 = 0.
    uvOffsetXE = ( columns << log2SizeRatioE ) - width() - uvOffsetXE;
}

void eim_SegmLCByteImage::mirrorY()
{
    if( !size() )
        return;
    const int32 rows = uvHeight();
    yPlaneE->mirrorY();
    uvPlaneE->mirrorRows( rows );
    uvOffsetYE = ( rows << log2SizeRatioE ) - height() - uvOffsetYE;
}

void eim_SegmLCByteImage::copy( const eim_Image& imageA, const ets_IntRect& sectionA )
{
    if( &imageA == this )
    {
        // size() would change the source before it is read, so a temporary takes its place.
        copy( eim_SegmLCByteImage( *this ), sectionA );
        return;
    }
    const ets_IntRect section = sectionA.intersect( imageA.rect() );
    const auto* const source = ebs_as<eim_SegmLCByteImage>( &imageA );
    if( !source || !source->log2SizeRatioE )
    {
        setLayout( 0, 0, 0 );
        size( section.width(), section.height() );
        // The other copy() raises an error if nothing is shared, whereas an empty section is
        // allowed here and gives an empty image.
        if( size() )
            copy( 0, 0, imageA, section, UVSampleFast );
        return;
    }
    const int32 ratio = source->log2SizeRatioE, mask = ( 1 << ratio ) - 1;
    // Chrominance is moved without resampling. The first pixel's place in the source's grid gives
    // the column by its high bits and the new offset by its low ones: at ratio 1 with offset 1, a
    // section from pixel 4 on begins at 5, which is column 2 with offset 1.
    const int32 x = source->uvOffsetXE + section.vecMin.x, y = source->uvOffsetYE + section.vecMin.y;
    setLayout( ratio, x & mask, y & mask );
    size( section.width(), section.height() );
    yPlaneE->copy( 0, 0, *source->yPlaneE, section );
    uvPlaneE->copy( 0, 0, *source->uvPlaneE,
                    { x >> ratio, y >> ratio, ( x >> ratio ) + uvWidth(), ( y >> ratio ) + uvHeight() } );
}

void eim_SegmLCByteImage::copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA,
                                const eim_YuvSampleType& sampleTypeA )
{
    const char* const signature =
        "copy( int32, int32, const eim_Image&, const ets_IntRect&, const eim_YuvSampleType& ): ";
    if( !imageA.size() )
        return;
    // What the section has in common with the source, and its place in this image.
    const ets_IntRect section = sectionA.intersect( imageA.rect() );
    // What is cut off the section at the left or top moves the target along: a section from -2 on,
    // put at 10, begins at 12.
    const int32 left = xA + section.vecMin.x - sectionA.vecMin.x, top = yA + section.vecMin.y - sectionA.vecMin.y;
    const ets_IntRect target = rect().intersect( { left, top, left + section.width(), top + section.height() } );
    if( target.isEmpty() )
        ert_raiseError( "eim_SegmLCByteImage::%s no section shared by destination and source rectangle", signature );

    // All pixels are gathered in part first, with one chrominance value each, and this image is
    // written only at the end.
    eim_SegmLCByteImage part;
    const int32 partX = target.vecMin.x - left + section.vecMin.x, partY = target.vecMin.y - top + section.vecMin.y;
    const ets_IntRect partRect( partX, partY, partX + target.width(), partY + target.height() );
    if( const auto* const source = ebs_as<eim_SegmLCByteImage>( &imageA ); source && source->log2SizeRatioE )
    {
        // The two copy() methods don't call each other endlessly: the one called here handles a
        // ratio above 0 by itself. Only this branch uses sampleTypeA, as the other sources have no
        // coarser chrominance.
        part.copy( *source, partRect );
        part.log2SizeRatio( 0, sampleTypeA );
    }
    else if( source )
    {
        part.size( target.width(), target.height() );
        part.yPlaneE->copy( 0, 0, *source->yPlaneE, partRect );
        part.uvPlaneE->copy( 0, 0, *source->uvPlaneE, partRect );
    }
    else if( const auto* const bytes = ebs_as<eim_ByteImage>( &imageA ) )
    {
        eim_ByteImage gray;
        gray.copy( *bytes, partRect );
        part = gray;
    }
    else if( const auto* const colors = ebs_as<eim_RGBByteImage>( &imageA ) )
    {
        eim_RGBByteImage rgb;
        rgb.copy( *colors, partRect );
        part = rgb;
    }
    else
        ert_raiseError( "eim_SegmLCByteImage::%s instance of imageA '%s' is not handled", signature,
                        imageA.classId().name() );
    yPlaneE->copy( target.vecMin, *part.yPlaneE );
    // The chrominance goes in at pixel coordinates, so this image must be at ratio 0, as the other
    // copy() makes it before it calls this one.
    uvPlaneE->copy( target.vecMin, *part.uvPlaneE );
}

ets_IntRect eim_SegmLCByteImage::rescale( const eim_Image& imageA, int32 widthA, int32 heightA )
{
    return rescale( imageA, imageA.rect(), widthA, heightA );
}

ets_IntRect eim_SegmLCByteImage::rescale( const eim_Image& imageA, const ets_IntRect& sectionA, int32 widthA,
                                          int32 heightA )
{
    eim_SegmLCByteImage section;
    // The section is taken before this image changes, so imageA may be this image. Ratio 0 is
    // needed for the halvings below, which checkAligned() would refuse otherwise, and lets both
    // planes be stretched to the same size.
    section.copy( imageA, sectionA );
    section.log2SizeRatio( 0, UVSampleFast );
    setLayout( 0, 0, 0 );
    if( !section.size() || widthA <= 0 || heightA <= 0 )
    {
        size( 0, 0 );
        return sectionA;
    }
    ets_IntRect covered = sectionA;
    // Halving comes first and stretching does the rest. What the halvings report as lost is taken
    // off at the right and bottom, so the caller learns which part of the section the result
    // shows.
    covered.vecMax.x -= section.sampleWidthDown( widthA );
    covered.vecMax.y -= section.sampleHeightDown( heightA );
    eim_stretchPlane( *section.yPlaneE, *yPlaneE, widthA, heightA );
    eim_stretchPlane( *section.uvPlaneE, *uvPlaneE, widthA, heightA );
    return covered;
}

void eim_SegmLCByteImage::checkAligned( const char* functionA ) const
{
    if( log2SizeRatioE || uvOffsetXE || uvOffsetYE )
        ert_raiseError( "eim_SegmLCByteImage::%s: uvOffsets and logSizeRatio must be zero\n", functionA );
}

void eim_SegmLCByteImage::sampleWidthDownBy2( const eim_SegmLCByteImage& srcA, eim_SegmLCByteImage& dstA )
{
    srcA.checkAligned( "sampleWidthDownBy2( const eim_SegmLCByteImage&, eim_SegmLCByteImage& )" );
    dstA.setLayout( 0, 0, 0 );
    // An odd last column drops out. dstA gets its size before srcA is read, so they must be
    // different images; sampleWidthDown() passes a temporary as the source for that reason.
    dstA.size( srcA.width() / 2, srcA.height() );
    eim_averageColumns( *srcA.yPlaneE, dstA.yPlaneE->data() );
    eim_averageColumns( *srcA.uvPlaneE, dstA.uvPlaneE->data() );
}

void eim_SegmLCByteImage::sampleHeightDownBy2( const eim_SegmLCByteImage& srcA, eim_SegmLCByteImage& dstA )
{
    srcA.checkAligned( "sampleHeightDownBy2( const eim_SegmLCByteImage&, eim_SegmLCByteImage& )" );
    dstA.setLayout( 0, 0, 0 );
    dstA.size( srcA.width(), srcA.height() / 2 );
    eim_averageRows( *srcA.yPlaneE, dstA.yPlaneE->data() );
    eim_averageRows( *srcA.uvPlaneE, dstA.uvPlaneE->data() );
}

int32 eim_SegmLCByteImage::sampleWidthDown( int32 widthA )
{
    checkAligned( "sampleWidthDown( int32 )" );
    return eim_halveTo( widthA, width(), [this] { sampleWidthDownBy2( eim_SegmLCByteImage( *this ), *this ); } );
}

int32 eim_SegmLCByteImage::sampleHeightDown( int32 heightA )
{
    checkAligned( "sampleHeightDown( int32 )" );
    return eim_halveTo( heightA, height(), [this] { sampleHeightDownBy2( eim_SegmLCByteImage( *this ), *this ); } );
}

template<class Image>
static void downsample( const Image& srcA, Image& dstA, eim_YuvSampleType sampleTypeA, const char* signatureA )
{
    if( sampleTypeA != UVSampleFast && sampleTypeA != UVSampleSmooth )
        ert_raiseError( "eim_SegmLCByteImage::%s: undefined UV sample type", signatureA );
    // Only smooth sampling accepts one plane as both source and destination.
    if( &srcA == &dstA && sampleTypeA == UVSampleFast )
        ert_raiseError( "eim_SegmLCByteImage::%s: dst and src image are identical", signatureA );
    eim_halvePlane( srcA, dstA, sampleTypeA == UVSampleSmooth );
}

void eim_SegmLCByteImage::downsampleBy2( const eim_ByteImage& srcA, eim_ByteImage& dstA,
                                         const eim_YuvSampleType& sampleTypeA )
{
    downsample( srcA, dstA, sampleTypeA,
                "downsampleBy2( const eim_ByteImage&, eim_ByteImage&, const eim_YuvSampleType& )" );
}

void eim_SegmLCByteImage::downsampleBy2( const eim_UVByteImage& srcA, eim_UVByteImage& dstA,
                                         const eim_YuvSampleType& sampleTypeA )
{
    downsample( srcA, dstA, sampleTypeA,
                "downsampleBy2( const eim_UVByteImage&, eim_UVByteImage&, const eim_YuvSampleType& )" );
}

void eim_SegmLCByteImage::upsampleBy2( const eim_UVByteImage& srcA, eim_UVByteImage& dstA,
                                       const eim_YuvSampleType& sampleTypeA )
{
    const char* const signature = "upsampleBy2( const eim_UVByteImage&, eim_UVByteImage&, const eim_YuvSampleType& )";
    if( sampleTypeA != UVSampleFast && sampleTypeA != UVSampleSmooth )
        ert_raiseError( "eim_SegmLCByteImage::%s: undefined UV sample type", signature );
    if( &srcA == &dstA && sampleTypeA == UVSampleFast )
        ert_raiseError( "eim_SegmLCByteImage::%s: dst and src image are identical", signature );
    eim_doublePlane( srcA, dstA, sampleTypeA == UVSampleSmooth );
}

void eim_SegmLCByteImage::downsampleBy2( const eim_SegmLCByteImage& srcA, const eim_YuvSampleType& sampleTypeA )
{
    // An offset doesn't survive halving: at ratio 1 with offset 1, pixels 0 and 1 merge although
    // they belong to different chrominance columns, and the new offset would be half a pixel. Such
    // an image goes to ratio 0 first and back to its ratio at the end. Without an offset both
    // planes are halved, and the ratio stays.
    const bool isShifted = srcA.uvOffsetXE || srcA.uvOffsetYE;
    eim_SegmLCByteImage aligned;
    if( isShifted )
    {
        aligned = srcA;
        aligned.log2SizeRatio( 0, UVSampleFast );
    }
    const eim_SegmLCByteImage& source = isShifted ? aligned : srcA;
    setLayout( source.log2SizeRatioE, 0, 0 );
    downsampleBy2( *source.yPlaneE, *yPlaneE, sampleTypeA );
    downsampleBy2( *source.uvPlaneE, *uvPlaneE, sampleTypeA );
    if( isShifted )
        log2SizeRatio( srcA.log2SizeRatioE, UVSampleFast );
}

void eim_SegmLCByteImage::log2SizeRatio( int32 ratioA, const eim_YuvSampleType& sampleTypeA )
{
    if( ratioA < 0 || ratioA > 15 )
        ert_raiseError( "eim_SegmLCByteImage::log2SizeRatio( int32, const eim_YuvSampleType& ): %i is not in 0 to 15",
                        ratioA );
    // The present ratio is read off the planes, not taken from log2SizeRatioE. Offsets count as
    // covered pixels: at ratio 2 with offset 3, 6 pixels take 3 columns, and from 3 to 9 it is two
    // doublings, but from 3 to 6 only one.
    const int32 old = std::max( doublings( uvPlaneE->width(), width() + uvOffsetXE ),
                                doublings( uvPlaneE->height(), height() + uvOffsetYE ) );
    log2SizeRatioE = ratioA;
    // Where there is nothing to resample, only the ratio is noted, and sampleTypeA isn't looked
    // at.
    if( !size() || !uvPlaneE->size() || ratioA == old )
        return;
    if( sampleTypeA != UVSampleFast && sampleTypeA != UVSampleSmooth )
        ert_raiseError( "eim_SegmLCByteImage::log2SizeRatio( int32, const eim_YuvSampleType& ): undefined UV sample "
                        "type" );

    const bool isAligned = !uvOffsetXE && !uvOffsetYE && int64( uvPlaneE->width() ) << old == width() &&
                           int64( uvPlaneE->height() ) << old == height();
    const int32 steps = std::abs( ratioA - old );
    for( int32 step = 0; step < steps; ++step )
    {
        // From three steps on, those between the first and the last are sampled fast: from ratio 0
        // to 3 this is the second one. Towards a finer grid this is done only if the chrominance
        // covers the luminance exactly.
        const bool isBetween = step > 0 && step < steps - 1 && ( ratioA > old || isAligned );
        const eim_YuvSampleType sampleType = isBetween ? UVSampleFast : sampleTypeA;
        // Fast sampling raises an error if source and destination are one plane, so each step
        // reads from a copy.
        const eim_UVByteImage plane = *uvPlaneE;
        if( ratioA > old )
            downsampleBy2( plane, *uvPlaneE, sampleType );
        else
            upsampleBy2( plane, *uvPlaneE, sampleType );
    }
    if( ratioA < old )
    {
        // The finer grid may begin at a later pixel.
        const int32 x = uvOffsetXE >> ratioA, y = uvOffsetYE >> ratioA, mask = ( 1 << ratioA ) - 1;
        // From ratio 2 to 1 with offset 3, the picture begins in column 3 >> 1 = 1 of the finer
        // plane, and an offset of 1 is left. The layout is set before the copy below, which asks
        // uvWidth() how many columns to keep. A coarser grid needs none of this, as the offsets
        // count pixels and stay in range.
        setLayout( ratioA, uvOffsetXE & mask, uvOffsetYE & mask );
        const eim_UVByteImage plane = *uvPlaneE;
        uvPlaneE->copy( plane, { x, y, x + uvWidth(), y + uvHeight() } );
    }
}
