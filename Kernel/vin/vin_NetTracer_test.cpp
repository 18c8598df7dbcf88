/*
 * Runs vin_NetTracer and vin_TracerSequence on tiny networks whose results can be worked out by
 * hand, and checks what they leave in the way point. netOf() makes a network from the results it
 * is to give, layerOf() makes a tracer from its settings, and evaluated() runs it on a picture and
 * hands back the changed way point. The first tests follow pixels into the network and its results
 * out of it. The later ones cover networks found by name, messages about unusable models, and
 * sequences, where activity, confidence and stage add up from tracer to tracer.
 */
#include "vin_NetTracer.h"

#include "egp_SpatialGraph.h"
#include "eim_testing.h"
#include "vin_ActLayers.h"
#include "vin_TracerSequence.h"
#include "vin_tracerTesting.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::HasSubstr;
using vin_testing::evaluated;
using vin_testing::greyPicture;
using vin_testing::layerOf;
using vin_testing::netOf;

using vin_NetTracerTest = ebs_testing::Library<vin_initLib>;

static vlf_WayPoint at( float xA, float yA )
{
    vlf_WayPoint wayPoint;
    wayPoint.reset( { xA, yA } );
    return wayPoint;
}

// A ramp makes a pixel's value tell its place: 20 + 3 x + 2 y is 20 + 3 u with u = x + 2 / 3 y.
// The two results then show where the first and the last pixel of the window came from. Tilt and
// pan merely carry them out.
TEST_F( vin_NetTracerTest, SeesWhatIsAroundTheWayPoint )
{
    const eim_ByteImage image =
        eim_testing::picture( 40, 30, []( int32 xA, int32 yA ) { return 20 + 3 * xA + 2 * yA; } );
    // Tells the first and the last of 4 x 2 pixels.
    const vin_FullLayer net = vin_testing::fullLayer( { 4, 2 }, { 2, 1 },
                                                      { vin_testing::imageOf( 4, { 1, 0, 0, 0, 0, 0, 0, 0 } ),
                                                        vin_testing::imageOf( 4, { 0, 0, 0, 0, 0, 0, 0, 1 } ) },
                                                      -7 );
    // Unwarped windows snap to whole pixels: 20.2 and 10.3 give the corner ( 18, 9 ), and scale
    // and roll have no effect. Warped at scale 2, pixel 0 of 4 comes from 20 + 2 * ( 0 - 2 ) = 16
    // and pixel 3 from 22. At x = 1 the window begins at -1, so its first pixel repeats column 0.
    // At 38.75 it would end beyond column 39, so it is interpolated from 36.75 on instead of
    // snapped.
    const struct
    {
        float x, y, lScale, roll;
        bool isWarped;
        float first, last; // places in x + 2 / 3 y
    } rows[] = { { 20.2f, 10.3f, 0.3f, 70, false, 18 + 6.0f, 21 + 20 / 3.0f },
                 { 20, 10, 0, 0, true, 18 + 6.0f, 21 + 20 / 3.0f },
                 { 20, 10, std::log10( 2.0f ), 0, true, 16 + 16 / 3.0f, 22 + 20 / 3.0f },
                 { 20, 10, 0, 90, true, 21 + 16 / 3.0f, 20 + 22 / 3.0f },
                 { 1, 10, 0, 0, false, 0 + 6.0f, 2 + 20 / 3.0f },
                 { 38.75f, 10, 0, 0, false, 36.75f + 6.0f, 39 + 20 / 3.0f } };
    for( const auto& row : rows )
        for( const ebs_ObjectRef& kind : { ebs_ObjectRef( net ), net.convertToInt8() } )
        {
            const auto tracer = layerOf<vin_NetTracer>(
                "net =", *kind.get(), "tilt index = 0 pan index = 1 warp input =", row.isWarped ? "true" : "false" );
            EXPECT_EQ( tracer.sampleSize().width, 4 );
            vlf_WayPoint wayPoint = at( row.x, row.y );
            wayPoint.lScale = row.lScale;
            wayPoint.roll = row.roll;
            wayPoint = evaluated( tracer, image, wayPoint );
            const bool isInt8 = kind.as<vin_Int8Net>();
            // One grey step as each kind of network sees it, with the factors of vin_fromGrey().
            // The bound of 1.1 steps leaves room for interpolated pixels, which are rounded to
            // whole grey values.
            const float unit = isInt8 ? 1 / 128.0f : 0.0078f;
            // A grey value less 128 is 20 + 3 u - 128 = 3 u - 108. In the first row u = 24 gives
            // -36, and pixel ( 18, 9 ) is indeed 92.
            EXPECT_NEAR( wayPoint.tilt, ( 3 * row.first - 108 ) * unit, 1.1f * unit ) << row.x << isInt8;
            EXPECT_NEAR( wayPoint.pan, ( 3 * row.last - 108 ) * unit, 1.1f * unit ) << row.x << isInt8;
        }
}

