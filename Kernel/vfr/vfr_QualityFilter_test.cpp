/*
 * Checks vfr_QualityFilter on made-up pictures whose spectrum, contrast and bright pixels can be
 * worked out by hand. waves() makes the picture, filterOf() reads a filter from its text, and
 * run() puts picture and graph on the carrier and sends it through the filter. The carrier lasts
 * for a whole test, so what is set on it for one run, such as a bounding box, still holds for the
 * next.
 */
#include "vfr_QualityFilter.h"

#include "egp_testing.h"
#include "ets_FloatRect.h"
#include "vfr_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{

// A face that fills the picture, and is normalised to the same size.
class vfr_QualityFilterTest : public Library<vfr_initLib>
{
protected:
    static constexpr int32 width = 64;

    vfr_QualityFilterTest() { carrier.setApproved( true ); }

    // One wave of four columns and one of two. Their spectra are their amplitudes at 16 and 32.
    static eim_ByteImage waves( int32 amplitude4A, int32 amplitude2A )
    {
        // The amplitudes may add up to 127 at most, or the grey values leave the range of uint8.
        eim_ByteImage image( width, width );
        const int32 columns[] = { 128 + amplitude4A + amplitude2A, 128 - amplitude2A, 128 - amplitude4A + amplitude2A,
                                  128 - amplitude2A };
        for( int32 y = 0; y < width; ++y )
            for( int32 x = 0; x < width; ++x )
                image.row( y )[x] = uint8( columns[x % 4] );
        return image;
    }
    vfr_QualityFilter filterOf( const char* moreA = "false" ) const
    {
        vfr_QualityFilter filter;
        // The reference graph is the very graph that run() puts on the carrier. With a scale
        // factor of 1 and a work width of 64 the normalised face therefore equals the picture.
        read( filter,
              "vfr_QualityFilter epi_Module version = 2.01 module id = 0 process approved only = true 1.00 ref "
              "graph = " +
                  written( graph ) +
                  " scale factor = 1 work width = 64 low frequency band = 0 middle frequency band = 10 high "
                  "frequency band = 30 saturation range = 10 feature node on/off = ebs_IntArr size = 5 ( 0, 0, "
                  "0, 0, 1 ) saturation intensity threshold = 200 saturation area threshold = 20 output further "
                  "info = " +
                  moreA );
        return filter;
    }
    void run( vfr_QualityFilter& filterA, const eim_ByteImage& imageA )
    {
        carrier.set( epi_MAIN_BYTE_IMAGE, imageA );
        carrier.set( epi_MAIN_SPATIAL_GRAPH, graph );
        carrier >> filterA;
    }

    // The first four nodes lie one pixel outside of the picture, so that the face takes in its
    // border too. Only the fifth, in the middle, is switched on as a feature node.
    const egp_SpatialGraph graph = egp_testing::graphAt(
        { { -1, -1, 0 }, { width, -1, 0 }, { width, width, 0 }, { -1, width, 0 }, { 32, 32, 0 } } );
    epi_CommonDCR carrier;
};

} // namespace

