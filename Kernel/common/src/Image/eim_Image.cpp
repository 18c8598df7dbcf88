/*
 * Holds the names of the image types and what images share regardless of their pixels. Comparison
 * and the paint forms with a vector or a rectangle are built on virtual methods, so a class gets
 * them by overriding the forms that take an image or plain numbers. The remaining methods are
 * defaults that raise an error with the name of the object's own class. A class therefore
 * overrides just what it offers, and a call to anything else fails when it runs, not when it is
 * compiled.
 */
#include "eim_Image.h"

#include "ets_IntRect.h"

// The argument only selects the overload by its type; its value is not used.
const ebs_Names& ebs_names( eim_ImageType )
{
    // Built at the first call and then shared, so a reference to it stays valid. The names serve
    // both for writing and for parsing, so changing one also changes what can be read. A sum
    // without an entry counts as undefined: 512 + 256 + 1 = 769 has one, 256 + 2 = 258 has none.
    static const ebs_Names names(
        "ebs_String& operator<<( ebs_String& stringA, eim_ImageType imageTypeA ): undefined image type",
        "eim_ImageType: could not parse '%s'",
        { { eim_BYTE_IMAGE, "ByteImage" },
          { eim_FLOAT_IMAGE, "FloatImage" },
          { eim_COMPLEX_IMAGE, "ComplexImage" },
          { eim_ABS_PHASE_IMAGE, "AbsPhaseImage" },
          { eim_JET_IMAGE, "JetImage" },
          { eim_RGB_BYTE_IMAGE, "RGBByteImage" },
          { eim_RGB_FLOAT_IMAGE, "RGBFloatImage" },
          { eim_UV_BYTE_IMAGE, "UVByteImage" },
          { eim_SEGM_LC_BYTE_IMAGE, "SegmLCByteImage" },
          { eim_INT_IMAGE, "IntImage" },
          { eim_SHORT_IMAGE, "ShortImage" },
          { eim_PYRAMIDAL_IMAGE, "PyramidalImage" },
          { eim_PYRAMIDAL_IMAGE + eim_BYTE_IMAGE, "PyramidalByteImage" },
          { eim_STEREO_IMAGE, "StereoImage" },
          { eim_STEREO_IMAGE + eim_BYTE_IMAGE, "StereoByteImage" },
          { eim_STEREO_IMAGE + eim_RGB_BYTE_IMAGE, "StereoRGBByteImage" },
          { eim_STEREO_IMAGE + eim_UV_BYTE_IMAGE, "StereoUVByteImage" },
          { eim_STEREO_IMAGE + eim_SEGM_LC_BYTE_IMAGE, "StereoSeqmLCByteImage" },
          { eim_STEREO_IMAGE + eim_PYRAMIDAL_IMAGE + eim_BYTE_IMAGE, "StereoPyramidalByteImage" },
          { eim_IMAGE_SEQUENCE, "ImageSequence" },
          { eim_IMAGE_SEQUENCE + eim_BYTE_IMAGE, "ByteImageSequence" },
          { eim_IMAGE_SEQUENCE + eim_FLOAT_IMAGE, "FloatImageSequence" },
          { eim_IMAGE_SEQUENCE + eim_RGB_BYTE_IMAGE, "RGBByteImageSequence" },
          { eim_IMAGE_SEQUENCE + eim_SEGM_LC_BYTE_IMAGE, "SegmLCByteImageSequence" },
          { eim_IMAGE_SEQUENCE + eim_SHORT_IMAGE, "ShortImageSequence" },
          { eim_STEREO_SEQUENCE + eim_BYTE_IMAGE, "StereoByteImageSequence" },
          { eim_STEREO_SEQUENCE + eim_RGB_BYTE_IMAGE, "StereoRGBByteImageSequence" },
          { eim_STEREO_SEQUENCE + eim_SEGM_LC_BYTE_IMAGE, "StereoSegmLCByteImageSequence" } } );
    return names;
}

bool eim_Image::operator==( const ebs_Object& objectA ) const
{
    // The cast to a reference throws for an object that is no image, so the comparison of the base
    // has to come first. The cast also picks the virtual overload for images; with an ebs_Object
    // this method would call itself.
    return ebs_Object::operator==( objectA ) && *this == dynamic_cast<const eim_Image&>( objectA );
}

ets_IntRect eim_Image::rect() const
{
    // The maximum corner lies just outside: 3 x 2 pixels give ( 0, 0 ) to ( 3, 2 ).
    return { 0, 0, width(), height() };
}

void eim_Image::paint( const egr_Graphics& graphicsA, const ets_Int2DVec& positionA ) const
{
    paint( graphicsA, positionA.x, positionA.y );
}

