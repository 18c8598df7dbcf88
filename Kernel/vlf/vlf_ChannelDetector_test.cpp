/*
 * Checks the detector on drawn pictures whose faces have a known place, size and roll. Detectors
 * are read from texts, and a test gets its variant by replacing a piece of the text through
 * with(). Results are compared through expectFace() and best(), where an act of -1 means that
 * nothing was found. Errors are checked by the text of their messages.
 */
#include "vlf_ChannelDetector.h"

#include "egp_SpatialGraph.h"
#include "vlf_channelTesting.h"
#include "vlf_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vde_testing;
using namespace vlf_testing;
using testing::HasSubstr;
using vlf_ChannelDetectorTest = Library<exd_initLib>;

static const std::string face = faceCascade( "exd_Feature" );
static const std::string upright = "\"face\" : ( \"reference;\" )";
// Each instruction goes on from the channel before it, so the four stand at 0, 90, 180 and 270
// degrees. The space within the second one has to do no harm: faces at 90 degrees are expected all
// the same.
static const std::string allQuarters = "\"face\" : ( \"reference;\", \"ro ll 90;\", \"roll 90;\", \"roll 90;\" )";

static constexpr auto detectorOf = detectorFrom<vlf_ChannelDetector>;

// The text from which most tests start: one group with a single feature, thus no first look, and
// channels for all quarter turns.
static std::string plain()
{
    return channelDetector( "\"face\" = ( ebs_ObjectRef to " + face + " )", allQuarters );
}

TEST_F( vlf_ChannelDetectorTest, FindsFacesUprightAndTurned )
{
    // The tables of sums may hold all rows, just the 24 of a patch, or a number that is no
    // multiple of it. None of this may change the result.
    for( const char* const variant : { "section height = 0", "section height = 24", "section height = 31" } )
    {
        vlf_ChannelDetector detector = detectorOf( with( plain(), "section height = 0", variant ) );
        // A full circle, as otherwise only the upright channel would take part.
        detector.setRollRange( -180, 360 );
        vde_DetInfoArr infos;
        for( const float roll : { 0, 90, -90, 180 } )
            for( const float size : { 30, 75 } )
            {
                // Neighbouring places and scales hit the same face as well, so a count of 1 also
                // shows that the hits are merged.
                ASSERT_EQ( detector.process( facePicture( 160, 120, 50, 30, size, roll ), infos ), 1 ) << roll;
                expectFace( infos[0], 50, 30, size, roll );
            }
    }
}

TEST_F( vlf_ChannelDetectorTest, FindsFacesAnywhere )
{
    // The face of 16 pixels needs a scale of 16 / 24, about 0.67, which the usual smallest scale
    // of 1 would leave out.
    vlf_ChannelDetector detector = detectorOf( with( plain(), "scale = 1", "scale = 0.5" ) );
    expectFace( best( detector, facePicture( 40, 30, 20, 10, 16 ) ), 20, 10, 16, 0 );
    // This face begins at the left edge of the picture.
    expectFace( best( detector, facePicture( 80, 60, 0, 25, 34 ) ), 0, 25, 34, 0 );

    // The face covers x from 50 to 98 and y from 30 to 78. Regions that reach beyond the image are
    // cut to it, and the place found must still count from the corner of the image, not of the
    // region.
    const eim_ByteImage image = facePicture( 160, 120, 50, 30, 48 );
    expectFace( best( detector, image, { 40, 20, 500, 500 } ), 50, 30, 48, 0 );
    expectFace( best( detector, image, { -100, -100, 110, 90 } ), 50, 30, 48, 0 );
    expectFace( best( detector, image, { 110, 0, 40, 120 } ), 50, 30, 48, 0 ); // inside out, so the whole image
    // The first region lies beyond the width of 160. The second ends at x = 70, in the middle of
    // the face, and half a face must not be found.
    for( const ets_IntRect& outside : { ets_IntRect( 200, 10, 300, 50 ), { 0, 0, 70, 120 } } )
        EXPECT_EQ( best( detector, image, outside ).act, -1 );
}

TEST_F( vlf_ChannelDetectorTest, TellsRollsBetweenItsChannels )
{
    // Without refinement a face gets the roll of its channel, here 0, though it is turned by 8
    // degrees. With it the roll must be met exactly, which works only because 8 is among the five
    // angles that refineRoll() tries.
    const std::string refining = with( plain(), "refinement = false", "refinement = true" );
    for( const float roll : { -8, 8 } )
    {
        const eim_ByteImage image = facePicture( 160, 120, 50, 30, 60, roll );
        EXPECT_EQ( best( detectorOf( plain() ), image ).roll, 0 );
        EXPECT_EQ( best( detectorOf( refining ), image ).roll, roll );
        // The region begins at (30,10), while the refinement reads the whole image. This fails if
        // the place is not moved from the region to the image first.
        EXPECT_EQ( best( detectorOf( refining ), image, { 30, 10, 160, 120 } ).roll, roll ) << "in a region";
    }
}

