#include "ebs_DotProduct.h"
#include "vde_RefDistance.h"
#include "vtp_lib.h"
#include "vtp_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphOf;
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
}
