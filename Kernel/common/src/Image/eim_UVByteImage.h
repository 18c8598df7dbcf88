#pragma once

#include "ebs_RGBByte.h"
#include "eim_TypedImage.h"

// The chrominance of a picture; 128 is no colour.
class eim_UVByteImage : public eim_TypedImage<ebs_UVByte>
{
    K_OBJECT( eim_UVByteImage, eim_Image )
    eim_UVByteImage() = default;
    eim_UVByteImage( int32 widthA, int32 heightA, bool shrinkA = false );
    void fields( ebs_Fields& f ) override;

    // An image is no source of its own here, and a section that misses this image gives a warning.
    using eim_TypedImage<ebs_UVByte>::copy;
    void copy( const eim_Image& imageA, const ets_IntRect& sectionA ) override;
    void copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA ) override;
    void mirrorX() override { mirrorColumns(); }
    void mirrorY() override { mirrorRows(); }

protected:
    bool convert( const ebs_Object& objectA );
};

class eim_UVByteImagePtr : public ert_TmplPtr<eim_UVByteImage>
{
public:
    eim_UVByteImagePtr() { adopt( new eim_UVByteImage ); } // an empty one
    eim_UVByteImagePtr( eim_UVByteImage* imageA ) : ert_TmplPtr<eim_UVByteImage>( imageA ) {}
};