TEST_F( vin_NetTracerTest, AppliesResults )
{
    const auto trace = []( const char* settingsA, const std::vector<float>& resultsA )
    {
        // Scale and roll start at values other than 0, so that a result which replaces them can be
        // told from one that is added.
        vlf_WayPoint wayPoint = at( 5.5f, 5.5f );
        wayPoint.lScale = 1;
        wayPoint.roll = 10;
        return evaluated( layerOf<vin_NetTracer>( "net =", netOf( resultsA ), settingsA ), greyPicture(), wayPoint );
    };
    // With no index set the results are ignored, yet the stage counts as passed because nothing
    // rejected the place.
    vlf_WayPoint wayPoint = trace( "", { 1, 2 } );
    EXPECT_EQ( wayPoint.stage, 1 );
    EXPECT_EQ( wayPoint.pos, ets_Float2DVec( 5.5f, 5.5f ) );
    EXPECT_EQ( wayPoint.confidence, 0 );

    // The activity 2 is 1.5 above the threshold, which makes the confidence 1.5 + 1. The input is
    // not warped, so the scale and roll found replace those of the start.
    wayPoint = trace( "act index = 0 rej thr = 0.5 l scale index = 1 roll index = 2", { 2, 0.25f, -3 } );
    EXPECT_EQ( wayPoint.status, 0 );
    EXPECT_NEAR( wayPoint.activity, 2, 1e-5 );
    EXPECT_NEAR( wayPoint.confidence, 2.5f, 1e-5 );
    EXPECT_NEAR( wayPoint.lScale, 0.25f, 1e-5 );
    EXPECT_NEAR( wayPoint.roll, -3, 1e-5 );

    // Now the margin is 2 - 3 = -1 and the confidence 1 / ( 1 + 1 ). With warped input the results
    // are what is left over, and are added: 1 + 0.25 and 10 - 3. That happens although the place
    // is rejected.
    wayPoint =
        trace( "act index = 0 rej thr = 3 l scale index = 1 roll index = 2 warp input = true", { 2, 0.25f, -3 } );
    EXPECT_EQ( wayPoint.status, -1 );
    EXPECT_EQ( wayPoint.stage, 0 );
    EXPECT_NEAR( wayPoint.confidence, 0.5f, 1e-5 );
    EXPECT_NEAR( wayPoint.lScale, 1.25f, 1e-5 );
    EXPECT_NEAR( wayPoint.roll, 7, 1e-5 );

    // The step ( 1.5, 1.5 ) is about 2.12 long, between the two limits set for it. The scale limit
    // applies to the size of the result, 1.5, not to the change from 1 to -1.5, which would exceed
    // 2. The last row has a result of -1.5 below its limit of -1 and still passes, since a
    // negative limit is none.
    const struct
    {
        const char* settings;
        int32 status;
    } limits[] = { { "trans limit = 2.2", 0 },
                   { "trans limit = 2", -1 },
                   { "l scale index = 2 l scale limit = 1", -1 },
                   { "l scale index = 2 l scale limit = 2", 0 },
                   { "roll index = 2 roll limit = 1", -1 },
                   { "cos roll index = 0 cos roll limit = 1.4", 0 },
                   { "cos roll index = 0 cos roll limit = 1.6", -1 },
                   { "cos roll index = 2 cos roll limit = -1", 0 } };
    for( const auto& row : limits )
    {
        wayPoint = trace( ( std::string( "x index = 0 y index = 1 " ) + row.settings ).c_str(), { 1.5f, 1.5f, -1.5f } );
        EXPECT_EQ( wayPoint.status, row.status ) << row.settings;
        EXPECT_EQ( wayPoint.pos, ets_Float2DVec( 7, 7 ) );
    }
}

