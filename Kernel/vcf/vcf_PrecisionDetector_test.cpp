/*
 * Runs the whole detector on drawn faces: upright and turned ones, the effect of its settings, and
 * the messages for damaged data. Detectors are read from text, in which single settings are
 * exchanged to make the cases; a result with act -1 means that no face was found. The settings
 * test changes one detector step by step, so its lines depend on their order.
 */
#include "vcf_PrecisionDetector.h"

#include "egp_SpatialGraph.h"
#include "vcf_lib.h"
#include "vcf_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vcf_testing;
using namespace vde_testing;
using testing::HasSubstr;
using vcf_PrecisionDetectorTest = Library<vcf_initLib>;

static vcf_PrecisionDetector detectorOf( const std::string& textA )
{
    vcf_PrecisionDetector detector;
    read( detector, textA );
    return detector;
}

// The first look has the same cascade with a lower threshold and steps over 3 pixels.
static const std::string coarse = with( faceCascade( "vcf_RectFeature", "1.5" ), "( 2400 )", "( -3000 )" );

TEST_F( vcf_PrecisionDetectorTest, FindsFacesUprightAndTurned )
{
    const std::string plain = precisionDetector( "", faceCascade( "vcf_RectFeature" ) );
    // The variants take different ways through the scan: without and with a first look, in small
    // parts, and with halving later or earlier. At exponent -1 even scale 1 is halved once.
    for( const std::string& text : { plain, precisionDetector( coarse, faceCascade( "vcf_RectFeature" ) ),
                                     with( plain, "split size = 65000", "split size = 30" ),
                                     with( plain, "downscale exp = 0", "downscale exp = 1" ),
                                     with( plain, "downscale exp = 0", "downscale exp = -1" ) } )
    {
        vcf_PrecisionDetector detector = detectorOf( text );
        // The roll range of the data leaves out 90 degrees. This search has already prepared the
        // channels, so the next setting must make init() run again.
        EXPECT_EQ( best( detector, tinted( facePicture( 160, 120, 50, 30, 48, 90 ) ) ).act, -1 );
        EXPECT_TRUE( detector.setRollRange( -180, 360 ) );
        for( const float roll : { 0, 90, -90, 180 } )
            expectFace( best( detector, tinted( facePicture( 160, 120, 50, 30, 48, roll ) ) ), 50, 30, 48, roll );
        // The region reaches past the picture, which is 160 wide, and is cut to it.
        expectFace( best( detector, tinted( facePicture( 160, 120, 50, 30, 60 ) ), { 40, 20, 500, 110 } ), 50, 30, 60,
                    0 );
    }
}

TEST_F( vcf_PrecisionDetectorTest, SettingsReachTheSearch )
{
    eim_ByteImage grey = facePicture( 220, 100, 20, 25, 48 );
    grey.copy( 110, 0, facePicture( 110, 100, 30, 25, 48 ) );
    const eim_SegmLCByteImage image = tinted( grey );
    vcf_PrecisionDetector detector = detectorOf( precisionDetector( coarse, faceCascade( "vcf_RectFeature" ) ) );
    vde_DetInfoArr infos;
    // The empty region means the whole picture, with faces at x 20 and 110 + 30 = 140.
    ASSERT_EQ( detector.process( image, {}, infos ), 2 );
    const int32 hits = std::min( infos[0].hit, infos[1].hit );
    EXPECT_TRUE( detector.setMaxObjects( 1 ) );
    EXPECT_EQ( detector.process( image, {}, infos ), 1 );
    EXPECT_GT( infos[0].act, 0 );
    EXPECT_TRUE( detector.setMaxObjects( 0 ) );
    // The scan ends at once, yet one result comes back, marked by its act.
    EXPECT_EQ( detector.process( image, {}, infos ), 1 );
    EXPECT_EQ( infos[0].act, -1 );
    detector.setMaxObjects( -1 );

    EXPECT_TRUE( detector.setSensitivity( float( 1 - hits ) ) );
    EXPECT_EQ( detector.process( image, {}, infos ), 2 );
    detector.setSensitivity( -1000 );
    EXPECT_EQ( best( detector, image ).act, -1 );
    detector.setSensitivity( 2 );
    // This lies inside the first face, which spans 20 to 68 across and 25 to 73 down, so the other
    // is left.
    EXPECT_TRUE( detector.addRegion( { 30, 30, 40, 40 } ) );
    ASSERT_EQ( detector.process( image, {}, infos ), 1 );
    expectFace( infos[0], 140, 25, 48, 0 );
    EXPECT_TRUE( detector.clearRegions() );
    EXPECT_EQ( detector.process( image, {}, infos ), 2 );
    // With a reference distance of 10 these are scales from 2.5 to 4, while a face of 48 pixels
    // needs about 2 for a patch of 24.
    EXPECT_TRUE( detector.setRange( 25, 40 ) );
    EXPECT_EQ( best( detector, image ).act, -1 );

    egp_SpatialGraph graph;
    EXPECT_TRUE( detector.createGraph( infos[0], graph ) );
    // The infos are still those from before setRange(). The node lies 8 patch pixels down at scale
    // 2, hence 25 + 16 = 41.
    EXPECT_NEAR( graph.node( 0 ).position.y, 25 + 2 * 8, 3 );
}

TEST_F( vcf_PrecisionDetectorTest, EndsInMessagesWhereDataAreDamaged )
{
    const std::string text = precisionDetector( "", faceCascade( "vcf_RectFeature" ) );
    const eim_SegmLCByteImage image = tinted( facePicture( 60, 50, 10, 10, 30 ) );
    const struct
    {
        const char *good, *bad, *message;
    } rows[] = { { "scale step = 1.1", "scale step = 1", "scale step" },
                 { "patch size = (24,24)", "patch size = (25,24)", "patch size mismatch" },
                 { "trans dev = 0.5", "trans dev = 0.4", "tolerates no translation" },
                 { "ref distance = 10", "ref distance = 0", "reference distance" },
                 { "split size = 65000", "split size = 0", "split size" },
                 { "border width = 4", "border width = -1", "border" },
                 { "min roll = -45", "min roll = 30", "no active channels" },
                 { "vcf_YUV0", "vcf_YRGB", "unhandled color format" } };
    // The wrong color format passes init() and fails later, when the first tile is made.
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { best( detectorOf( with( text, row.good, row.bad ) ), image ); } ),
                     HasSubstr( row.message ) );
    EXPECT_THAT(
        raised( [&] { best( detectorOf( text ), eim_ByteImage( 50, 50 ) ); } ),
        HasSubstr( "vcf_PrecisionDetector::process( const eim_Image& imageA, const ets_IntRect& regionA, "
                   "vde_DetInfoArr& infoArrA ) const:\nColor image required.\nInput image (eim_ByteImage) must "
                   "be eim_SegmLCByteImage" ) );
    eim_SegmLCByteImage coarseColor = image;
    coarseColor.log2SizeRatio( 1, UVSampleFast );
    EXPECT_THAT( raised( [&] { best( detectorOf( text ), coarseColor ); } ), HasSubstr( "log2SizeRatio != 0" ) );
    // 2 to this power is 0 as a float, so the scale asks for halving without end. 60 by 50 pixels
    // shrink to 1 by 1 in five steps, where the size check stops it.
    const std::string endless = with( text, "downscale exp = 0", "downscale exp = -2000000000" );
    EXPECT_EQ( best( detectorOf( endless ), image ).act, -1 );
}
