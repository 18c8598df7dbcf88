#pragma once

#include "ebs_Names.h"
#include "ebs_Object.h"

class egr_Bitmap;
class egr_Graphics;
class ets_Float2DAlt;
struct ets_Int2DVec;
class ets_IntRect;

// What an image holds. Compound images add the type of their elements to that of their kind.
enum eim_ImageType : int32
{
    eim_BYTE_IMAGE = 1,
    eim_FLOAT_IMAGE,
    eim_COMPLEX_IMAGE,
    eim_ABS_PHASE_IMAGE,
    eim_JET_IMAGE,
    eim_RGB_BYTE_IMAGE,
    eim_RGB_FLOAT_IMAGE,
    eim_UV_BYTE_IMAGE,
    eim_SEGM_LC_BYTE_IMAGE,
    eim_INT_IMAGE,
    eim_SHORT_IMAGE,
    eim_PYRAMIDAL_IMAGE = 256,
    eim_STEREO_IMAGE = 512,
    eim_IMAGE_SEQUENCE = 1024,
    eim_STEREO_SEQUENCE = 1536
};
const ebs_Names& ebs_names( eim_ImageType );

// The interface of all images. An assignment converts from the other kinds of images that the class knows. Sources of
// an operation may be the image itself; rectangles end before their maximum corner. What a class does not offer fails
// with its name.
class eim_Image : public ebs_Object
{
    K_OBJECT( eim_Image )
    bool operator==( const ebs_Object& objectA ) const override;
    virtual bool operator==( const eim_Image& imageA ) const { return type() == imageA.type(); }

    virtual int32 width() const = 0;
    virtual int32 height() const = 0;
    virtual int32 size() const = 0; // in pixels
    virtual int32 allocatedSize() const = 0;
    virtual bool ownData() const = 0;
    virtual eim_ImageType type() const = 0;
    virtual int32 compoundType() const { return 0; }
    ets_IntRect rect() const; // the whole image

    virtual void size( int32 widthA, int32 heightA ) = 0; // values are neither kept nor set
    virtual bool shrink() const = 0;                      // whether a smaller size gives memory back
    virtual void shrink( bool shrinkA ) = 0;
    void free() override = 0; // leaves 0 x 0 pixels

    // Pixel by pixel, in the order of the pixels.
    virtual eim_Image& operator+=( const eim_Image& imageA );
    virtual eim_Image& operator-=( const eim_Image& imageA );
    virtual eim_Image& operator*=( const eim_Image& imageA );

    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const;
    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const;
    void paint( const egr_Graphics& graphicsA, const ets_Int2DVec& positionA ) const;
    void paint( const egr_Graphics& graphicsA, const ets_IntRect& rectA ) const;
    virtual egr_Bitmap& convertTo( egr_Bitmap& bitmapA ) const; // keeps the bitmap's pixel type

    // Becomes a section of the source at another size. Returns the part of the section that the result covers: halving
    // drops odd last columns and rows.
    virtual ets_IntRect rescale( const eim_Image& imageA, int32 widthA, int32 heightA );
    virtual ets_IntRect rescale( const eim_Image& imageA, const ets_IntRect& sectionA, int32 widthA, int32 heightA );

    // Copies a section of the source, or all of it, to a place in this image. Where the section reaches beyond the
    // source, the source's border repeats. The first form becomes the section.
    using ebs_Object::copy;
    virtual void copy( const eim_Image& imageA, const ets_IntRect& sectionA );
    virtual void copy( int32 xA, int32 yA, const eim_Image& imageA );
    virtual void copy( const ets_Int2DVec& positionA, const eim_Image& imageA );
    virtual void copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA );
    virtual void copy( const ets_Int2DVec& positionA, const eim_Image& imageA, const ets_IntRect& sectionA );

    // Becomes the source turned about a point by an angle in radians, as if it repeated without end.
    virtual void rotate( const eim_Image& imageA, float angleA, int32 xA, int32 yA );
    virtual void rotate( const eim_Image& imageA, float angleA, const ets_Int2DVec& centerA );

    // Becomes the source mapped from its positions to those of this image, with its border going on outside.
    virtual void warp( const eim_Image& imageA, const ets_Float2DAlt& altA, int32 widthA, int32 heightA );

    virtual void mirrorX(); // turns each row around
    virtual void mirrorY();
};

class eim_ImagePtr : public ert_TmplPtr<eim_Image>
{
public:
    using ert_TmplPtr<eim_Image>::ert_TmplPtr;
    using ert_TmplPtr<eim_Image>::operator=;
    eim_ImagePtr& operator=( const ebs_ObjectPtr& objectPtrA ); // refuses what is no image
    eim_ImagePtr& create( eim_ImageType typeA );
    eim_ImagePtr& create( const ebs_ClassId& classIdA );
    esm_InStream& load( esm_InStream& inA ); // an image of whatever class comes next
};
