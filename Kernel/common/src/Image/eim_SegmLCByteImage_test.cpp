/*
 * Checks the picture made of a luminance and a chrominance plane against references that are easy
 * to compute. Most sources come from segmented(), whose chrominance pixels differ from their
 * neighbours, so a colour taken from the wrong place shows up. Tests of copying and mirroring
 * compare colours per luminance pixel, by uvAt() or after conversion to RGB, and so hold whatever
 * size ratio and offsets the result has. Resampling is checked with small planes worked out by
 * hand, and streams by reading back what was written or composed as text.
 */
#include "eim_SegmLCByteImage.h"

#include "eim_ColorModel.h"
#include "eim_lib.h"
#include "eim_Pixel.h"
#include "eim_RGBByteImage.h"
#include "eim_testing.h"

using namespace eim_testing;
using ebs_testing::raised;
using testing::ElementsAre;
using testing::HasSubstr;

using eim_SegmLCByteImageTest = ebs_testing::Library<eim_init>;

// A picture whose chrominance has the size of the luminance divided by 2^ratioA and differs everywhere. It may have
// more columns and rows than pixels need.
static eim_SegmLCByteImage segmented( int32 widthA, int32 heightA, int32 ratioA, int32 spareA = 0 )
{
    // Adding the mask rounds up, so that a last, partly used chrominance pixel exists: 21 columns
    // at ratio 1 need (21 + 1) >> 1 = 11.
    const int32 mask = ( 1 << ratioA ) - 1;
    const eim_ByteImagePtr y;
    const eim_UVByteImagePtr uv;
    *y = picture( widthA, heightA );
    uv->size( ( ( widthA + mask ) >> ratioA ) + spareA, ( ( heightA + mask ) >> ratioA ) + spareA );
    // Both bytes wrap, so a pair of values recurs only 256 entries later.
    for( int32 i = 0; i < uv->size(); ++i )
        uv->data()[i] = { uint8( i ), uint8( i * 7 ) };
    eim_SegmLCByteImage image;
    image.setPlanes( y, uv );
    return image;
}

TEST_F( eim_SegmLCByteImageTest, FitChrominanceToLuminance )
{
    // The ratio has to follow from the sizes alone. 321 columns are one more than ratio 1 needs
    // and are accepted; 5 x 4 gives 7, as 640 / 128 = 5 and 480 / 128 = 3.75, rounded up to 4. The
    // empty chrominance has to stay last, because the check after the loop reads the grey it
    // leaves behind.
    const struct
    {
        int32 width, height, ratio;
    } cases[] = { { 320, 240, 1 }, { 321, 240, 1 }, { 640, 480, 0 }, { 5, 4, 7 }, { 0, 0, 0 } };
    const eim_ByteImagePtr y;
    const eim_UVByteImagePtr uv;
    y->size( 640, 480 );
    eim_SegmLCByteImage image;
    for( const auto& row : cases )
    {
        uv->size( row.width, row.height );
        image.setPlanes( y, uv );
        EXPECT_EQ( image.log2SizeRatio(), row.ratio ) << row.width;
        EXPECT_EQ( image.yPlane(), y );
    }
    EXPECT_TRUE( image.uvAt( 639, 479 ) == ( ebs_UVByte{ 128, 128 } ) ); // there was none
    // One row short of the 240 that ratio 1 needs. This is refused, although the plane would be
    // large enough for ratio 2.
    uv->size( 320, 239 );
    EXPECT_THAT( raised( [&] { image.setPlanes( y, uv ); } ),
                 HasSubstr( "320 x 239 pixels does not cover a luminance of 640 x 480" ) );
    // One column fits at any ratio, so the height has to decide: 9 rows need (9 + 1) >> 1 = 5 at
    // ratio 1.
    y->size( 1, 9 );
    uv->size( 1, 5 );
    image.setPlanes( y, uv );
    EXPECT_EQ( image.log2SizeRatio(), 1 );
}

