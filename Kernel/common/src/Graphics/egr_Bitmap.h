#pragma once

#include "egr_PixelType.h"
#include "ert_TmplArr.h"
#include "esm_IOType.h"

class ebs_ClassId;
class esm_InStream;
class esm_OutStream;

// Whether streams of the type hold picture files.
inline bool egr_isPictureType( esm_IOType ioTypeA )
{
    return ioTypeA >= esm_IO_TIFF && ioTypeA <= esm_IO_PPM;
}

// A raster of packed pixels, rows from top to bottom: what vision images and picture files exchange. Each row is padded
// to a multiple of 2^alignmentExponent bytes.
class egr_Bitmap : public ert_TmplArr<uint8>
{
public:
    egr_Bitmap() = default;
    egr_Bitmap( const egr_Bitmap& bitmapA ) : ert_TmplArr<uint8>() { *this = bitmapA; }
    egr_Bitmap& operator=( const egr_Bitmap& bitmapA );
    bool operator==( const egr_Bitmap& bitmapA ) const;
    virtual const ebs_ClassId& classId() const;

    // The pixels are not cleared.
    void size( egr_PixelType pixelTypeA, int32 widthA, int32 heightA, int32 alignmentExponentA );
    using ert_TmplArr<uint8>::size;
    // Shows pixels that belong to somebody else and outlive this bitmap.
    void attach( void* dataA, egr_PixelType pixelTypeA, int32 widthA, int32 heightA, int32 alignmentExponentA );

    int32 width() const { return layoutE.width; }
    int32 height() const { return layoutE.height; }
    egr_PixelType pixelType() const { return layoutE.pixelType; }
    int32 alignmentExponent() const { return layoutE.alignmentExponent; }
    int32 bytesPerRow() const { return layoutE.bytesPerRow; }
    int32 bitsPerPixel() const { return layoutE.bitsPerPixel; }

    template<class Word = uint8>
    Word* row( int32 yA )
    {
        return reinterpret_cast<Word*>( data() + int64( yA ) * bytesPerRow() );
    }
    template<class Word = uint8>
    const Word* row( int32 yA ) const
    {
        return reinterpret_cast<const Word*>( data() + int64( yA ) * bytesPerRow() );
    }
    uint32 getPixel( int32 xA, int32 yA ) const; // unchecked; a 16-bit pixel comes with its sign
    void setPixel( int32 xA, int32 yA, uint32 valueA );

    // Takes over a bitmap in another pixel type. With alphaA the alpha channel becomes the picture.
    egr_Bitmap& import( const egr_Bitmap& sourceA, egr_PixelType typeA, int32 alignmentExponentA, bool alphaA );

    // Drawing, of which only what lies within the bitmap is seen. The fill is a pixel of the bitmap's own type. Bitmaps
    // of single bits give a warning.
    void drawPixel( int32 xA, int32 yA, uint32 fillA );
    void drawLine( int32 x1A, int32 y1A, int32 x2A, int32 y2A, uint32 fillA );
    void drawRect( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA );
    void fillRect( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA );
    void drawOval( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA );
    void fillOval( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA );
    void move( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, int32 deltaXA, int32 deltaYA );

    // Stretches a rectangle of another bitmap over one of this: by its nearest pixels, converted to this type, or
    // blended. What lies outside its bitmap is cut off both rectangles first.
    void drawBitmap( int32 xA, int32 yA, int32 widthA, int32 heightA, const egr_Bitmap& sourceA, int32 srcXA,
                     int32 srcYA, int32 srcWidthA, int32 srcHeightA );
    void drawBitmapSmooth( int32 xA, int32 yA, int32 widthA, int32 heightA, const egr_Bitmap& sourceA, int32 srcXA,
                           int32 srcYA, int32 srcWidthA, int32 srcHeightA );

    // The stream's io type chooses between the object's own forms and the picture files: BMP, PGM, PPM and TIFF.
    virtual esm_OutStream& write( esm_OutStream& outA ) const;
    virtual esm_InStream& read( esm_InStream& inA );
    // Picture files on streams of any type. Neither LZW compression nor JPEG is there yet: they are refused.
    esm_OutStream& writeTiff( esm_OutStream& outA, bool lzwCmprA ) const;
    esm_OutStream& writeJpg( esm_OutStream& outA, int32 qualityA ) const;

protected:
    void fields( class ebs_Fields& f );

private:
    bool canDraw( const char* functionA, const char* verbA = "drawing" ) const;
    void drawSpan( int64 firstA, int64 lastA, int64 yA, uint32 fillA );
    void drawOval( int32 xMinA, int32 yMinA, int32 widthA, int32 heightA, uint32 fillA, bool isFilledA );

    struct Layout
    {
        int32 bytes() const { return bytesPerRow * height; }
        int32 width = 0;
        int32 height = 0;
        egr_PixelType pixelType = egr_LONG_RGB;
        int32 alignmentExponent = 2;
        int32 bytesPerRow = 0;
        int32 bitsPerPixel = 0;
    };
    static Layout layout( egr_PixelType pixelTypeA, int32 widthA, int32 heightA, int32 alignmentExponentA );

    Layout layoutE;
};