TEST_F( vfr_QualityFilterTest, MeasuresSharpnessForTheContrast )
{
    vfr_QualityFilter filter = filterOf();
    run( filter, waves( 60, 20 ) ); // columns of 208, 108, 88, 108
    EXPECT_TRUE( filter.workImage() == waves( 60, 20 ) );
    EXPECT_EQ( filter.histogram()[108], width * width / 2 );
    EXPECT_EQ( filter.minimum(), 88 );
    EXPECT_EQ( filter.maximum(), 208 );
    EXPECT_EQ( filter.rangeBits(), 7 );
    EXPECT_EQ( filter.greyLevelBits(), 2 );
    // Around the node at 32 lie the columns 31 to 33, of 108, 208 and 108, which add up to 424.
    EXPECT_NEAR( filter.featureMean(), 424 / 3.0, 1e-3 );
    const double variance = ( 2 * 108 * 108 + 208 * 208 ) / 3.0 - 424 * 424 / 9.0;
    EXPECT_NEAR( filter.featureVariance(), variance / 49, 1e-3 );
    // With bands from 10 and from 30, the wave at 16 is a middle frequency and the one at 32 a
    // high one: 60 / 20 = 3.
    EXPECT_NEAR( filter.frequencyRatio(), 3, 1e-3 );
    EXPECT_NEAR( filter.quality(), 300 / ( variance / 49 ), 1e-2 );
    EXPECT_TRUE( filter.saturated() ); // a quarter of the face is as bright as it gets
    EXPECT_EQ( filter.mask().size(), 0 );

    vfr_QualityFilter copy;
    copy = filter;
    run( copy, waves( 60, 20 ) );
    EXPECT_EQ( copy.quality(), filter.quality() );

    // An even picture has no waves and no contrast. Both results must be 0, not a division by zero
    // or what the last run left.
    run( filter, waves( 0, 0 ) );
    EXPECT_EQ( filter.quality(), 0 );
    EXPECT_EQ( filter.frequencyRatio(), 0 );
}

TEST_F( vfr_QualityFilterTest, TellsWhereAFaceIsOverexposed )
{
    eim_ByteImage image = waves( 8, 4 );
    for( int32 y = 30; y < 35; ++y )
        std::fill_n( image.row( y ) + 30, 5, 255 );
    // The box ends at 32.5, within the bright patch of columns 30 to 34. The mask leaves out only
    // columns 30 to 32 in five rows, 15 pixels, while all 25 count as saturated.
    carrier.set<ets_FloatRect>( epi_TOOLKIT_BOUNDING_BOX ) = ets_FloatRect( -5, 0, 32.5f, 1e9f );
    vfr_QualityFilter filter = filterOf( "true" );
    run( filter, image );
    EXPECT_TRUE( filter.saturated() );
    EXPECT_EQ( filter.saturatedPixels(), 25 );
    EXPECT_THAT( filter.nodeFlags(), ElementsAre( 1, 1, 1, 1, 0 ) );
    EXPECT_EQ( std::count( filter.mask().begin(), filter.mask().end(), 0 ), 15 );
    EXPECT_EQ( filter.mask().row( 30 )[32], 0 );
    EXPECT_NEAR( filter.outputGraph().node( 4 ).position.x, 32, 1e-3 );

    // The patch is as large as before and still the brightest part, but 200 does not exceed the
    // intensity threshold of 200.
    for( int32 y = 30; y < 35; ++y )
        std::fill_n( image.row( y ) + 30, 5, 200 );
    run( filter, image );
    EXPECT_FALSE( filter.saturated() );
    EXPECT_THAT( filter.nodeFlags(), ElementsAre( 1, 1, 1, 1, 1 ) );
    EXPECT_EQ( std::count( filter.mask().begin(), filter.mask().end(), 1 ), width * width );
}

TEST_F( vfr_QualityFilterTest, AFaceOutsideOfThePictureHasNoQuality )
{
    vfr_QualityFilter filter = filterOf();
    carrier.set( epi_MAIN_BYTE_IMAGE, waves( 60, 20 ) );
    // The second place is beyond the range of int32.
    for( const float place : { 1000.0f, -3e9f } )
    {
        egp_SpatialGraph face = graph;
        face.translate( { place, place, 0 } );
        carrier.set( epi_MAIN_SPATIAL_GRAPH, face );
        carrier >> filter;
        EXPECT_EQ( filter.quality(), 0 );
        EXPECT_EQ( filter.frequencyRatio(), 0 );
    }
    // Set directly, since run() would put the usual graph back.
    carrier.set( epi_MAIN_SPATIAL_GRAPH, egp_SpatialGraph() );
    carrier >> filter;
    EXPECT_EQ( filter.quality(), 0 );
    EXPECT_THAT( raised( [&] { run( filter, eim_ByteImage() ); } ), HasSubstr( "the image is empty" ) );
    vfr_QualityFilter empty;
    EXPECT_THAT( raised( [&] { run( empty, waves( 1, 1 ) ); } ), HasSubstr( "no object is referenced" ) );
}
