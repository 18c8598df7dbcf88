#include "vin_HmsTracer.h"

#include "vin_tracerTesting.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::HasSubstr;
using vin_testing::evaluated;
using vin_testing::fullLayer;
using vin_testing::greyPicture;
using vin_testing::layerOf;
using vin_testing::netOf;

using vin_HmsTracerTest = ebs_testing::Library<vin_initLib>;

TEST_F( vin_HmsTracerTest, ReadsTheMeansOfHeatMaps )
{
    const struct
    {
        std::vector<float> map;
        const char* settings;
        float mean;
        float activity;
    } rows[] = {
        { { 0, 0, 0, 0, 1 }, "", 1 / 1.1f, 1.1f },
        { { 0, 0, 0, 0, 0 }, "", 0, 0.1f },
        { { -1, 0, 0, -2, 0 }, "ground act = 0", 0, 0 },
        { { 1, 0, 0, 2, 0 }, "zero act = 0.5 ground act = 0 wpa scl = 2", 0.125f, 4 },
        { { 0.5f, 0.5f }, "ground act = 1 wpa scl = 2", 0, 4 },
        { { 1.5f }, "", 0, 1.6f },
        { { 0, 1 }, "ground act = 0 diag = ets_FloatVec size = 1 ( 4 ) offs = ets_FloatVec size = 1 ( 3 )", 7, 1 } };
    for( const auto& row : rows )
    {
        const vin_FullLayer net = netOf( row.map );
        for( const ebs_ObjectRef& kind : { ebs_ObjectRef( net ), net.convertToInt8() } )
        {
            const vlf_WayPoint wayPoint =
                evaluated( layerOf<vin_HmsTracer>(
                               "net row idx arr = ebs_IntArr size = 3 ( -1, -1, 0 ) net =", *kind.get(), row.settings ),
                           greyPicture() );
            EXPECT_NEAR( wayPoint.lScale, row.mean, 0.03 ) << row.map[0] << row.settings;
            EXPECT_NEAR( wayPoint.activity, row.activity, 0.05 ) << row.map[0] << row.settings;
        }
    }
}

TEST_F( vin_HmsTracerTest, MovesAndTurnsTheWayPoint )
{
    // Six rows of two columns, whose means are 0, 0.1 and so on.
    std::vector<float> maps;
    for( int32 i = 0; i < 6; ++i )
        for( const float sign : { -1.0f, 1.0f } )
            maps.push_back( 1 + 0.1f * float( i ) * sign );
    vlf_WayPoint start;
    start.pos = { 4.3f, 4.6f }; // the network sees the pixel around ( 4.5, 4.5 )
    start.lScale = start.roll = start.pan = start.tilt = 5;
    const auto trace = [&]( const char* settingsA )
    {
        return evaluated( layerOf<vin_HmsTracer>( "ground act = 0 net =", netOf( maps, 2 ), settingsA ), greyPicture(),
                          start );
    };
    const auto expect = []( const vlf_WayPoint& wayPointA, const std::array<float, 6>& valuesA )
    {
        const float values[] = { wayPointA.pos.x, wayPointA.pos.y, wayPointA.lScale,
                                 wayPointA.roll,  wayPointA.pan,   wayPointA.tilt };
        for( size_t i = 0; i < 6; ++i )
            EXPECT_NEAR( values[i], valuesA[i], 0.02 ) << i;
    };
    const char* const rows = "net row idx arr = ebs_IntArr size = 6 ( 5, 4, 3, 2, 1, 0 )";
    expect( trace( rows ), { 5, 4.9f, 0.3f, 0.2f, 0.1f, 0 } );
    expect( trace( ( std::string( rows ) + " warp input = true" ).c_str() ), { 4.8f, 5, 5.3f, 5.2f, 0.1f, 0 } );
    expect( trace( "net row idx arr = ebs_IntArr size = 2 ( -1, 3 )" ), { 4.3f, 4.8f, 5, 5, 5, 5 } );
    EXPECT_NEAR( trace( "rej thr = 8" ).confidence, 1.5f, 1e-4 );
    EXPECT_NEAR( trace( "" ).confidence, 1, 1e-4 );
    EXPECT_EQ( trace( "rej thr = 13" ).status, -1 );
    EXPECT_EQ( trace( "rej thr = 13" ).stage, 0 );
    EXPECT_THAT( raised( [&] { trace( "net row idx arr = ebs_IntArr size = 1 ( 6 )" ); } ),
                 HasSubstr( "no result 6" ) );
    EXPECT_THAT( raised( [&] { trace( "diag = ets_FloatVec size = 2 ( 1, 2 )" ); } ),
                 HasSubstr( "6 rows, but corrections for 2" ) );

    // The same maps from tiles of one pixel, in the fixed order.
    std::vector<vin_Image> weights;
    for( const float value : maps )
        weights.emplace_back( vin_ImageSize( 2, 2 ), value / 4 / 0.78125f );
    const ebs_ObjectRef tile = fullLayer( { 1, 1 }, { 1, 1 }, { vin_Image( { 1, 1 }, 1 ) }, -7 ).convertToInt8();
    for( const int32 count : { 6, 2 } )
    {
        weights.resize( size_t( 2 * count ) );
        const ebs_ObjectRef merge = fullLayer( { 2, 2 }, { 2, count }, weights ).convertToInt8();
        const bool isAll = count == 6;
        for( const char* const isPrepared : { "false", "true" } )
        {
            const auto tracer = layerOf<vin_HmsTileMergeScanInt8Tracer>( "ground act = 0 tile net =", *tile.get(),
                                                                         "merge net =", *merge.get(),
                                                                         "optimized tiling =", isPrepared );
            tracer.initTiling( greyPicture(), 0, 0, 1, 1, 9, 9 );
            vlf_WayPoint wayPoint = start;
            for( int32 i = 0; i < 2; ++i ) // a second look at the same tiles tells the same
            {
                wayPoint = evaluated( tracer, greyPicture(), wayPoint );
                expect( wayPoint, { 4, 5.1f, isAll ? 0.2f : 5, isAll ? 0.3f : 5, isAll ? 0.4f : 5, isAll ? 0.5f : 5 } );
            }
        }
    }
}
