#pragma once

#include "ebs_ObjectRef.h"
#include "eim_Image.h"

class eim_ByteImage;
class eim_RGBByteImage;
class eim_SegmLCByteImage;
class eim_UVByteImage;

// An image kept in another, mostly compact form, which hands out real images. Colours are built from luminance and
// chrominance, both of the size of the image.
class eim_PreImage : public ebs_Object
{
    K_OBJECT( eim_PreImage )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<eim_PreImage>( &objectA ); }
    virtual int32 width() const = 0;
    virtual int32 height() const = 0;
    virtual bool hasByteImage() const { return false; }
    virtual void getByteImage( eim_ByteImage& imageA ) const;
    virtual bool hasUVByteImage() const { return false; }
    virtual void getUVByteImage( eim_UVByteImage& imageA ) const;

    virtual void getSegmLCByteImage( eim_SegmLCByteImage& imageA ) const;
    virtual void getRGBByteImage( eim_RGBByteImage& imageA ) const;
    virtual void getImage( eim_Image& imageA ) const; // whichever of these it is
};

// What convert() of the images above begins with: true when the object is a pre-image, which then gave the image. Other
// images are left to the caller, and what is no image is refused.
bool eim_takePreImage( eim_Image& imageA, const ebs_Object& objectA );

class eim_PreImageCreator : public ebs_Object
{
    K_OBJECT( eim_PreImageCreator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<eim_PreImageCreator>( &objectA ); }
    virtual const ebs_ClassId& preImageClassId() const = 0;
    virtual void createPreImage( const eim_Image& imageA, eim_PreImage& preImageA ) const = 0;
    virtual void createPreImage( const ebs_String& fileNameA, eim_PreImage& preImageA ) const = 0;
    ebs_ObjectRef createPreImage( const eim_Image& imageA ) const;
    ebs_ObjectRef createPreImage( const ebs_String& fileNameA ) const;
};
