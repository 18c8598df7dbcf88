/*
 * Creates images from a type number, a class or a stream and puts them into a pointer that accepts
 * only images. Classes and streams go through ebs_ObjectPtr and then the checking assignment,
 * while newImage maps type numbers to classes. What is refused raises an error before the pointer
 * is changed.
 */
#include "eim_AbsPhaseImage.h"
#include "eim_ComplexImage.h"
#include "eim_FloatImage.h"
#include "eim_IntImage.h"
#include "eim_PyramidalImage.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_ShortImage.h"
#include "eim_StereoImage.h"

eim_ImagePtr& eim_ImagePtr::operator=( const ebs_ObjectPtr& objectPtrA )
{
    eim_Image* const image = ebs_as<eim_Image>( static_cast<ebs_Object*>( objectPtrA ) );
    // A null pointer is accepted and makes this one null; only an object that is no image raises.
    if( objectPtrA && !image )
        ert_raiseError( "eim_ImagePtr& eim_ImagePtr::operator=( const ebs_ObjectPtr& objectPtrA ): pointer references "
                        "wrong object '%s'",
                        objectPtrA->classId().name() );
    *this = image;
    return *this;
}

static eim_Image* newImage( eim_ImageType typeA )
{
    const char* const name = ebs_names( typeA ).name( typeA ); // refuses what is no type
    // Sums such as 256 + 1 are no enumerators, hence the switch over int32.
    switch( int32( typeA ) )
    {
    case eim_BYTE_IMAGE:
        return new eim_ByteImage;
    case eim_FLOAT_IMAGE:
        return new eim_FloatImage;
    case eim_COMPLEX_IMAGE:
        return new eim_ComplexImage;
    case eim_ABS_PHASE_IMAGE:
        return new eim_AbsPhaseImage;
    case eim_RGB_BYTE_IMAGE:
        return new eim_RGBByteImage;
    case eim_SEGM_LC_BYTE_IMAGE:
        return new eim_SegmLCByteImage;
    case eim_INT_IMAGE:
        return new eim_IntImage;
    case eim_SHORT_IMAGE:
        return new eim_ShortImage;
    case eim_PYRAMIDAL_IMAGE:
    case eim_PYRAMIDAL_IMAGE + eim_BYTE_IMAGE:
        // The element type is not passed on; a pyramid takes it from the image that is assigned to
        // it.
        return new eim_PyramidalImage;
    }
    // Covers 512 to 1023, such as 769 for a pair of byte pyramids. Sequences start at 1024 and end
    // in the error below, as do jet images, which have a name but no case.
    if( typeA >= eim_STEREO_IMAGE && typeA < eim_IMAGE_SEQUENCE )
        return new eim_StereoImage( typeA );
    ert_raiseError( "eim_ImagePtr& eim_ImagePtr::create( eim_ImageType typeA ): unhandled type '%s'", name );
}

eim_ImagePtr& eim_ImagePtr::create( eim_ImageType typeA )
{
    adopt( newImage( typeA ) );
    return *this;
}

eim_ImagePtr& eim_ImagePtr::create( const ebs_ClassId& classIdA )
{
    if( !classIdA.isKindOf( eim_Image::record() ) )
        ert_raiseError( "eim_ImagePtr::create( const ebs_ClassId& classIdA ): request to create a class '%s' that is "
                        "not derived from eim_Image",
                        classIdA.name() );
    return *this = ebs_ObjectPtr().create( classIdA );
}

esm_InStream& eim_ImagePtr::load( esm_InStream& inA )
{
    if( !eim_Image::record().isNext( inA ) )
        ert_raiseError( "esm_InStream& eim_ImagePtr::load( esm_InStream& inA ): unsupported file format" );
    ebs_ObjectPtr object;
    // Loading into a local pointer first leaves this one as it was if that raises.
    object.load( inA );
    *this = object;
    return inA;
}
