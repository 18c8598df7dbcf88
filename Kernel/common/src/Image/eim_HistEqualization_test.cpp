/*
 * Checks equalization by a whole image, a rectangle and a polygon on images of at most nine
 * pixels, with the exact bytes that integer division gives. Parts without size must give back the
 * source unchanged.
 */
#include "eim_HistEqualization.h"

#include "eim_lib.h"
#include "eim_testing.h"
#include "ets_FloatPolygon.h"

using namespace eim_testing;
using ebs_testing::arrOf;
using testing::ElementsAre;

using eim_HistEqualizationTest = ebs_testing::Library<eim_init>;

TEST_F( eim_HistEqualizationTest, EqualizeHistograms )
{
    const eim_HistEqualization equalization;
    eim_ByteImage image;
    equalization.process( imageOf<eim_ByteImage>( 2, { 0, 200 } ), image );
    EXPECT_THAT( image, ElementsAre( 127, 255 ) );
    EXPECT_THAT( equalization.process( imageOf<eim_ByteImage>( 2, { 9, 9 } ) ).object<eim_ByteImage>(),
                 ElementsAre( 255, 255 ) );

    // Nine pixels in a square, of which the rectangle form leaves out the last column and row.
    const auto source = imageOf<eim_ByteImage>( 3, { 1, 2, 90, 3, 4, 90, 90, 90, 90 } );
    // Only 1, 2, 3 and 4 are counted, so they map to 255 * 1 / 4 = 63, 127, 191 and 255. The
    // uncounted 90 lies above them all and gets 255 too.
    equalization.process( source, { 0, 0, 3, 3 }, image );
    EXPECT_THAT( image, ElementsAre( 63, 127, 255, 191, 255, 255, 255, 255, 255 ) );
    // One without width, one to the right of the image and one above it.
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
        equalization.process( source, polygon, image );
        // The one counted pixel is the first, with value 1. No value in the source is smaller, so
        // all map to 255.
        EXPECT_THAT( image,
                     ElementsAre( 255, 255, 255, 255, 255, 255, 255, 255, 255 ) ); // one pixel within its corners
    }
    // Two corners enclose no area.
    equalization.process( source, arrOf<ets_FloatPolygon>( { { 0, 0 }, { 5, 5 } } ), image );
    EXPECT_TRUE( image == source );
}
