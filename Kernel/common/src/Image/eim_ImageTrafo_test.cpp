/*
 * Checks relative rectangles, histogram equalization, separable convolution and the fading of what
 * surrounds a region, mostly on images small enough to work out by hand. The image tests run on a
 * fixture built from eim_init and make small sources with imageOf, which takes the width and then
 * the pixels. Several calls write into one result image in turn, so its former content must not
 * show in the next result.
 */
#include "eim_FloatImage.h"
#include "eim_HistEqualization.h"
#include "eim_lib.h"
#include "eim_relativeRect.h"
#include "eim_Sep2DConvolution.h"
#include "eim_testing.h"
#include "eim_ToneDownBckSpp.h"
#include "ets_FloatPolygon.h"

using namespace eim_testing;
using ebs_testing::arrOf;
using ebs_testing::raised;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

using eim_ImageTrafos = ebs_testing::Library<eim_init>;

TEST( eim_relativeRect, CountsFromEachEdge )
{
    const ets_IntRect region( 0, 0, 10, 10 );
    const auto corners = []( const auto& rect )
    {
        return std::vector<float>{ float( rect.vecMin.x ), float( rect.vecMin.y ), float( rect.vecMax.x ),
                                   float( rect.vecMax.y ) };
    };
    // A quarter of 10 is 2.5, and the result is as if 2 were taken off both ends: 0 + 2 = 2 and 10
    // - 2 = 8.
    EXPECT_THAT( corners( eim_relativeRect( region, { 0.25f, 0.25f, 0.75f, 0.75f } ) ), ElementsAre( 2, 2, 8, 8 ) );
    // Fractions below 0 and above 1 reach outside the region: its height is 20, so y runs from 4 -
    // 10 to 4 + 30.
    EXPECT_THAT( corners( eim_relativeRect( { 3, 4, 13, 24 }, { 0, -0.5f, 1, 1.5f } ) ), ElementsAre( 3, -6, 13, 34 ) );
    EXPECT_THAT( corners( eim_relativeFloatRect( { 2, 2, 4, 10 }, { 0, 0.25f, 1, 0.5f } ) ),
                 ElementsAre( 2, 4, 4, 6 ) );
}

TEST_F( eim_ImageTrafos, EqualizeHistograms )
{
    const eim_HistEqualization equalization;
    eim_ByteImage image;
    // A value becomes 255 times the share of pixels not above it, cut to a whole number: 0 has 1
    // of 2, which gives 127.
    equalization.process( imageOf<eim_ByteImage>( 2, { 0, 200 } ), image );
    EXPECT_THAT( image, ElementsAre( 127, 255 ) );
    EXPECT_THAT( equalization.process( imageOf<eim_ByteImage>( 2, { 9, 9 } ) ).object<eim_ByteImage>(),
                 ElementsAre( 255, 255 ) );

    // Nine pixels in a square, of which the rectangle form leaves out the last column and row.
    const auto source = imageOf<eim_ByteImage>( 3, { 1, 2, 90, 3, 4, 90, 90, 90, 90 } );
    // Only 1, 2, 3 and 4 are counted, but all nine pixels are mapped: 1 has a quarter of the count
    // and gives 63, while 90 lies above all counted values and gives 255.
    equalization.process( source, { 0, 0, 3, 3 }, image );
    EXPECT_THAT( image, ElementsAre( 63, 127, 255, 191, 255, 255, 255, 255, 255 ) );
    // An empty rectangle and two that lie wholly outside the image count no pixel, which must
    // leave the source unchanged.
    for( const ets_IntRect& nothing :
         { ets_IntRect( 1, 1, 1, 3 ), ets_IntRect( 5, 0, 9, 3 ), ets_IntRect( 0, -9, 3, -2 ) } )
    {
        equalization.process( source, nothing, image );
        EXPECT_TRUE( image == source );
    }

    // A polygon counts the same whichever way its corners run.
    for( const ets_FloatPolygon& polygon :
         { arrOf<ets_FloatPolygon>( { { -0.5f, -0.5f }, { 1.5f, -0.5f }, { 1.5f, 1.5f }, { -0.5f, 1.5f } } ),
           arrOf<ets_FloatPolygon>( { { -0.5f, 1.5f }, { 1.5f, 1.5f }, { 1.5f, -0.5f }, { -0.5f, -0.5f } } ) } )
    {
        // With only the 1 at the top left counted, no value of the source lies below it, so all of
        // them get the full 255.
        equalization.process( source, polygon, image );
        EXPECT_THAT( image,
                     ElementsAre( 255, 255, 255, 255, 255, 255, 255, 255, 255 ) ); // one pixel within its corners
    }
    // Two corners enclose no pixel, so the result is a plain copy again.
    equalization.process( source, arrOf<ets_FloatPolygon>( { { 0, 0 }, { 5, 5 } } ), image );
    EXPECT_TRUE( image == source );
}

