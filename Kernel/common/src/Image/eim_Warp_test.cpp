/*
 * Checks the warps against a plain reading of the picture in doubles, against single values worked
 * out by hand, and against a picture that was halved beforehand. The helper showing turns a source
 * position and a step into the map that the filters expect, so that a test can name what the first
 * pixel has to show. Passing one image as source and result covers the way through the buffer.
 */
#include "eim_lib.h"
#include "eim_Scaling.h"
#include "eim_testing.h"
#include "eim_Warp.h"

using namespace eim_testing;
using ebs_testing::raised;
using testing::Each;
using testing::HasSubstr;

using eim_WarpTest = ebs_testing::Library<eim_init>;

static const ets_Float2DAlt identity( {}, { 1, 0, 0, 1 } );

// The map under which the first pixel of the result shows a position of the source, and the next ones steps from there.
static ets_Float2DAlt showing( float xA, float yA, float stepA = 1 )
{
    // The filters invert what they are given, so the wanted map back is inverted here first.
    return ets_Float2DAlt( { xA, yA }, { stepA, 0, 0, stepA } ).invert();
}

// The image between its pixels, with its border going on outside.
static double valueAt( const eim_ByteImage& imageA, double xA, double yA )
{
    const double x = std::clamp( xA, 0.0, imageA.width() - 1.0 ), y = std::clamp( yA, 0.0, imageA.height() - 1.0 );
    const int32 left = int32( x ), top = int32( y );
    // On the last pixel both neighbours are the same, which keeps the reads inside.
    const int32 right = std::min( left + 1, imageA.width() - 1 ), bottom = std::min( top + 1, imageA.height() - 1 );
    const double fx = x - left, fy = y - top;
    return ( imageA.row( top )[left] * ( 1 - fx ) + imageA.row( top )[right] * fx ) * ( 1 - fy ) +
           ( imageA.row( bottom )[left] * ( 1 - fx ) + imageA.row( bottom )[right] * fx ) * fy;
}

TEST_F( eim_WarpTest, InterpolatesInsideAndBeyondTheBorder )
{
    // In turn: at rest, turned, mirrored and enlarged, sheared, and moved so far that all 300
    // columns lie left of the source.
    const ets_Float2DAlt maps[] = { identity,
                                    { { 20, -7 }, { 0.9f, 0.3f, -0.3f, 0.9f } },
                                    { { 300, 200 }, { -3, 0.1f, 0.2f, -2 } },
                                    { { -40, 3 }, { 1, 2, 0, 1 } },
                                    { { 1000, 0 }, { 1, 0, 0, 1 } } };
    ebs_ByteArr buf;
    // Sides of 1 have no pixel with a right or lower neighbour, so there each value comes by the
    // border way.
    for( const eim_ByteImage& source : { picture( 90, 70 ), picture( 1, 5 ), picture( 6, 1 ), picture( 2, 2 ) } )
        for( const ets_Float2DAlt& map : maps )
        {
            eim_ByteImage image;
            eim_filterWarpInterpolation( image, source, map, 300, 80, buf, 0 );
            ets_Float2DAlt inverse = map;
            inverse.invert();
            int32 wrong = 0;
            for( int32 y = 0; y < 80; ++y )
                for( int32 x = 0; x < 300; ++x )
                {
                    const ets_Float2DVec at = inverse.apply( { float( x ), float( y ) } );
                    // Half of 1/65536 lost per step is 0.0023 pixels after 300 columns, or 0.6
                    // between neighbours 255 apart.
                    wrong += std::abs( image.row( y )[x] - valueAt( source, at.x, at.y ) ) > 2.5; // steps are rounded
                }
            EXPECT_EQ( wrong, 0 ) << source.width() << " " << map.vec.x;

            // With threshold 0 nothing is halved, so this call has to copy the source first.
            eim_ByteImage itself = source;
            eim_filterWarp( itself, itself, map, 300, 80, buf, 0, true );
            EXPECT_TRUE( itself == image );
        }
}

TEST_F( eim_WarpTest, IsExactOnPixelsAndAlongTheBorder )
{
    const eim_ByteImage source = picture( 50, 40 );
    eim_ByteImage image;
    // A step equal to the threshold is not halved.
    for( const float threshold : { 0.0f, 1.0f } )
    {
        eim_filterWarp( image, source, identity, 50, 40, threshold, true );
        EXPECT_TRUE( image == source );
    }
    // Left of the picture only the rows are blended, here with weight 32768, and a half rounds up.
    eim_filterWarp( image, source, showing( -5.25f, 1.5f ), 1, 1, 0, true );
    EXPECT_EQ( image[0], ( source.row( 1 )[0] + source.row( 2 )[0] + 1 ) / 2 );
    eim_filterWarp( image, source, showing( -5, -5 ), 1, 1, 0, true );
    EXPECT_EQ( image[0], source[0] );

    const struct
    {
        float position;
        int32 index;
    } cases[] = { { 2.5f, 3 }, { 2.4999f, 2 }, { -0.5f, 0 }, { 80, 49 } };
    for( const auto& row : cases )
    {
        eim_filterWarp( image, source, showing( row.position, 7 ), 1, 1, 0, false );
        EXPECT_EQ( image[0], source.row( 7 )[row.index] ) << row.position;
    }
}