TEST_F( eim_SegmLCByteImageTest, KeepTheColorOfEachPixel )
{
    for( const int32 ratio : { 0, 1, 2, 3 } )
    {
        const eim_SegmLCByteImage source = segmented( 21, 18, ratio );
        // The end is exclusive, which makes 14 columns and 9 rows. The odd start falls inside a
        // chrominance pixel at each ratio above 0, so the copy can't begin at a chrominance border
        // and needs an offset.
        const ets_IntRect section( 3, 5, 17, 14 );
        eim_SegmLCByteImage part, full( picture( 30, 30 ) );
        part.copy( source, section );
        // Column 3 gives the offsets 0, 1, 3 and 3 for the ratios 0 to 3.
        EXPECT_EQ( part.uvOffsetX(), 3 & ( ( 1 << ratio ) - 1 ) );
        full.copy( 2, 1, source, section, UVSampleFast );
        eim_SegmLCByteImage fine = part;
        // Repetition keeps each colour exact; smooth weights would mix neighbours and break the
        // comparison below.
        fine.log2SizeRatio( 0, UVSampleFast );
        for( int32 y = 0; y < 9; ++y )
            for( int32 x = 0; x < 14; ++x )
            {
                const ebs_UVByte& expected = source.uvAt( x + 3, y + 5 );
                EXPECT_TRUE( part.uvAt( x, y ) == expected ) << ratio << " " << x << " " << y;
                EXPECT_TRUE( fine.uvAt( x, y ) == expected ) << ratio << " " << x << " " << y;
                EXPECT_TRUE( full.uvAt( x + 2, y + 1 ) == expected ) << ratio << " " << x << " " << y;
            }
        // The last pixel of the section: row 8 + 5 = 13 and column 13 + 3 = 16.
        EXPECT_EQ( part.yPlane()->row( 8 )[13], source.yPlane()->row( 13 )[16] );

        eim_RGBByteImage colors( source );
        EXPECT_TRUE( eim_isEqual( colors.row( 17 )[20],
                                  eim_yuvToRGB( source.yPlane()->row( 17 )[20], source.uvAt( 20, 17 ) ) ) );
    }
    eim_SegmLCByteImage image = segmented( 8, 8, 1 );
    // The columns of the image are 0 to 7, so a copy to column 8 has nowhere to go.
    EXPECT_THAT( raised( [&] { image.copy( 8, 0, image, image.rect(), UVSampleFast ); } ),
                 HasSubstr( "no section shared by destination and source rectangle" ) );
}

TEST_F( eim_SegmLCByteImageTest, MirrorColorsWithTheirPixels )
{
    for( const int32 ratio : { 0, 1, 2, 3 } )
    {
        eim_SegmLCByteImage part;
        part.copy( segmented( 21, 18, ratio ), { 3, 5, 17, 14 } );
        // Three layouts: an exact fit, a spare column and row that must not shift colours, and a
        // section with offsets. Even the exact fit needs an offset once mirrored: of 21 columns at
        // ratio 1 the last has a chrominance pixel to itself, so after mirroring the first one
        // must, which takes uvOffsetX 1.
        for( const eim_SegmLCByteImage& source : { segmented( 21, 18, ratio ), segmented( 21, 18, ratio, 1 ), part } )
            for( const auto mirror : { &eim_Image::mirrorX, &eim_Image::mirrorY } )
            {
                eim_SegmLCByteImage image = source, reread;
                // RGB has a colour for each pixel, so mirroring it involves no ratio or offset and
                // can serve as the reference.
                eim_RGBByteImage colors( source );
                ( image.*mirror )();
                ( colors.*mirror )();
                EXPECT_TRUE( eim_RGBByteImage( image ) == colors ) << ratio;
                // Done while the picture is mirrored, so that offsets other than zero pass through
                // the stream too.
                ebs_testing::read( reread, ebs_testing::written( image ) );
                EXPECT_TRUE( reread == image );
                ( image.*mirror )();
                EXPECT_TRUE( image == source );
            }
    }
}

