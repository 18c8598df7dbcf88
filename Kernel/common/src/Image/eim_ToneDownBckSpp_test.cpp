/*
 * Checks the fading around margins, rectangles and polygons with grey levels that can be worked
 * out by hand, and with pseudo-random polygons for which only bounds are known. Float images are
 * used so that no fraction is lost. The last test also covers refused factors and a stream that
 * holds another class.
 */
#include "eim_ToneDownBckSpp.h"

#include "eim_FloatImage.h"
#include "eim_lib.h"
#include "eim_testing.h"
#include "ets_FloatPolygon.h"

using namespace eim_testing;
using ebs_testing::arrOf;
using ebs_testing::raised;
using testing::HasSubstr;

using eim_ToneDownBckSppTest = ebs_testing::Library<eim_init>;

TEST_F( eim_ToneDownBckSppTest, FadeMargins )
{
    const eim_ToneDownBckSpp suppression;
    auto image = imageOf<eim_FloatImage>(
        5, { 0, 0, 0, 0, 0, 0, 10, 10, 10, 0, 0, 10, 10, 10, 0, 0, 10, 10, 10, 0, 0, 0, 0, 0, 0 } );
    const eim_FloatImage before = image;
    suppression.suppress( image, 1 ); // the ring is found at distance 1
    // The ring has the mean 10, and the corner keeps 0.8 of its 0: 0.2 * 10 = 2.
    EXPECT_FLOAT_EQ( image[0], 2 );
    EXPECT_FLOAT_EQ( image[6], 10 );

    // A wider margin is cut to half the image, where no ring is left and the whole image gives the grey level.
    suppression.suppress( before, 100, image );
    // Nine pixels of 10 among 25 give 3.6. The margin becomes 2, so the corner lies one step
    // beyond the border and has the weight 0.8^2.
    EXPECT_FLOAT_EQ( image[0], 3.6f * ( 1 - 0.64f ) );
    EXPECT_EQ( image[12], 10 );

    // The fade starts at the rectangle from 2 to 3, two steps from the corner, which gives 0.8^3 =
    // 0.512.
    suppression.suppress( before, ets_IntRect( 1, 1, 4, 4 ), 1, image );
    EXPECT_FLOAT_EQ( image[0], 10 * ( 1 - 0.512f ) );
    EXPECT_EQ( image[12], 10 );
}

// Convex polygons around a point, some of whose corners lie outside the image.
TEST_F( eim_ToneDownBckSppTest, FadeWhatLiesOutsideAPolygon )
{
    const eim_ToneDownBckSpp suppression;
    // A fixed start makes a failing trial repeatable.
    uint32 random = 1;
    for( int32 trial = 0; trial < 100; ++trial )
    {
        const int32 corners = 3 + trial % 6;
        ets_IntPolygon polygon, reversed;
        for( int32 i = 0; i < corners; ++i )
        {
            random = random * 1664525 + 1013904223;
            // The random share stays below one half, so the angles keep increasing and the corners
            // stay in order around the centre.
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
        for( int32 y = 0; y < 40; ++y )
            for( int32 x = 0; x < 50; ++x )
                if( region.inside( x, y ) )
                    white.row( y )[x] = 200;
        suppression.suppress( white, polygon, image );
        suppression.suppress( white, reversed, same );
        // The direction in which the corners are listed must not matter.
        EXPECT_TRUE( same == image );
        int32 wrong = 0;
        // Pixels inside must keep 200 exactly; those outside start at 100 and move towards a mean
        // between 100 and 200.
        for( int32 i = 0; i < white.size(); ++i )
            wrong += white[i] == 200 ? image[i] != 200 : image[i] < 100 || image[i] > 200;
        EXPECT_EQ( wrong, 0 ) << trial;
    }
}

TEST_F( eim_ToneDownBckSppTest, FadeByTheDistanceFromThePolygon )
{
    const auto polygon = arrOf<ets_IntPolygon>( { { 10, 10 }, { 20, 10 }, { 20, 20 }, { 10, 20 } } );
    eim_FloatImage image;
    image.size( 31, 31 );
    image.fill( 100 );
    eim_ToneDownBckSpp suppression;
    ebs_testing::read( suppression, "eim_ToneDownBckSpp 1.00 tone decrease factor per pixel = 0.5\n"
                                    "pixel average type = PixelAvgNodes\n" );
    // With PixelAvgNodes the grey level comes from the corners themselves. At 0 it leaves 100 *
    // 0.5^distance outside.
    for( const ets_Int2DVec& corner : polygon )
        image.row( corner.y )[corner.x] = 0;
    suppression.suppress( image, polygon );
    EXPECT_FLOAT_EQ( image.row( 15 )[9], 50 );
    EXPECT_FLOAT_EQ( image.row( 15 )[23], 12.5f );
    // Two columns and three rows outside: the farther edge decides, so this is 0.5^3.
    EXPECT_FLOAT_EQ( image.row( 7 )[8], 12.5f );
    EXPECT_FLOAT_EQ( image.row( 0 )[15], 100 / 1024.0f );
    EXPECT_FLOAT_EQ( image.row( 15 )[10], 100 );

    for( const double factor : { 0.0, 1.0, -0.5, std::nan( "" ) } )
        EXPECT_THAT( raised( [&] { suppression.toneDecFactor( factor ); } ), HasSubstr( "between 0 and 1" ) );
    EXPECT_THAT( raised( [&] { suppression.toneDecFactor(); } ), HasSubstr( "ert_NotImplementedError" ) );
    testing::internal::CaptureStderr();
    ebs_testing::read( suppression, "eim_ByteImage 1" ); // not meant for it
    EXPECT_THAT( testing::internal::GetCapturedStderr(), HasSubstr( "old format detected" ) );
}