TEST_F( eim_ImageTrafos, ConvolveRowsAndColumns )
{
    const auto convolved = []( const char* xKernel, const char* yKernel, const eim_FloatImage& image )
    {
        eim_Sep2DConvolution convolution;
        ebs_testing::read( convolution, std::string( "eim_Sep2DConvolution 1.00 x kernel = ets_FloatVec size = " ) +
                                            xKernel + " y kernel = ets_FloatVec size = " + yKernel );
        return convolution.process( image );
    };
    const auto image = imageOf<eim_FloatImage>( 4, { 4, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4 } );
    EXPECT_TRUE( convolved( "1 ( 1 )", "1 ( 1 )", image ) == static_cast<const ebs_Object&>( image ) );
    // Pixels beyond the border count as 0, so the first and last columns lose a quarter: 4 * 0.75
    // = 3.
    EXPECT_THAT( convolved( "3 ( 0.25, 0.5, 0.25 )", "1 ( 1 )", image ).object<eim_FloatImage>(),
                 ElementsAre( 3, 4, 4, 3, 3, 4, 4, 3, 3, 4, 4, 3 ) );
    // The first factor goes with the pixel above: the top row gets 1 * 0 - 1 * 4 = -4, the bottom
    // row 1 * 4 - 1 * 0 = 4.
    EXPECT_THAT( convolved( "1 ( 1 )", "3 ( 1, 0, -1 )", image ).object<eim_FloatImage>(),
                 ElementsAre( -4, -4, -4, -4, 0, 0, 0, 0, 4, 4, 4, 4 ) );
    // The kernel of 5 is longer than the rows of 4, and the result is 0 throughout instead of a
    // partial sum.
    EXPECT_THAT( convolved( "5 ( 1, 1, 1, 1, 1 )", "1 ( 1 )", image ).object<eim_FloatImage>(), Each( 0 ) );
    EXPECT_THAT( convolved( "2 ( 1, 1 )", "0 ( )", image ).object<eim_FloatImage>(), Each( 0 ) );

    eim_ByteImage bytes;
    EXPECT_THAT( raised( [&] { eim_Sep2DConvolution().process( bytes, bytes ); } ),
                 HasSubstr( "inImageA (eim_ByteImage) must be eim_FloatImage" ) );
}

TEST_F( eim_ImageTrafos, FadeMargins )
{
    const eim_ToneDownBckSpp suppression;
    auto image = imageOf<eim_FloatImage>(
        5, { 0, 0, 0, 0, 0, 0, 10, 10, 10, 0, 0, 10, 10, 10, 0, 0, 10, 10, 10, 0, 0, 0, 0, 0, 0 } );
    const eim_FloatImage before = image;
    suppression.suppress( image, 1 ); // the ring is found at distance 1
    // The corner was 0, so only the share of the ring's grey level 10 is left: 10 * ( 1 - 0.8 ) =
    // 2.
    EXPECT_FLOAT_EQ( image[0], 2 );
    EXPECT_FLOAT_EQ( image[6], 10 );

    // A wider margin is cut to half the image, where no ring is left and the whole image gives the grey level.
    suppression.suppress( before, 100, image );
    // Nine tens among 25 pixels have the mean 3.6, and 0.64 is 0.8 squared, for a corner two steps
    // from the centre.
    EXPECT_FLOAT_EQ( image[0], 3.6f * ( 1 - 0.64f ) );
    EXPECT_EQ( image[12], 10 );

    suppression.suppress( before, ets_IntRect( 1, 1, 4, 4 ), 1, image );
    EXPECT_FLOAT_EQ( image[0], 10 * ( 1 - 0.512f ) );
    EXPECT_EQ( image[12], 10 );
}

