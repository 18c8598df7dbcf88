/*
 * Checks the counts after adding and removing in several ways, then that a map keeps the cost of
 * an offset, and last which data fields() takes.
 */
#include "vtp_Detection.h"

#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "egp_testing.h"
#include "ets_Float2DAlt.h"
#include "vtp_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphOf;
using testing::HasSubstr;
using vtp_DetectionTest = Library<vtp_initLib>;

TEST_F( vtp_DetectionTest, CountsMeasurements )
{
    vtp_Detection detection, other;
    const auto expectCounts = [&]( int32 nodesA, int32 measurementsA )
    {
        EXPECT_EQ( detection.nodeCount(), nodesA );
        EXPECT_EQ( detection.measurementCount(), measurementsA );
    };
    const auto ids = arrOf<ebs_IntArr>( { 5, 6, 7 } );
    // The result counts all three nodes of the graph, but id 9 is not in the list and gets no
    // measurement.
    EXPECT_EQ( detection.setFromGraph( ids, graphOf( { { 9, {} }, { 6, { 1, 2, 3 } }, { 5, {} } } ), 0.5f ), 3 );
    expectCounts( 2, 2 );
    detection.add( 1, 3, 4, 1, 0, 1 );
    detection.addCovariance( 2, 3, 4, 2, 2, 2 ); // singular
    expectCounts( 2, 3 );
    // Determinant 1, so this one is kept, and id 7 has its first measurement.
    detection.addCovariance( 2, 3, 4, 2, 1, 1 );
    expectCounts( 3, 4 );
    detection.remove( 7 );
    detection.remove( 7 );
    detection.remove( 8 );
    expectCounts( 2, 3 );

    other.init( arrOf<ebs_IntArr>( { 7, 8, 6 } ) );
    for( const int32 index : { 0, 0, 1, 2 } )
        other.add( index, 0, 0, 1, 0, 1 );
    // Adds two for id 7 and one for id 6; id 8 is unknown here. From 3 that makes 6.
    detection.merge( other );
    expectCounts( 3, 6 );
    ebs_ObjectISet map;
    map.set( 5, ebs_IntObj( 6 ) );
    map.set( 6, ebs_IntObj( 5 ) );
    detection.mapIds( map );
    EXPECT_TRUE( detection.ids().isEqual( arrOf<ebs_IntArr>( { 6, 5, 7 } ) ) );
    // After the swap, id 5 names the run of three that was under 6.
    detection.remove( 5 );
    expectCounts( 2, 3 );
    detection.resetCounts();
    // Index 2 still holds two measurements from before, so this one adds to the measurements but
    // not to the nodes.
    detection.add( 2, 3, 4, 1, 0, 1 );
    expectCounts( 0, 1 );
    read( other, written( detection ) );
    EXPECT_EQ( written( other ), written( detection ) );
    detection.clear();
    expectCounts( 0, 0 );
}

TEST_F( vtp_DetectionTest, MeasurementsKeepTheirCertaintyWhenTransformed )
{
    vtp_Detection detection;
    detection.init( arrOf<ebs_IntArr>( { 5 } ) );
    detection.addCovariance( 0, 10, 20, 4, 1, 2 );
    const std::string text = written( detection );
    // An offset costs as much as before, in the mirror and after any map.
    const auto cost = [&]( const ets_Float2DVec& positionA )
    {
        double cost = 0;
        detection.forEach(
            [&]( int32, const vtp_Detection::Measurement& m )
            {
                const float x = positionA.x - m.x, y = positionA.y - m.y;
                cost += m.a * x * x + 2 * m.b * x * y + m.c * y * y;
            } );
        return cost;
    };
    // One pixel along x costs just a, which is 2/7 for this covariance.
    EXPECT_NEAR( cost( { 11, 20 } ), 2 / 7.0, 1e-5 );
    const double before = cost( { 12, 23 } );
    detection.mirror( 100 );
    // 12 lies at 100 - 12 = 88 in the mirror.
    EXPECT_NEAR( cost( { 88, 23 } ), before, 1e-5 );
    detection.mirror( 100 );
    EXPECT_EQ( written( detection ), text );
    const ets_Float2DAlt map( { 5, -3 }, { 2, 1, -0.5f, 3 } );
    detection.transform( map );
    EXPECT_NEAR( cost( map.apply( { 12, 23 } ) ), before, 1e-5 );
}

TEST_F( vtp_DetectionTest, RefusesDataThatDoNotFit )
{
    vtp_Detection detection;
    const std::string nodes = "vtp_Detection 1.00 { id arr = ebs_IntArr size = 1 ( 7 ) det arr = ets_FloatVecArr "
                              "ets_FloatVecArr version = 1.00 size = 1 ( ets_FloatVec size = ";
    // The first two load. The others count two measurements where one is held, have four numbers,
    // or give the ids again as an empty array beside one run.
    for( const auto& [text, message] :
         { std::pair( "5 ( 1, 2, 3, 4, 5 ) ) positions = 1 detections = 1 }", "nothing" ),
           std::pair( "5 ( 1, 2, 3, 4, 5 ) ) }", "nothing" ), // its counts were reset
           std::pair( "5 ( 1, 2, 3, 4, 5 ) ) positions = 1 detections = 2 }", "counts" ),
           std::pair( "4 ( 1, 2, 3, 4 ) ) }", "five numbers" ),
           std::pair( "0 ( ) ) id arr = ebs_IntArr size = 0 ( ) }", "measurements for each id" ) } )
    {
        // The second text leaves out the counts, so it needs an object in which they are zero.
        detection = vtp_Detection();
        EXPECT_THAT( raised( [&, end = text] { read( detection, nodes + end ); } ), HasSubstr( message ) ) << text;
    }
}
