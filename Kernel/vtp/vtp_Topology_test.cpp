#include "ebs_DotProduct.h"
#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "ets_Float2DAlt.h"
#include "vde_RefDistance.h"
#include "vtp_Detection.h"
#include "vtp_Detector.h"
#include "vtp_lib.h"
#include "vtp_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphOf;
using ets_testing::expectNear;
using testing::HasSubstr;
using vtp_testing::head;
using vtp_TopologyTest = Library<vtp_initLib>;

static const ets_Float3DMat skew( 2, 0.5f, 0, 0, 1, 0.3f, -0.4f, 0, 3 );

// The landmarks, each a little aside.
static ets_FloatVec moved( const vtp_Topology& topologyA )
{
    ets_FloatVec positions = topologyA.positions;
    for( int32 i = 0; i < positions.size(); ++i )
        positions[i] += 0.1f * std::sin( float( i * i ) );
    return positions;
}

TEST_F( vtp_TopologyTest, HasTheEnergyOfItsMatrix )
{
    vtp_Topology topology = vtp_testing::topology();
    topology.transform( skew );
    const ets_FloatVec positions = moved( topology ), moves = ets_floatVecDiff( positions, topology.positions );
    ets_FloatMat mat;
    topology.precisionMat( mat );
    const ets_FloatVec pull = ets_floatMatVecProduct( mat, moves );
    const float energy = ebs_dotProduct( pull.data(), moves.data(), moves.size() );
    EXPECT_GT( energy, 1 );
    EXPECT_NEAR( topology.error( positions ) / energy, 1, 1e-4 );

    ets_FloatVec vec;
    topology.precisionVec( vec );
    EXPECT_TRUE( vec.nearlyEqual( ets_floatMatVecProduct( mat, topology.positions ) ) );
    EXPECT_THAT( raised( [&] { topology.error( {} ); } ), HasSubstr( "pA has incorrect size" ) );
}

TEST_F( vtp_TopologyTest, IsotropicFormsHaveTheMeanPrecision )
{
    vtp_Topology topology = vtp_testing::topology();
    ets_FloatMat mat, isotropicMat;
    topology.precisionMat( mat );
    topology.isotropicPrecisionMat( isotropicMat );
    for( int32 row = 0; row < isotropicMat.height(); ++row )
        for( int32 column = 0; column < isotropicMat.width(); ++column )
            EXPECT_NEAR( isotropicMat[row][column] / mat[3 * row + 2][3 * column + 2], 1, 1e-4 );
    ets_FloatVec vecs[3];
    topology.isotropicPrecisionVecs( vecs[0], vecs[1], vecs[2] );
    for( int32 i = 0; i < 3; ++i )
    {
        ets_FloatVec coordinates;
        for( int32 node = 0; node < topology.ids.size(); ++node )
            coordinates.append( topology.positions[3 * node + i] );
        for( const float difference : ets_floatVecDiff( vecs[i], ets_floatMatVecProduct( isotropicMat, coordinates ) ) )
            EXPECT_NEAR( difference, 0, 0.01 );
    }

    topology.transform( ets_Float3DMat::diagonal( 1, 1, 0.5f ) );
    ets_FloatMat flatMat;
    topology.isotropicPrecisionMat( flatMat );
    EXPECT_NEAR( flatMat[0][1] / isotropicMat[0][1], 2, 1e-4 ); // ( 1 + 1 + 4 ) / 3
}

TEST_F( vtp_TopologyTest, TransformsItsEnergyWithTheFace )
{
    const vtp_Topology topology = vtp_testing::topology();
    vtp_Topology transformed = topology, other = topology;
    other.positions = moved( topology );
    transformed.transform( skew );
    other.transform( skew );
    EXPECT_NEAR( transformed.error( other.positions ) / topology.error( moved( topology ) ), 1, 1e-4 );

    transformed = topology;
    transformed.scale( vde_RefDistance( 0, 1, 40 ) );
    EXPECT_NEAR( vde_RefDistance( 0, 1, 0 ).distance( transformed.createGraph() ), 40, 1e-4 );
    EXPECT_NEAR( transformed.precisions[0] / topology.precisions[0], 1 / 400.0, 1e-6 );
    EXPECT_THAT( raised( [&] { transformed.scale( vde_RefDistance( 0, 7, 40 ) ); } ),
                 HasSubstr( "refernce nodes (0,7) not found" ) );
    transformed.positions.fill( 0 );
    EXPECT_THAT( raised( [&] { transformed.scale( vde_RefDistance( 0, 1, 40 ) ); } ), HasSubstr( "(0,1) coincide" ) );

    egp_SpatialGraph picture = head();
    picture.rotate( ets_float3DMatScale( ets_Float3DMat().setRotation( { 0.1f, 0.5f, 0.3f } ), 20 ), {}, head() );
    transformed = topology;
    transformed.scale( picture );
    EXPECT_NEAR( transformed.positions[0] / topology.positions[0], 20, 1e-3 );
}