// Networks that tell how far a bright pixel is from the middle of what they see.
TEST_F( vin_NetTracerTest, FindsAPlaceWhereverItBegins )
{
    // The one bright pixel is 100 above the grey of 128, which the network sees as 0.78 among
    // zeros. Its middle is at ( 9.5, 10.5 ).
    eim_ByteImage image( 20, 20 );
    image.fill( 128 );
    image.row( 10 )[9] = 228;
    for( const int32 side : { 6, 7 } )
    {
        vin_Image x( { side, side } ), y( { side, side } );
        for( int32 i = 0; i < x.size(); ++i )
        {
            // Dividing by 0.78 makes the result a distance in pixels. With side 6 and a start at 8
            // the window begins at 5, the bright column is number 4 in it, and 4.5 - 3 = 1.5 leads
            // from 8 to 9.5.
            x[i] = ( float( i % side ) + 0.5f - 0.5f * float( side ) ) / 0.78f;
            y[i] = ( float( i / side ) + 0.5f - 0.5f * float( side ) ) / 0.78f;
        }
        const auto tracer = layerOf<vin_NetTracer>( "x index = 0 y index = 1 net =",
                                                    vin_testing::fullLayer( { side, side }, { 2, 1 }, { x, y } ) );
        // Starts between pixels make the window snap by up to half a pixel. Steps have to count
        // from the middle that vin_cut() returns: counted from the way point, they would miss by
        // as much as the window moved.
        for( const float begin : { 8.0f, 8.5f, 9.0f, 9.3f, 10.6f, 11.9f } )
        {
            const ets_Float2DVec found = evaluated( tracer, image, at( begin, begin ) ).pos;
            EXPECT_NEAR( found.x, 9.5, 1e-4 ) << side << ' ' << begin;
            EXPECT_NEAR( found.y, 10.5, 1e-4 ) << side << ' ' << begin;
        }
    }
}

// The product of 1e30 and 1e30 does not fit into a float, which ends near 3.4e38. Such a result
// must be refused before it reaches the place or the activity, so both keep their old values.
TEST_F( vin_NetTracerTest, RejectsWhatIsNoNumber )
{
    const auto tracer =
        layerOf<vin_NetTracer>( "x index = 0 y index = 0 act index = 0 net =",
                                vin_testing::stackOf<vin_NetStack>( netOf( { 1e30f } ), netOf( { 1e30f } ) ) );
    const vlf_WayPoint wayPoint = evaluated( tracer, greyPicture(), at( 5, 5 ) );
    EXPECT_EQ( wayPoint.status, -1 );
    EXPECT_EQ( wayPoint.pos, ets_Float2DVec( 5, 5 ) );
    EXPECT_EQ( wayPoint.activity, 0 );
}

TEST_F( vin_NetTracerTest, WorksWithNetworksOfOthers )
{
    ebs_ObjectSSet data, others;
    data.set( "net", netOf( { 1 } ) );
    others.set( "other", netOf( { 2 } ) );
    // The tracer holds just the name of its network, which has to be found in data attached later.
    const auto tracer = layerOf<vin_NetTracer>( "act index = 0 net = ebs_StringObj \"net\"" );
    const auto isMissing = []( const vin_NetTracer& tracerA )
    {
        EXPECT_EQ( tracerA.sampleSize().width, 0 );
        return raised( [&] { evaluated( tracerA, greyPicture() ); } )
                   .find( "int32 vin_NetTracer::evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) "
                          "const:\nmissing network" ) != std::string::npos;
    };
    EXPECT_TRUE( isMissing( tracer ) );
    // Neither a set without that name nor an object that is no set may change anything or raise an
    // error.
    tracer.attachSharedData( others );
    tracer.attachSharedData( vlf_WayPoint() );
    EXPECT_TRUE( isMissing( tracer ) );
    tracer.attachSharedData( data );
    // Attaching and detaching a set that lacks the name must not disturb the network already
    // found.
    tracer.attachSharedData( others );
    tracer.detachSharedData( others );
    EXPECT_NEAR( evaluated( tracer, greyPicture() ).activity, 1, 1e-5 );
    // A copy keeps the name but not the link, so it needs data attached to itself.
    EXPECT_TRUE( isMissing( vin_NetTracer( tracer ) ) );
    const ebs_ObjectSSet kept = data;
    // The network outlives the set in which it was found, and a copy of that set does not count as
    // the one attached.
    data.free();
    EXPECT_NEAR( evaluated( tracer, greyPicture() ).activity, 1, 1e-5 );
    tracer.detachSharedData( kept );
    EXPECT_NEAR( evaluated( tracer, greyPicture() ).activity, 1, 1e-5 ) << "that is another one";
}