TEST_F( eim_WarpTest, HalvesWhatItShrinks )
{
    const eim_ByteImage source = picture( 64, 64 );
    // For a step of 40 the threshold asks for 6 halvings, the side of 64 allows 5, and the 42
    // pixels touched allow 4.
    const struct
    {
        float step, threshold;
        int32 halvings;
    } cases[] = {
        { 4, 2, 1 }, { 4, 1, 2 }, { 4, 0, 0 }, { 1.9f, 2, 0 }, { 40, 1, 4 } }; // of 42 pixels touched, two are left
    for( const auto& row : cases )
    {
        eim_ByteImage expected = source, image;
        for( int32 i = 0; i < row.halvings; ++i )
            eim_halve( expected );
        const int32 size = int32( 64 / row.step );
        // Threshold 0 keeps this call from halving again; the step is given in halved pixels
        // instead.
        eim_filterWarp( expected, expected, showing( 0, 0, row.step / float( 1 << row.halvings ) ), size, size, 0,
                        true );
        eim_filterWarp( image, source, showing( 0, 0, row.step ), size, size, row.threshold, true );
        EXPECT_TRUE( image == expected ) << row.step << " " << row.threshold;
    }
    eim_ByteImage small = picture( 3, 3 );
    eim_filterWarp( small, small, showing( 0, 0, 3 ), 1, 1, 1, true ); // too small to halve
    EXPECT_EQ( small[0], picture( 3, 3 )[0] );
}

TEST_F( eim_WarpTest, TreatsChrominanceByChannels )
{
    const eim_ByteImage u = picture( 40, 30 );
    eim_UVByteImage uv( 40, 30 );
    for( int32 i = 0; i < u.size(); ++i )
        uv[i] = { u[i], uint8( 255 - u[i] ) };
    for( const float step : { 0.7f, 3.3f } )
    {
        eim_ByteImage expected;
        eim_UVByteImage image;
        eim_filterWarp( expected, u, showing( -3, 2, step ), 20, 12, 2, true );
        eim_filterWarp( image, uv, showing( -3, 2, step ), 20, 12, 2, true );
        for( int32 i = 0; i < image.size(); ++i )
        {
            EXPECT_EQ( image[i].u, expected[i] );
            // Halves go up in both channels: 10.5 and 244.5 become 11 and 245, while 255 - 11 is
            // 244.
            EXPECT_NEAR( image[i].v, 255 - expected[i], 1 );
        }
    }
    EXPECT_THAT( raised( [&] { eim_filterWarp( uv, uv, identity, 1, 1, 0, false ); } ),
                 HasSubstr( "Pixel replication is not implemented for this image type. Use interpolation." ) );
}

TEST_F( eim_WarpTest, SurvivesExtremeMaps )
{
    eim_ByteImage image;
    // The determinant is 1 * 4 - 2 * 2 = 0, so there is no map back.
    eim_filterWarp( image, picture( 5, 5 ), ets_Float2DAlt( {}, { 1, 2, 2, 4 } ), 3, 2, 2, true );
    EXPECT_EQ( image.width(), 3 );
    EXPECT_THAT( image, Each( 0 ) );
    eim_filterWarp( image, eim_ByteImage(), identity, 3, 2, 2, true );
    EXPECT_THAT( image, Each( 0 ) );

    const eim_ByteImage source = picture( 20000, 2 );
    for( const bool interpolate : { true, false } ) // steps whose corners would wrap around into the picture
        for( const float step : { 1000.0f, 32000.0f, 1e9f, -1e9f } )
        {
            eim_filterWarp( image, source, showing( 0, 0, step ), 67, 66, 0, interpolate );
            // Column 66 at step 1000 is pixel 66000, past the border; in 32 bits it would wrap to
            // 464.
            EXPECT_EQ( image[66], source[step > 0 ? 19999 : 0] ) << step;
        }
    // The longest side allowed passes, one more raises, and the sides of the result are held to
    // the same limit.
    eim_filterWarp( image, eim_ByteImage( 32768, 1 ), identity, 1, 1, 0, true );
    EXPECT_THAT( raised( [&] { eim_filterWarp( image, eim_ByteImage( 32769, 1 ), identity, 1, 1, 0, true ); } ),
                 HasSubstr( "float scaleThresholdA ):\nsrcImageA.width() (32769) > 32768" ) );
    EXPECT_THAT( raised( [&] { eim_filterWarp( image, image, identity, 1, 40000, 0, false ); } ),
                 HasSubstr( "heightA (40000) > 32768" ) );
}
