#include "vin_TileMergeScanTracer.h"

#include "eim_testing.h"
#include "vin_tracerTesting.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::HasSubstr;
using vin_testing::evaluated;
using vin_testing::fullLayer;
using vin_testing::greyPicture;
using vin_testing::imageOf;
using vin_testing::layerOf;

using vin_TileMergeScanTracerTest = ebs_testing::Library<vin_initLib>;

// The mean of a tile of 4 x 2 pixels, and the contrast between the left and the right one of two.
static vin_FullLayer tileNet()
{
    return fullLayer( { 4, 2 }, { 1, 1 }, { vin_Image( { 4, 2 }, 0.125f ) }, -7 );
}
static vin_FullLayer mergeNet()
{
    return fullLayer( { 2, 2 }, { 2, 1 }, { imageOf( 2, { 1, -1, 1, -1 } ), imageOf( 2, { 1, 1, -1, -1 } ) }, -7 );
}

static vin_TileMergeScanInt8Tracer int8Tracer( const char* settingsA )
{
    ebs_ObjectSSet data;
    data.set( "merge", *mergeNet().convertToInt8().get() );
    const auto tracer =
        layerOf<vin_TileMergeScanInt8Tracer>( "tile net =", *tileNet().convertToInt8().get(),
                                              "merge net = ebs_StringObj \"merge\" act index = 0", settingsA );
    tracer.attachSharedData( data );
    return tracer;
}

static float contrast( const eim_ByteImage& imageA, int32 xA, int32 yA )
{
    int32 sum = 0;
    for( int32 y = -2; y < 2; ++y )
        for( int32 x = -4; x < 4; ++x )
            sum += ( x < 0 ? 1 : -1 ) * imageA.row( std::clamp( yA + y, 0, 9 ) )[std::clamp( xA + x, 0, 19 )];
    return float( sum ) / 8 / 128;
}

TEST_F( vin_TileMergeScanTracerTest, JudgesThePlacesOfAGrid )
{
    eim_ByteImage image = eim_testing::picture( 20, 10 );
    for( uint8& pixel : image )
        pixel = uint8( 96 + pixel / 4 );
    const auto floatTracer =
        layerOf<vin_TileMergeScanTracer>( "tile net =", tileNet(), "merge net =", mergeNet(), "act index = 0" );
    const vin_TileMergeScanInt8Tracer prepared = int8Tracer( "" ), direct = int8Tracer( "optimized tiling = false" );
    EXPECT_THAT( raised( [&] { evaluated( floatTracer, image ); } ), HasSubstr( "tiling has not been initialized" ) );
    EXPECT_THAT( raised( [&] { evaluated( prepared, image ); } ), HasSubstr( "tiling has not been initialized" ) );
    floatTracer.initTiling( image, -3, -2, 4, 2, 6, 6 );
    prepared.initTiling( image, -3, -2, 4, 2, 6, 6 );
    direct.initTiling( image, 0, 0, 99, 99, 1, 1 ); // it needs none
    for( int32 row = 0; row < 6; ++row )
        for( int32 column = 0; column < 6; ++column )
        {
            const int32 x = 1 + 4 * column, y = 2 * row;
            vlf_WayPoint wayPoint;
            wayPoint.pos = { float( x ) + 0.4f, float( y ) - 0.4f };
            const float expected = contrast( image, x, y );
            const vlf_WayPoint inFloats = evaluated( floatTracer, image, wayPoint );
            EXPECT_NEAR( inFloats.activity, expected, 0.002 ) << x << ' ' << y;
            EXPECT_EQ( inFloats.status, inFloats.activity > 0 ? 0 : -1 );
            const float activity = evaluated( prepared, image, wayPoint ).activity;
            EXPECT_NEAR( activity, expected, 0.03 ) << x << ' ' << y;
            EXPECT_EQ( evaluated( direct, image, wayPoint ).activity, activity );
        }

    // Tracers before may have left the grid.
    vlf_WayPoint far;
    far.pos = { 1e30f, -500 };
    EXPECT_NEAR( evaluated( floatTracer, image, far ).activity, contrast( image, 21, 0 ), 0.002 );
    EXPECT_THAT( raised( [&] { evaluated( vin_TileMergeScanTracer( floatTracer ), image ); } ),
                 HasSubstr( "tiling has not been initialized" ) );
}

TEST_F( vin_TileMergeScanTracerTest, RefusesNetworksThatDoNotFit )
{
    const eim_ByteImage image = greyPicture();
    const auto floatTracer = layerOf<vin_TileMergeScanTracer>( "tile net =", tileNet(), "merge net =", tileNet() );
    EXPECT_THAT( raised( [&] { floatTracer.initTiling( image, 0, 0, 4, 2, 1, 1 ); } ),
                 HasSubstr( "tile-merge area mismatch" ) );
    const vin_TileMergeScanInt8Tracer tracer = int8Tracer( "" );
    EXPECT_THAT( raised( [&] { tracer.initTiling( image, 0, 0, 5, 2, 1, 1 ); } ),
                 HasSubstr( "x-tile mismatch( 4 vs. 5)" ) );
    EXPECT_THAT( raised( [&] { tracer.initTiling( image, 0, 0, 4, 3, 1, 1 ); } ),
                 HasSubstr( "y-tile mismatch( 2 vs. 3)" ) );
    EXPECT_THAT( raised( [&] { tracer.initTiling( image, 0, 0, 4, 2, 100000, 100000 ); } ),
                 HasSubstr( "the networks are too large for 100001 x 100001 tiles" ) );
    EXPECT_THAT(
        raised( [&] { int8Tracer( "merge net = ebs_StringObj \"other\"" ).initTiling( image, 0, 0, 4, 2, 1, 1 ); } ),
        HasSubstr( "merge-net missing" ) );
    tracer.initTiling( image, 0, 0, 4, 2, 0, 0 );
    EXPECT_THAT( raised( [&] { evaluated( tracer, image ); } ), HasSubstr( "does not fit" ) ) << "a single tile";
}
