#pragma once

#include "eim_Image.h"
#include "eim_TmplImage.h"
#include "ets_IntRect.h"

// An image that is one array of pixels. eim_Pixel.h tells from which images each kind of pixel is taken, and
// eim_TypedImage.hpp holds the definitions for the sources of the eight classes.
template<class Pixel>
class eim_TypedImage : public eim_TmplImage<Pixel>, public eim_Image
{
public:
    using Store = eim_TmplImage<Pixel>;
    using eim_Image::operator=;

    // Final, so that loops ask for them without a call.
    int32 width() const final { return Store::width(); }
    int32 height() const final { return Store::height(); }
    int32 size() const final { return Store::size(); }
    int32 allocatedSize() const override { return Store::allocSize(); }
    bool ownData() const override { return Store::ownsData(); }
    bool shrink() const override { return Store::exactSize(); }
    eim_ImageType type() const override;

    void size( int32 widthA, int32 heightA ) override { Store::size( widthA, heightA ); }
    void shrink( bool shrinkA ) override { Store::exactSize( shrinkA ); }
    void free() override { Store::clear(); }
    void fill( Pixel valueA ) { std::fill( this->begin(), this->end(), valueA ); }

    using eim_Image::operator==;
    bool operator==( const eim_Image& imageA ) const override;

    using eim_Image::copy;
    void copy( const eim_Image& imageA, const ets_IntRect& sectionA ) override;
    void copy( int32 xA, int32 yA, const eim_Image& imageA ) override;
    void copy( const ets_Int2DVec& positionA, const eim_Image& imageA ) override;
    void copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA ) override;
    void copy( const ets_Int2DVec& positionA, const eim_Image& imageA, const ets_IntRect& sectionA ) override;

protected:
    bool convertImage( const ebs_Object& objectA ); // what convert() of a class without other sources does
    void pixels( ebs_Fields& f, bool hasCommasA );  // width, height and the rows
};