TEST_F( eim_SegmLCByteImageTest, HalveAndDoublePlanes )
{
    eim_ByteImage half;
    eim_SegmLCByteImage::downsampleBy2( imageOf<eim_ByteImage>( 3, { 1, 2, 10, 4, 6, 21, 7, 8, 99 } ), half,
                                        UVSampleFast );
    // Means are cut, and blocks at the border use the pixels they have: 13 / 4 gives 3, 31 / 2
    // gives 15, 15 / 2 gives 7, and 99 stands alone.
    EXPECT_THAT( half, ElementsAre( 3, 15, 7, 99 ) );
    eim_ByteImage row = imageOf<eim_ByteImage>( 4, { 10, 20, 30, 40 } );
    eim_SegmLCByteImage::downsampleBy2( row, row, UVSampleSmooth );
    // Weights beyond the border are left out of the divisor too: (10 + 2 * 20 + 30) / 4 = 20, but
    // (30 + 2 * 40) / 3 = 36.67, cut to 36.
    EXPECT_THAT( row, ElementsAre( 20, 36 ) );
    auto uv = imageOf<eim_UVByteImage>( 2, { { 10, 1 }, { 30, 1 } } );
    eim_SegmLCByteImage::upsampleBy2( uv, uv, UVSampleSmooth );
    // The source pixels land on columns 1 and 3, column 2 is their mean, and column 0 repeats the
    // nearest. The only row is repeated.
    EXPECT_TRUE( uv ==
                 imageOf<eim_UVByteImage>(
                     4, { { 10, 1 }, { 10, 1 }, { 20, 1 }, { 30, 1 }, { 10, 1 }, { 10, 1 }, { 20, 1 }, { 30, 1 } } ) );
    // The smooth form above worked in place; the fast one demands another object.
    EXPECT_THAT( raised( [&] { eim_SegmLCByteImage::downsampleBy2( row, row, UVSampleFast ); } ),
                 HasSubstr( "dst and src image are identical" ) );
    EXPECT_THAT( raised( [&] { eim_SegmLCByteImage::upsampleBy2( uv, uv, eim_YuvSampleType( 3 ) ); } ),
                 HasSubstr( "undefined UV sample type" ) );

    eim_SegmLCByteImage image = segmented( 21, 18, 1 ), shifted, small;
    small.downsampleBy2( image, UVSampleFast );
    // Both planes round up, 21 to 11 and 11 to 6, and the ratio stays 1.
    EXPECT_EQ( small.width(), 11 );
    EXPECT_EQ( small.uvPlane()->width(), 6 );
    // 17 rows at offset 1 take (17 + 1 + 1) >> 1 = 9 rows of chrominance, which halve to 5.
    shifted.copy( image, { 1, 1, 21, 18 } );
    small.downsampleBy2( shifted, UVSampleSmooth );
    EXPECT_EQ( small.log2SizeRatio(), 1 );
    EXPECT_EQ( small.uvPlane()->height(), 5 );

    const eim_SegmLCByteImage before = image;
    image.log2SizeRatio( 3, UVSampleSmooth );
    EXPECT_EQ( image.uvPlane()->width(), 3 );
    // Doubling 3 columns twice would give 12, but 21 pixels at ratio 1 need 11, so the surplus
    // must go.
    image.log2SizeRatio( 1, UVSampleFast );
    EXPECT_EQ( image.uvPlane()->width(), before.uvPlane()->width() );
}

TEST_F( eim_SegmLCByteImageTest, RescaleWithCoarseChrominance )
{
    eim_SegmLCByteImage source = segmented( 40, 20, 1 ), image;
    // With a single colour, no choice of positions or weights may change it, even though the
    // section starts at an odd column.
    source.uvPlane()->fill( { 90, 170 } );
    EXPECT_EQ( image.rescale( source, { 1, 0, 38, 20 }, 9, 7 ).vecMax.x, 37 );
    // The chrominance ends up as large as the luminance, 9 * 7 pixels.
    EXPECT_EQ( image.uvPlane()->size(), 63 );
    for( const ebs_UVByte& uv : *image.uvPlane() )
        EXPECT_TRUE( uv == ( ebs_UVByte{ 90, 170 } ) );
    eim_ByteImage y;
    y.rescale( *source.yPlane(), { 1, 0, 38, 20 }, 9, 7 );
    EXPECT_TRUE( *image.yPlane() == y );

    // Positions are as exact as those of colours, not of grey pictures.
    image.rescale( imageOf<eim_ByteImage>( 5, { 0, 6, 12, 18, 24 } ), 3, 1 );
    // The step is 5 / 3 columns, so columns 0, 1.67 and 3.33 of a ramp rising by 6 give 0, 10 and
    // 20.
    EXPECT_THAT( *image.yPlane(), testing::ElementsAre( 0, 10, 20 ) );
}