// Convex polygons around a point, some of whose corners lie outside the image.
TEST_F( eim_ImageTrafos, FadeWhatLiesOutsideAPolygon )
{
    const eim_ToneDownBckSpp suppression;
    // The fixed start and the wrapping unsigned arithmetic give the same polygons in each run.
    uint32 random = 1;
    for( int32 trial = 0; trial < 100; ++trial )
    {
        const int32 corners = 3 + trial % 6;
        ets_IntPolygon polygon, reversed;
        for( int32 i = 0; i < corners; ++i )
        {
            random = random * 1664525 + 1013904223;
            // The random part stays below half a step, since 65535 / 131072 < 0.5, so the corners
            // keep their order around the point.
            const double angle = 2 * M_PI * ( i + ( random >> 16 ) / 131072.0 ) / corners;
            const double radius = 5 + trial % 40;
            polygon.append( ets_Int2DVec( int32( 20 + trial % 11 + radius * std::cos( angle ) ),
                                          int32( 18 + radius * std::sin( angle ) ) ) );
        }
        for( int32 i = corners; i--; )
            reversed.append( polygon[i] );
        ets_FloatPolygon region;
        region.import( polygon );

        eim_FloatImage white, image, same;
        white.size( 50, 40 );
        white.fill( 100 );
        // With 200 inside and 100 outside, a grey level averaged from these pixels lies between
        // the two.
        for( int32 y = 0; y < 40; ++y )
            for( int32 x = 0; x < 50; ++x )
                if( region.inside( x, y ) )
                    white.row( y )[x] = 200;
        suppression.suppress( white, polygon, image );
        suppression.suppress( white, reversed, same );
        EXPECT_TRUE( same == image );
        int32 wrong = 0;
        // Inside pixels must stay at exactly 200, outside ones may only move within 100 to 200.
        // Counting the failures gives one message for a trial instead of one for each pixel.
        for( int32 i = 0; i < white.size(); ++i )
            wrong += white[i] == 200 ? image[i] != 200 : image[i] < 100 || image[i] > 200;
        EXPECT_EQ( wrong, 0 ) << trial;
    }
}

TEST_F( eim_ImageTrafos, FadeByTheDistanceFromThePolygon )
{
    const auto polygon = arrOf<ets_IntPolygon>( { { 10, 10 }, { 20, 10 }, { 20, 20 }, { 10, 20 } } );
    eim_FloatImage image;
    image.size( 31, 31 );
    image.fill( 100 );
    eim_ToneDownBckSpp suppression;
    // The grey level comes from the corners alone, which are set to 0 below, so a pixel at
    // distance d keeps 100 * 0.5^d.
    ebs_testing::read( suppression, "eim_ToneDownBckSpp 1.00 tone decrease factor per pixel = 0.5\n"
                                    "pixel average type = PixelAvgNodes\n" );
    for( const ets_Int2DVec& corner : polygon )
        image.row( corner.y )[corner.x] = 0;
    suppression.suppress( image, polygon );
    EXPECT_FLOAT_EQ( image.row( 15 )[9], 50 );
    EXPECT_FLOAT_EQ( image.row( 15 )[23], 12.5f );
    // Two columns and three rows away count as distance 3, the greater of the two: 100 / 8 = 12.5.
    EXPECT_FLOAT_EQ( image.row( 7 )[8], 12.5f );
    EXPECT_FLOAT_EQ( image.row( 0 )[15], 100 / 1024.0f );
    // A pixel on the edge itself belongs to the polygon and is not faded.
    EXPECT_FLOAT_EQ( image.row( 15 )[10], 100 );

    // Both limits are excluded, and NaN, which is neither below nor above them, has to be refused
    // as well.
    for( const double factor : { 0.0, 1.0, -0.5, std::nan( "" ) } )
        EXPECT_THAT( raised( [&] { suppression.toneDecFactor( factor ); } ), HasSubstr( "between 0 and 1" ) );
    EXPECT_THAT( raised( [&] { suppression.toneDecFactor(); } ), HasSubstr( "ert_NotImplementedError" ) );
    // Text of another class does not raise here but is reported on stderr, so the capture must
    // start before the read.
    testing::internal::CaptureStderr();
    ebs_testing::read( suppression, "eim_ByteImage 1" ); // not meant for it
    EXPECT_THAT( testing::internal::GetCapturedStderr(), HasSubstr( "old format detected" ) );
}