TEST_F( vlf_ChannelDetectorTest, ChannelsFollowTheInstructions )
{
    const eim_ByteImage aside = facePicture( 100, 80, 30, 20, 36, 90 );
    vlf_ChannelDetector detector = detectorOf( plain() );
    EXPECT_EQ( best( detector, aside ).act, -1 ) << "rolls of 0 are searched until somebody asks for others";
    // From 60 to 90 degrees, which leaves only the second channel. Its gdx is 0 below because
    // channels are counted within the current plan, not by their instructions.
    EXPECT_TRUE( detector.setRollRange( 60, 30 ) );
    EXPECT_EQ( best( detector, aside ).gdx, 0 ) << "the only channel left";
    EXPECT_GT( best( detector, aside ).act, 0 );

    const std::string group = "\"face\" = ( ebs_ObjectRef to " + face + " )";
    // Takes errors from reading as well as from the first search, since both happen within
    // raised(). The blank image is enough, as the plan is made before any pixel is looked at.
    const auto message = []( const std::string& textA )
    { return raised( [&] { best( detectorOf( textA ), eim_ByteImage( 50, 50 ) ); } ); };
    EXPECT_THAT( message( channelDetector( group, "\"farce\" : ( \"reference;\" )" ) ),
                 HasSubstr( "void vlf_ChannelDetector::init() const:\ncould not find feature of name 'farce'" ) );
    EXPECT_THAT( message( channelDetector( group, "" ) ),
                 HasSubstr( "int32 vlf_ChannelDetector::process( const eim_ByteImage& imageA, const ets_IntRect& "
                            "regionA, vde_DetInfoArr& infoArrA ) const:\nno active channels" ) );
    EXPECT_THAT( message( channelDetector( "\"face\" = ( ebs_ObjectRef to ebs_IntObj 5 )", "" ) ),
                 HasSubstr( "read( esm_InStream& inA ):\ninvalid feature (ebs_IntObj)" ) );
    // With two features in a group the first is for the first look. The other group has only one,
    // so the channels could not be paired.
    const std::string twice = "\"two\" = ( ebs_ObjectRef to " + face + ", ebs_ObjectRef to " + face + " )";
    EXPECT_THAT( message( channelDetector( group + twice, upright + "\"two\" : ( \"reference;\" )" ) ),
                 HasSubstr( "numbers of prescan features and main features differ" ) );
}

TEST_F( vlf_ChannelDetectorTest, LooksCloselyWhereAFirstLookAccepts )
{
    // The first look steps over 5 pixels. Its only weak feature wants a light patch on the left.
    const std::string tolerant = with( halves( "-100" ), "trans dev = 1.5", "trans dev = 2.5" );
    // The same feature with its threshold raised from -100 to 8, so that it turns down the place
    // of the face. The main channel would accept it but is never asked.
    const std::string strict = with( tolerant, "( -100 )", "( 8 )" );
    const eim_ByteImage image = facePicture( 160, 120, 50, 30, 48 );
    for( const std::string& first : { tolerant, strict } )
    {
        const std::string group = "\"face\" = ( ebs_ObjectRef to " + first + ", ebs_ObjectRef to " + face + " )";
        const vde_DetInfo found = best( detectorOf( channelDetector( group, upright ) ), image );
        if( first == tolerant )
            expectFace( found, 50, 30, 48, 0 );
        else
            EXPECT_EQ( found.act, -1 );
        // Asks for more contrast than the picture has, so even the tolerant first look must pass
        // over the face.
        const std::string contrast =
            with( channelDetector( group, upright ), "min variance = 0", "min variance = 9000" );
        EXPECT_EQ( best( detectorOf( contrast ), image ).act, -1 );
    }
}