TEST_F( vtp_TopologyTest, RefusesDataThatDoNotFit )
{
    vtp_Topology topology = vtp_testing::topology( graphOf( { { 3, { 1, 2, 3 } }, { 4, { 5, 6, 7 } } } ) );
    topology.precisions.size( 5 );
    EXPECT_THAT( raised( [&] { read( topology, written( topology ) ); } ), HasSubstr( "a precision for each pair" ) );
    topology.positions.size( 5 );
    EXPECT_THAT( raised( [&] { read( topology, written( topology ) ); } ), HasSubstr( "a position for each id" ) );

    vtp_Detection detection;
    const std::string nodes = "vtp_Detection 1.00 { id arr = ebs_IntArr size = 1 ( 7 ) det arr = ets_FloatVecArr "
                              "ets_FloatVecArr version = 1.00 size = 1 ( ets_FloatVec size = ";
    for( const auto& [text, message] :
         { std::pair( "5 ( 1, 2, 3, 4, 5 ) ) positions = 1 detections = 1 }", "nothing" ),
           std::pair( "5 ( 1, 2, 3, 4, 5 ) ) }", "nothing" ), // its counts were reset
           std::pair( "5 ( 1, 2, 3, 4, 5 ) ) positions = 1 detections = 2 }", "counts" ),
           std::pair( "4 ( 1, 2, 3, 4 ) ) }", "five numbers" ),
           std::pair( "0 ( ) ) id arr = ebs_IntArr size = 0 ( ) }", "measurements for each id" ) } )
    {
        detection = vtp_Detection();
        EXPECT_THAT( raised( [&, end = text] { read( detection, nodes + end ); } ), HasSubstr( message ) ) << text;
    }
}

TEST_F( vtp_TopologyTest, CountsMeasurements )
{
    vtp_Detection detection, other;
    const auto expectCounts = [&]( int32 nodesA, int32 measurementsA )
    {
        EXPECT_EQ( detection.nodeCount(), nodesA );
        EXPECT_EQ( detection.measurementCount(), measurementsA );
    };
    const auto ids = arrOf<ebs_IntArr>( { 5, 6, 7 } );
    EXPECT_EQ( detection.setFromGraph( ids, graphOf( { { 9, {} }, { 6, { 1, 2, 3 } }, { 5, {} } } ), 0.5f ), 3 );
    expectCounts( 2, 2 );
    detection.add( 1, 3, 4, 1, 0, 1 );
    detection.addCovariance( 2, 3, 4, 2, 2, 2 ); // singular
    expectCounts( 2, 3 );
    detection.addCovariance( 2, 3, 4, 2, 1, 1 );
    expectCounts( 3, 4 );
    detection.remove( 7 );
    detection.remove( 7 );
    detection.remove( 8 );
    expectCounts( 2, 3 );

    other.init( arrOf<ebs_IntArr>( { 7, 8, 6 } ) );
    for( const int32 index : { 0, 0, 1, 2 } )
        other.add( index, 0, 0, 1, 0, 1 );
    detection.merge( other );
    expectCounts( 3, 6 );
    ebs_ObjectISet map;
    map.set( 5, ebs_IntObj( 6 ) );
    map.set( 6, ebs_IntObj( 5 ) );
    detection.mapIds( map );
    EXPECT_TRUE( detection.ids().isEqual( arrOf<ebs_IntArr>( { 6, 5, 7 } ) ) );
    detection.remove( 5 );
    expectCounts( 2, 3 );
    detection.clear();
    expectCounts( 0, 0 );
}

TEST_F( vtp_TopologyTest, MeasurementsKeepTheirCertaintyWhenTransformed )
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
    EXPECT_NEAR( cost( { 11, 20 } ), 2 / 7.0, 1e-5 );
    const double before = cost( { 12, 23 } );
    detection.mirror( 100 );
    EXPECT_NEAR( cost( { 88, 23 } ), before, 1e-5 );
    detection.mirror( 100 );
    EXPECT_EQ( written( detection ), text );
    const ets_Float2DAlt map( { 5, -3 }, { 2, 1, -0.5f, 3 } );
    detection.transform( map );
    EXPECT_NEAR( cost( map.apply( { 12, 23 } ) ), before, 1e-5 );
}