TEST_F( vin_NetTracerTest, TellsWhatIsMissing )
{
    vin_NetTracer tracer;
    egp_SpatialGraph graph;
    vlf_Specs specs;
    // Having no network at all is an error here, whereas one that is named but not yet found gives
    // a size of 0.
    EXPECT_THAT( raised( [&] { tracer.sampleSize(); } ), HasSubstr( "sampleSize() const:\nno network specified" ) );
    EXPECT_THAT( raised( [&] { tracer.getRefGraph( graph ); } ),
                 HasSubstr( "void vin_NetTracer::getRefGraph( egp_SpatialGraph& graphA ) const:\nno ref graph" ) );
    EXPECT_THAT( raised( [&] { tracer.getSpecs( specs ); } ), HasSubstr( "no specs specified" ) );
    specs.pan = 7;
    tracer.specs( specs );
    tracer.refGraph( graph );
    tracer.getRefGraph( graph );
    // Changing the caller's specs shows that the tracer kept a copy: it still gives 7.
    specs.pan = 0;
    tracer.getSpecs( specs );
    EXPECT_EQ( specs.pan, 7 );
    EXPECT_THAT( raised( [] { evaluated( layerOf<vin_NetTracer>( "net = ebs_IntObj 1" ), greyPicture() ); } ),
                 HasSubstr( "invalid network" ) );
    // 2000 x 1000 is two million numbers, above the limit of 1 << 20 in vin_isTooLarge().
    const auto large = layerOf<vin_TanhLayer>( "r area =", vin_ImageSize( 2000, 1000 ) );
    EXPECT_THAT( raised( [&] { evaluated( layerOf<vin_NetTracer>( "net =", large ), greyPicture() ); } ),
                 HasSubstr( "the network is too large" ) );
    EXPECT_THAT(
        raised( [] { evaluated( layerOf<vin_NetTracer>( "pan index = 1 net =", netOf( { 1 } ) ), greyPicture() ); } ),
        HasSubstr( "the network has 1 results, but no result 1" ) );
}

TEST_F( vin_NetTracerTest, SequencesEndWhereOneRejects )
{
    const auto stage = []( float activityA, float thresholdA )
    { return layerOf<vin_NetTracer>( "act index = 0 rej thr =", thresholdA, "net =", netOf( { activityA } ) ); };
    // The second tracer adds 1 to the activity 2, and 3 is below its threshold of 5. The
    // confidence is 1 + 1 from the first margin and 1 / ( 1 + 2 ) from the second. The third would
    // raise the activity to 12, so 3 shows that it did not run.
    ebs_ObjectArr tracers;
    tracers.append() = stage( 2, 1 );
    tracers.append() = stage( 1, 5 );
    tracers.append() = stage( 9, 0 );
    const auto sequence = layerOf<vin_TracerSequence>( "tracer arr =", tracers );
    const vlf_WayPoint wayPoint = evaluated( sequence, greyPicture() );
    EXPECT_EQ( wayPoint.status, -1 );
    EXPECT_EQ( wayPoint.stage, 1 );
    EXPECT_NEAR( wayPoint.activity, 3, 1e-5 );
    EXPECT_NEAR( wayPoint.confidence, 2 + 1 / 3.0f, 1e-5 );
    EXPECT_EQ( evaluated( vin_TracerSequence(), greyPicture() ).stage, 0 );
}

TEST_F( vin_NetTracerTest, SequencesLendTheirNetworks )
{
    ebs_ObjectSSet own, foreign;
    own.set( "net", netOf( { 1 } ) );
    foreign.set( "net", netOf( { 2 } ) );
    ebs_ObjectArr tracers;
    tracers.append() = layerOf<vin_NetTracer>( "act index = 0 net = ebs_StringObj \"net\"" );
    vin_TracerSequence copy;
    {
        const auto sequence = layerOf<vin_TracerSequence>( "tracer arr =", tracers, "shared data =", own );
        EXPECT_NEAR( evaluated( sequence, greyPicture() ).activity, 1, 1e-5 );
        // The copy is used after the sequence it came from is gone, so it must reach the shared
        // network by itself.
        copy = sequence;
    }
    EXPECT_NEAR( evaluated( copy, greyPicture() ).activity, 1, 1e-5 );
    const vin_TracerSequence other = copy;
    // Data attached from outside goes before the sequence's own: both have a "net", and the result
    // changes from 1 to 2.
    other.attachSharedData( foreign );
    EXPECT_NEAR( evaluated( other, greyPicture() ).activity, 2, 1e-5 );
}
