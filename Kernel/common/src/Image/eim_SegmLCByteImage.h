#pragma once

#include "eim_ByteImage.h"
#include "eim_Plane.h"
#include "eim_UVByteImage.h"

enum eim_YuvSampleType : int32
{
    UVSampleFast = 1, // means and repetition
    UVSampleSmooth    // weights of 1, 2, 1
};

// A colour picture as detectors use it: a plane of luminance and one of chrominance, which may be smaller by a power of
// two and shifted by less than one of its pixels. The planes may belong to others too, which makes this a view.
class eim_SegmLCByteImage : public eim_Image
{
    K_OBJECT( eim_SegmLCByteImage, eim_Image )
    eim_SegmLCByteImage() = default;
    explicit eim_SegmLCByteImage( const eim_Image& imageA ) { *this = imageA; }
    using eim_Image::operator==;
    bool operator==( const eim_Image& imageA ) const override;

    const ert_TmplPtr<eim_ByteImage>& yPlane() const { return yPlaneE.ptr(); }
    const ert_TmplPtr<eim_UVByteImage>& uvPlane() const { return uvPlaneE.ptr(); }
    int32 log2SizeRatio() const { return log2SizeRatioE; }
    int32 uvOffsetX() const { return uvOffsetXE; }
    int32 uvOffsetY() const { return uvOffsetYE; }
    const ebs_UVByte& uvAt( int32 xA, int32 yA ) const // of a pixel of the luminance
    {
        return uvPlaneE->row( ( yA + uvOffsetYE ) >> log2SizeRatioE )[( xA + uvOffsetXE ) >> log2SizeRatioE];
    }
    // Shows two planes. Without chrominance the picture is grey; chrominance that doesn't cover it is refused.
    void setPlanes( const ert_TmplPtr<eim_ByteImage>& yPlaneA, const ert_TmplPtr<eim_UVByteImage>& uvPlaneA );

    int32 width() const override { return yPlaneE->width(); }
    int32 height() const override { return yPlaneE->height(); }
    int32 size() const override { return yPlaneE->size(); }
    int32 allocatedSize() const override;
    bool ownData() const override;
    eim_ImageType type() const override { return eim_SEGM_LC_BYTE_IMAGE; }
    void size( int32 widthA, int32 heightA ) override;
    bool shrink() const override { return yPlaneE->shrink(); }
    void shrink( bool shrinkA ) override;
    void free() override;

    esm_OutStream& write( esm_OutStream& outA ) const override; // picture io types give picture files
    esm_InStream& read( esm_InStream& inA ) override;
    void fields( ebs_Fields& f ) override;

    using eim_Image::paint;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const override;

    // These stay within the source and keep its chrominance as it is.
    using eim_Image::copy;
    void copy( const eim_Image& imageA, const ets_IntRect& sectionA ) override;
    // Into an image whose planes are of one size.
    void copy( int32 xA, int32 yA, const eim_Image& imageA, const ets_IntRect& sectionA,
               const eim_YuvSampleType& sampleTypeA );
    ets_IntRect rescale( const eim_Image& imageA, int32 widthA, int32 heightA ) override;
    ets_IntRect rescale( const eim_Image& imageA, const ets_IntRect& sectionA, int32 widthA, int32 heightA ) override;
    void mirrorX() override;
    void mirrorY() override;

    // Halves or doubles a plane; the result is another object.
    static void downsampleBy2( const eim_ByteImage& srcA, eim_ByteImage& dstA, const eim_YuvSampleType& sampleTypeA );
    static void downsampleBy2( const eim_UVByteImage& srcA, eim_UVByteImage& dstA,
                               const eim_YuvSampleType& sampleTypeA );
    static void upsampleBy2( const eim_UVByteImage& srcA, eim_UVByteImage& dstA, const eim_YuvSampleType& sampleTypeA );

    // Means of two columns or rows, with an odd last one left out, of an image whose planes are of one size. The first
    // forms make another image, the others halve this one while it has at least twice as many as wanted, and return how
    // many were left out.
    static void sampleWidthDownBy2( const eim_SegmLCByteImage& srcA, eim_SegmLCByteImage& dstA );
    static void sampleHeightDownBy2( const eim_SegmLCByteImage& srcA, eim_SegmLCByteImage& dstA );
    int32 sampleWidthDown( int32 widthA );
    int32 sampleHeightDown( int32 heightA );

    void downsampleBy2( const eim_SegmLCByteImage& srcA, const eim_YuvSampleType& sampleTypeA ); // becomes half of it
    void log2SizeRatio( int32 ratioA, const eim_YuvSampleType& sampleTypeA ); // resamples the chrominance

protected:
    bool convert( const ebs_Object& objectA );

private:
    bool planesFit() const;
    void checkAligned( const char* functionA ) const;
    int32 uvWidth() const { return ( width() + uvOffsetXE + ( 1 << log2SizeRatioE ) - 1 ) >> log2SizeRatioE; }
    int32 uvHeight() const { return ( height() + uvOffsetYE + ( 1 << log2SizeRatioE ) - 1 ) >> log2SizeRatioE; }
    void setLayout( int32 log2SizeRatioA, int32 uvOffsetXA, int32 uvOffsetYA );

    eim_Plane<eim_ByteImage> yPlaneE;
    eim_Plane<eim_UVByteImage> uvPlaneE;
    int32 log2SizeRatioE = 0; // a pixel of chrominance covers 2^this in each direction
    int32 uvOffsetXE = 0;     // in pixels of the luminance
    int32 uvOffsetYE = 0;
};