void eim_Image::paint( const egr_Graphics& graphicsA, const ets_IntRect& rectA ) const
{
    // Takes the form with a size even if the rectangle is as large as the image, so a class
    // without that form fails here, as eim_FloatImage does.
    paint( graphicsA, rectA.vecMin.x, rectA.vecMin.y, rectA.width(), rectA.height() );
}

// What a class does not offer.

eim_Image& eim_Image::operator+=( const eim_Image& )
{
    // No return follows here or in the defaults below, which count on the raising functions not to
    // come back.
    ert_raiseNotImplementedError( "operator+=( const eim_Image& ) not implemented for '%s'", classId().name() );
}
eim_Image& eim_Image::operator-=( const eim_Image& )
{
    ert_raiseNotImplementedError( "operator-=( const eim_Image& ) not implemented for '%s'", classId().name() );
}
eim_Image& eim_Image::operator*=( const eim_Image& )
{
    ert_raiseNotImplementedError( "operator*=( const eim_Image& ) not implemented for '%s'", classId().name() );
}
// Overriding one paint hides the other overloads in the derived class, which has to bring them
// back with a using declaration as eim_FloatImage does.
void eim_Image::paint( const egr_Graphics&, int32, int32 ) const
{
    ert_raiseNotImplementedError(
        "eim_Image::paint( const egr_Graphics& graphicsA, int32, int32 ) not implemented for '%s'", classId().name() );
}
void eim_Image::paint( const egr_Graphics&, int32, int32, int32, int32 ) const
{
    ert_raiseNotImplementedError(
        "eim_Image::paint( const egr_Graphics& graphicsA, int32, int32,int32, int32 ) not implemented for '%s'",
        classId().name() );
}
egr_Bitmap& eim_Image::convertTo( egr_Bitmap& ) const
{
    ert_raiseNotImplementedError(
        "egr_Bitmap& eim_Image::convertTo( egr_Bitmap& bitmapA ) const: not implemented for '%s'", classId().name() );
}
// Both rescale forms raise the general error, not the not-implemented one of the other defaults.
ets_IntRect eim_Image::rescale( const eim_Image&, int32, int32 )
{
    ert_raiseError( "rescale( const eim_Image&, int32, int32 ) not implementd for '%s'", classId().name() );
}
ets_IntRect eim_Image::rescale( const eim_Image&, const ets_IntRect&, int32, int32 )
{
    ert_raiseError( "rescale( const eim_Image&, const ets_IntRect&, int32, int32 ) not implementd for '%s'",
                    classId().name() );
}
void eim_Image::copy( const eim_Image&, const ets_IntRect& )
{
    ert_raiseNotImplementedError( "copy( const eim_Image&, const ets_IntRect& ) not implemented for '%s'",
                                  classId().name() );
}
void eim_Image::copy( int32, int32, const eim_Image& )
{
    ert_raiseNotImplementedError( "copy( int32, int32, const eim_Image& ) not implemented for '%s'", classId().name() );
}
// Unlike paint with a vector, this does not forward to the form with two numbers. A class has to
// override both, or one of them still fails. The same goes for the two forms of rotate.
void eim_Image::copy( const ets_Int2DVec&, const eim_Image& )
{
    ert_raiseNotImplementedError( "copy( const ets_Int2DVec&, const eim_Image& ) not implemented for '%s'",
                                  classId().name() );
}
void eim_Image::copy( int32, int32, const eim_Image&, const ets_IntRect& )
{
    ert_raiseNotImplementedError( "copy( int32, int32, const eim_Image&, const ets_IntRect& ) not implemented for '%s'",
                                  classId().name() );
}
void eim_Image::copy( const ets_Int2DVec&, const eim_Image&, const ets_IntRect& )
{
    ert_raiseNotImplementedError(
        "copy( const ets_Int2DVec&, const eim_Image&, const ets_IntRect& ) not implemented for '%s'",
        classId().name() );
}
void eim_Image::rotate( const eim_Image&, float, int32, int32 )
{
    ert_raiseNotImplementedError( "rotate( const eim_Image&, float, int32, int32 ) not implemented for '%s'",
                                  classId().name() );
}
void eim_Image::rotate( const eim_Image&, float, const ets_Int2DVec& )
{
    ert_raiseNotImplementedError( "rotate( const eim_Image&, float, const ets_Int2DVec& ) not implemented for '%s'",
                                  classId().name() );
}
void eim_Image::warp( const eim_Image&, const ets_Float2DAlt&, int32, int32 )
{
    ert_raiseNotImplementedError(
        "eim_Image::warp( const eim_Image&, const ets_Float2Alt&, int32, int32 ) not implemented for %s",
        classId().name() );
}
void eim_Image::mirrorX()
{
    ert_raiseNotImplementedError( "mirrorX() not implemented for '%s'", classId().name() );
}
void eim_Image::mirrorY()
{
    ert_raiseNotImplementedError( "mirrorY() not implemented for '%s'", classId().name() );
}
