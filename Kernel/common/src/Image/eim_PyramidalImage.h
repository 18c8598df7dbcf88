#pragma once

#include "ebs_ObjectRef.h"
#include "eim_Image.h"

#include <vector>

// An image with smaller copies of itself, each half the size of the one before. As an image it is the first of them;
// the others follow whatever is assigned to it or changed through it. Grey, RGB and segmented images can be levels.
class eim_PyramidalImage : public eim_Image
{
    K_OBJECT( eim_PyramidalImage, eim_Image )
    eim_PyramidalImage();
    using eim_Image::operator==;
    bool operator==( const eim_Image& imageA ) const override; // not implemented
    void fields( ebs_Fields& f ) override;                     // there is no stored form

    void setLevels( int32 countA );
    int32 levels() const { return int32( levelsE.size() ); }
    eim_Image& level( int32 indexA ) const { return const_cast<eim_Image&>( levelsE[indexA].object<eim_Image>() ); }

    int32 width() const override { return level( 0 ).width(); }
    int32 height() const override { return level( 0 ).height(); }
    int32 size() const override { return level( 0 ).size(); }
    int32 allocatedSize() const override { return level( 0 ).allocatedSize(); }
    bool ownData() const override { return level( 0 ).ownData(); }
    bool shrink() const override { return level( 0 ).shrink(); }
    eim_ImageType type() const override { return eim_ImageType( eim_PYRAMIDAL_IMAGE + eim_BYTE_IMAGE ); }
    int32 compoundType() const override { return eim_PYRAMIDAL_IMAGE; }
    void size( int32 widthA, int32 heightA ) override;
    void shrink( bool shrinkA ) override;
    void free() override;

    eim_Image& operator+=( const eim_Image& imageA ) override;
    eim_Image& operator-=( const eim_Image& imageA ) override;
    eim_Image& operator*=( const eim_Image& imageA ) override;

    using eim_Image::paint;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    void create(); // the levels behind the first

    std::vector<ebs_ObjectRef> levelsE;
};
