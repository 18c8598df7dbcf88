#pragma once

#include "ebs_ObjectRef.h"
#include "eim_Image.h"

// A left and a right image of one type. Sizes are those of the left one. A pair gets its type when it is made for one,
// read or first assigned; others are converted to it from then on.
class eim_StereoImage : public eim_Image
{
    K_IDENTITY( eim_StereoImage, eim_Image )
    eim_StereoImage() = default;
    eim_StereoImage( const eim_StereoImage& pairA ) : eim_StereoImage() { *this = pairA; }
    explicit eim_StereoImage( eim_ImageType typeA ); // that of the pair or of its images
    virtual eim_StereoImage& operator=( const eim_StereoImage& pairA );
    ebs_Object& operator=( const ebs_Object& objectA ) override;
    eim_Image& operator=( const eim_Image& imageA ) override;

    using eim_Image::operator==;
    bool operator==( const eim_Image& imageA ) const override; // not implemented
    void fields( ebs_Fields& f ) override;

    eim_Image& left() const { return image( leftE ); }
    eim_Image& right() const { return image( rightE ); }

    int32 width() const override { return left().width(); }
    int32 height() const override { return left().height(); }
    int32 size() const override { return left().size(); }
    int32 allocatedSize() const override { return left().allocatedSize(); }
    bool ownData() const override { return left().ownData(); }
    bool shrink() const override { return left().shrink(); }
    eim_ImageType type() const override;
    int32 compoundType() const override { return eim_STEREO_IMAGE; }
    void size( int32 widthA, int32 heightA ) override;
    void shrink( bool shrinkA ) override;
    void free() override;

    // With another pair side by side, with any other image both.
    eim_Image& operator+=( const eim_Image& imageA ) override;
    eim_Image& operator-=( const eim_Image& imageA ) override;
    eim_Image& operator*=( const eim_Image& imageA ) override;

    using eim_Image::paint;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override; // side by side
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    eim_Image& image( ebs_ObjectRef& refA ) const; // created when first asked for

    mutable ebs_ObjectRef leftE;
    mutable ebs_ObjectRef rightE;
    eim_ImageType elementTypeE = eim_BYTE_IMAGE;
    bool hasTypeE = false;
};