TEST_F( eim_SegmLCByteImageTest, SampleBothPlanesDown )
{
    const eim_SegmLCByteImage source = segmented( 13, 5, 0 );
    eim_SegmLCByteImage half, image = source;
    eim_SegmLCByteImage::sampleWidthDownBy2( source, half );
    EXPECT_EQ( half.width(), 6 );
    // Halves are rounded up here, 2.5 to 3 and 17.5 to 18, whereas downsampleBy2() cuts them.
    EXPECT_TRUE( half.uvAt( 1, 0 ) == ( ebs_UVByte{ 3, 18 } ) ); // of 2, 14 and 3, 21
    // 13 columns become 6 with one left out, then 3; 5 rows become 2 with one left out, then 1.
    EXPECT_EQ( image.sampleWidthDown( 3 ), 1 );
    EXPECT_EQ( image.sampleHeightDown( 1 ), 1 );
    EXPECT_EQ( image.width() * 10 + image.height(), 31 );
    eim_ByteImage y;
    y.rescale( *source.yPlane(), 3, 1 );
    EXPECT_TRUE( *image.yPlane() == y );
    // The expected text starts at "Down" so that it fits the messages of both methods.
    for( const auto step : { &eim_SegmLCByteImage::sampleWidthDown, &eim_SegmLCByteImage::sampleHeightDown } )
        EXPECT_THAT( raised( [&] { ( segmented( 8, 8, 1 ).*step )( 2 ); } ),
                     HasSubstr( "Down( int32 ): uvOffsets and logSizeRatio must be zero\n" ) );
}

TEST_F( eim_SegmLCByteImageTest, ReadDataWithoutARatio )
{
    eim_SegmLCByteImage image;
    const std::string planes[] = { ebs_testing::written( picture( 5, 4 ) ),
                                   ebs_testing::written( imageOf<eim_UVByteImage>( 2, { {}, {}, {}, {} } ) ) };
    ebs_testing::read( image, "eim_SegmLCByteImage 1.00 luminance image (y):\n" + planes[0] +
                                  "chrominance image (uv):\n" + planes[1] );
    // Version 1.00 stores no ratio, so it is derived: 5 columns need 3 at ratio 1, but only 2 at
    // ratio 2.
    EXPECT_EQ( image.log2SizeRatio(), 2 );
    // Here the stream states ratio 1 itself, for which 2 columns are too few.
    EXPECT_THAT( raised(
                     [&]
                     {
                         ebs_testing::read( image, "eim_SegmLCByteImage 1.01 luminance image (y):\n" + planes[0] +
                                                       "log2SizeRatio = 1 uvOffsetX = 0 uvOffsetY = 0\n"
                                                       "chrominance image (uv):\n" +
                                                       planes[1] );
                     } ),
                 HasSubstr( "the chrominance does not cover the luminance" ) );
}

TEST_F( eim_SegmLCByteImageTest, GoToPictureFilesAndBack )
{
    const eim_ByteImage gray = picture( 7, 5 );
    eim_RGBByteImage colors( gray );
    // Red drives v to 255, while grey has 128, so a lost colour is easy to tell.
    colors[3] = { 255, 0, 0 };
    const eim_SegmLCByteImage planes( colors );
    for( const esm_IOType ioType : { esm_IO_BMP, esm_IO_TIFF, esm_IO_PGM, esm_IO_PPM } )
    {
        const auto reread = [ioType]( const eim_Image& image, auto&& copy )
        {
            const std::string file = ebs_testing::written( image, ioType );
            esm_InMemStream in( file.data(), int64( file.size() ), ioType );
            copy.read( in );
            return copy;
        };
        EXPECT_TRUE( reread( gray, eim_ByteImage() ) == gray ) << ioType;
        const bool hasColor = ioType != esm_IO_PGM;
        // PGM holds grey only, so the expected picture is the coloured one reduced to grey and
        // expanded again.
        EXPECT_TRUE( reread( colors, eim_RGBByteImage() ) ==
                     ( hasColor ? colors : eim_RGBByteImage( eim_ByteImage( colors ) ) ) );
        EXPECT_EQ( reread( planes, eim_SegmLCByteImage() ).uvAt( 3, 0 ).v, hasColor ? 255 : 128 ) << ioType;
    }
}
