/*
 * Turns a pre-image into whichever real image the caller holds. A derived class delivers luminance
 * and perhaps chrominance; from these the base class builds segmented planes, and from the planes
 * an RGB image. The creator works the other way: it makes an object of the class that
 * preImageClassId() names and has the virtual overload fill it.
 */
#include "eim_PreImage.h"

#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"

// The default only raises an error, so a class whose hasByteImage() is true must override this.
void eim_PreImage::getByteImage( eim_ByteImage& ) const
{
    ert_raiseError( "%s:\nFunction is not available in %s",
                    "void eim_PreImage::getByteImage( eim_ByteImage& imageA ) const", classId().name() );
}

void eim_PreImage::getUVByteImage( eim_UVByteImage& ) const
{
    ert_raiseError( "%s:\nFunction is not available in %s",
                    "void eim_PreImage::getUVByteImage( eim_UVByteImage& imageA ) const", classId().name() );
}

void eim_PreImage::getSegmLCByteImage( eim_SegmLCByteImage& imageA ) const
{
    if( !hasByteImage() )
        ert_raiseError( "%s:\npre image has no byte image",
                        "void eim_PreImage::getSegmLCByteImage( eim_SegmLCByteImage& imageA ) const" );
    const eim_ByteImagePtr y;
    const eim_UVByteImagePtr uv;
    getByteImage( *y );
    // Without chrominance, uv is passed on just as it was constructed.
    if( hasUVByteImage() )
        getUVByteImage( *uv );
    imageA.setPlanes( y, uv );
}

void eim_PreImage::getRGBByteImage( eim_RGBByteImage& imageA ) const
{
    // getSegmLCByteImage checks this as well, but its error would name the wrong function.
    if( !hasByteImage() )
        ert_raiseError( "%s:\npre image has no byte image",
                        "virtual void eim_PreImage::getRGBByteImage( eim_RGBByteImage& imageA ) const" );
    eim_SegmLCByteImage image;
    getSegmLCByteImage( image );
    imageA = image;
}

void eim_PreImage::getImage( eim_Image& imageA ) const
{
    // The class of the target decides, not what the pre-image holds, so a target may ask for a
    // plane that is lacking and raise an error.
    if( auto* const bytes = ebs_as<eim_ByteImage>( &imageA ) )
        getByteImage( *bytes );
    else if( auto* const planes = ebs_as<eim_SegmLCByteImage>( &imageA ) )
        getSegmLCByteImage( *planes );
    else if( auto* const uv = ebs_as<eim_UVByteImage>( &imageA ) )
        getUVByteImage( *uv );
    else if( auto* const colors = ebs_as<eim_RGBByteImage>( &imageA ) )
        getRGBByteImage( *colors );
    else
        ert_raiseError( "%s:\ncannot convert to image %s", "void eim_PreImage::getImage( eim_Image& imageA ) const",
                        imageA.classId().name() );
}

bool eim_takePreImage( eim_Image& imageA, const ebs_Object& objectA )
{
    const auto* const preImage = ebs_as<eim_PreImage>( &objectA );
    if( preImage )
        preImage->getImage( imageA );
    else if( !ebs_as<eim_Image>( &objectA ) )
        ert_raiseError( "ebs_Object& %s::operator=( const ebs_Object& objectA ):\ncannot convert %s into %s",
                        imageA.classId().name(), objectA.classId().name(), imageA.classId().name() );
    // False means that the object is an ordinary image, which the caller still has to convert.
    return preImage;
}

ebs_ObjectRef eim_PreImageCreator::createPreImage( const eim_Image& imageA ) const
{
    // The class must derive from eim_PreImage, as the new object is used as one in the next step.
    ebs_ObjectRef preImage( preImageClassId() );
    createPreImage( imageA, preImage.object<eim_PreImage>() );
    return preImage;
}

ebs_ObjectRef eim_PreImageCreator::createPreImage( const ebs_String& fileNameA ) const
{
    ebs_ObjectRef preImage( preImageClassId() );
    createPreImage( fileNameA, preImage.object<eim_PreImage>() );
    return preImage;
}