TEST_F( vlf_ChannelDetectorTest, SettingsReachTheSearch )
{
    const eim_ByteImage image = facePicture( 160, 120, 50, 30, 48 );
    vlf_ChannelDetector detector = detectorOf( plain() );
    // Counts the copies of features. As channels are made from copies, a count that stays 0 tells
    // that the old ones are still in use.
    exd_Feature::clones = 0;
    const int32 hits = best( detector, image ).hit;
    EXPECT_GT( hits, 3 );
    EXPECT_GT( exd_Feature::clones, 0 );
    // Fractions count as whole steps. With 10 hits, -9.6 asks for 10 more than the usual 1, thus
    // 11, and nothing is left. The next setting, -8.6, asks for 9 more, thus exactly 10, and the
    // face returns.
    EXPECT_TRUE( detector.setSensitivity( 0.4f - float( hits ) ) );
    EXPECT_EQ( best( detector, image ).act, -1 );
    EXPECT_TRUE( detector.setSensitivity( 1.4f - float( hits ) ) );
    EXPECT_EQ( best( detector, image ).hit, hits );
    exd_Feature::clones = 0;
    // Comes to the same whole step as 1.4 did, and the rolls are those of the start, so no channel
    // may be made again.
    detector.setSensitivity( 1.3f - float( hits ) );
    detector.setRollRange( 0, 0 );
    best( detector, image );
    EXPECT_EQ( exd_Feature::clones, 0 ) << "nothing has changed";
    detector.setSensitivity( 5 );
    EXPECT_EQ( best( detector, image ).hit, hits ) << "the channel has one stage, which stays";

    // The graph has no node 5, so the distance that gives the scale is unknown. The error comes
    // from the setter already, without a search.
    EXPECT_THAT(
        raised( [] { detectorOf( with( plain(), "ref id 2 = 1", "ref id 2 = 5" ) ).setRange( 10, 20 ); } ),
        HasSubstr( "void vlf_ChannelDetector::setRange( float minDistA, float maxDistA ):\nCould not determine "
                   "reference distance in reference graph" ) );
    detector.setSensitivity( 0 );
    // The limits are distances between the two landmarks, which are 20 pixels apart in this face,
    // as the nodes at x = 64 and 84 show below. Limits in the wrong order, 25 and 20, must work as
    // well.
    const struct
    {
        float min, max;
        bool isFound;
    } ranges[] = { { 10, 15, false }, { 15, 25, true }, { 25, 40, false }, { 25, 20, true }, { 0, 100, true } };
    for( const auto& range : ranges )
    {
        EXPECT_TRUE( detector.setScaleRange( range.min, range.max ) );
        EXPECT_EQ( best( detector, image ).act > 0, range.isFound ) << range.min << " " << range.max;
    }
    egp_SpatialGraph graph;
    ASSERT_TRUE( detector.createGraph( best( detector, image ), graph ) );
    EXPECT_NEAR( graph.node( 0 ).position.x, 64, 3 );
    EXPECT_NEAR( graph.node( 1 ).position.x, 84, 3 );
    EXPECT_NEAR( graph.node( 1 ).position.y, 46, 3 );
}

TEST_F( vlf_ChannelDetectorTest, ReadsOldData )
{
    std::string old = with( plain(), "1.03", "1.01" );
    // Version 1.01 knew neither of these tags. The refinement then keeps the value set in
    // vlf_ChannelSettings, which is true, and has to appear when the detector is written again.
    old = with( with( old, "section height = 0 ", "" ), "roll refinement = false ", "" );
    const std::string now = written( detectorOf( old ) );
    EXPECT_THAT( now, HasSubstr( "outlier center dev =     0.25\n" ) );
    EXPECT_THAT( now, HasSubstr( "roll refinement =        true\n" ) );
    EXPECT_THAT( now, HasSubstr( "\"ro ll 90;\"" ) );
}

TEST_F( vlf_ChannelDetectorTest, EndsInMessagesWhereDataAreDamaged )
{
    // Each row replaces a good piece of the text by a bad one and names a part of the message
    // expected.
    const struct
    {
        const char *good, *bad, *message;
    } rows[] = { { "scale step = 1.1", "scale step = 1", "scale step" },
                 { "scale step = 1.1", "scale step = 1.001", "scale step" },
                 { "patch size = (24,24)", "patch size = (0,24)", "patch size mismatch" },
                 { "patch size = (24,24)", "patch size = (24,23)", "patch size mismatch" },
                 { "trans dev = 0.5", "trans dev = 0.4", "tolerates no translation" },
                 { "min default scale = 1", "min default scale = 0", "smallest scale" },
                 { "border height = 4", "border height = 32", "borderHeightE >= 32" },
                 { "border width = 4", "border width = -1", "smaller than nothing" },
                 { "section height = 0", "section height = 23", "sectionHeightE (23) too low" },
                 { "pan map", "pan map = ebs_ObjectRef to ebs_IntObj 1", "vlf_AngleMap" } };
    for( const auto& row : rows )
    {
        // The words at the end are there for the last row to replace. Reading stands outside
        // raised(), so damaged values have to pass it and be refused by the search.
        const vlf_ChannelDetector detector = detectorOf( with( plain() + " pan map", row.good, row.bad ) );
        EXPECT_THAT( raised( [&] { best( detector, facePicture( 60, 50, 10, 10, 30 ) ); } ), HasSubstr( row.message ) );
        // A plan that was refused must not stay in the cache, or the second search would run with
        // it.
        EXPECT_THAT( raised( [&] { best( detector, facePicture( 60, 50, 10, 10, 30 ) ); } ), HasSubstr( row.message ) )
            << "the second time";
    }
}
