#pragma once

#include "ebs_Complex.h"
#include "eim_NumberImage.h"

class eim_ShortImage;
class ets_VectorMap2D;

// How a byte image is stored in binary data.
enum eim_CompressionType : int32
{
    eim_UNCOMPRESSED = 1,
    eim_4x4_PATCH // patches of 4 x 4 pixels, each with as many bits a pixel as its range of values needs
};
const ebs_Names& ebs_names( eim_CompressionType );
ebs_String eim_string( eim_CompressionType typeA );

// The grey image that detectors, trackers and recognisers work on. Results are cut to their low 8 bits.
class eim_ByteImage : public eim_NumberImage<uint8>
{
    K_OBJECT( eim_ByteImage, eim_Image )
    eim_ByteImage() = default;
    eim_ByteImage( int32 widthA, int32 heightA, bool shrinkA = false );
    explicit eim_ByteImage( const eim_Image& imageA ) { *this = imageA; }
    eim_ByteImage& operator=( const egr_Bitmap& bitmapA );

    esm_OutStream& write( esm_OutStream& outA ) const override; // picture io types give picture files
    esm_InStream& read( esm_InStream& inA ) override;
    void fields( ebs_Fields& f ) override;
    esm_OutStream& writeCompressed( esm_OutStream& outA, eim_CompressionType compressionTypeA ) const;
    esm_InStream& readCompressed( esm_InStream& inA );

    // Takes values of minA to maxA, spread over 0 to 255.
    eim_ByteImage& import( const eim_Image& imageA, ebs_CmplConvType typeA, float minA, float maxA );
    eim_ByteImage& import( const eim_ShortImage& imageA, float minA, float maxA );

    using eim_Image::paint;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const override;
    egr_Bitmap& convertTo( egr_Bitmap& bitmapA ) const override;

    void warp( const eim_Image& imageA, const ets_Float2DAlt& altA, int32 widthA, int32 heightA ) override;
    // This map goes the other way: from positions in this image to those of the source. An affine map is a vector map
    // too; the type by which it is known here decides.
    void warp( const eim_Image& imageA, const ets_VectorMap2D& mapA, int32 widthA, int32 heightA );

protected:
    bool convert( const ebs_Object& objectA );

private:
    eim_CompressionType compressionTypeE = eim_4x4_PATCH;
};

class eim_ByteImagePtr : public ert_TmplPtr<eim_ByteImage>
{
public:
    eim_ByteImagePtr() { adopt( new eim_ByteImage ); } // an empty one
    eim_ByteImagePtr( eim_ByteImage* imageA ) : ert_TmplPtr<eim_ByteImage>( imageA ) {}
};
