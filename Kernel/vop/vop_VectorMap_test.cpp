#include "vop_VectorMap.h"

#include "egp_SpatialGraph.h"
#include "eim_testing.h"
#include "ets_testing.h"
#include "vop_Fourier32ImgVecMap.h"
#include "vop_GraphMap.h"
#include "vop_lib.h"

#include <cmath>
#include <complex>
#include <gmock/gmock.h>
#include <numeric>

using namespace ebs_testing;
using namespace ets_testing;
using testing::HasSubstr;

using vop_VectorMapTest = Library<vop_initLib>;

TEST_F( vop_VectorMapTest, MapsVectors )
{
    const std::string axis = "ets_FloatMat ets_FloatVecArr version = 1.00 size = 1 ( ets_FloatVec size = 2 ( 1, 0 ) )";
    const std::string noVec = " adj vec = ets_FloatVec size = 0 ( )",
                      ones = " adj vec = ets_FloatVec size = 2 ( 1, 1 )";
    const std::string twice = "vop_ScaleVecMap 1.00 factor = 2 ", first = "vop_SubVecMap 1.00 offs = 0 size = 1 ";
    const struct
    {
        std::string map;
        Values in, out;
    } rows[] = { { "vop_IdentityVecMap", { 1, 2 }, { 1, 2 } },
                 { "vop_AddVecMap 1.00 vec = ets_FloatVec size = 2 ( 3, 4 )", { 1, 2 }, { 4, 6 } },
                 { twice, { 1, 2 }, { 2, 4 } },
                 { "vop_L2NormVecMap 1.00", { 3, 4 }, { 0.6f, 0.8f } },
                 { "vop_L2NormVecMap 1.00", { 0, 0 }, { 0, 0 } },
                 { "vop_SubVecMap 1.00 offs = 1 size = -1", { 1, 2, 3 }, { 2, 3 } },
                 { "vop_SubVecMap 1.00 offs = 3 size = -1", { 1, 2, 3 }, {} },
                 { "vop_SquVecMap 1.00", { 2, 3 }, { 1, 2, 4, 6, 3, 9 } },
                 { "vop_CubVecMap 1.00", { 2 }, { 1, 2, 4, 8 } },
                 { "vop_CubVecMap 1.00", { 2, 3 }, { 1, 2, 4, 8, 12, 6, 18, 3, 9, 27 } },
                 { "vop_PairAvgVecMap 1.00 offs = -1", { 0, 2, 4, 6, 8, 10, 12, 14 }, { 4, 6, 8, 10 } },
                 { "vop_PairAvgVecMap 1.00 offs = 2", { 0, 2, 4, 6, 8, 10, 12, 14 }, { 2, 4, 10, 12 } },
                 { "vop_PairAvgVecMap 1.00 offs = 6", { 0, 2, 4, 6, 8, 10, 12, 14 }, { 6, 8 } },
                 { "vop_PairAvgVecMap 1.01 offs = 1 phs avg = true", { 3, -3, 1, 2 }, { -3.1415927f, 1.5f } },
                 { "vop_PrjVecMap 1.01 sub space = " + axis + " into sub space = false" + noVec, { 2, 5 }, { 0, 5 } },
                 { "vop_PrjVecMap 1.01 sub space = " + axis + " into sub space = false" + ones, { 2, 5 }, { 1, 6 } },
                 { "vop_PrjVecMap 1.01 sub space = " + axis + " into sub space = true" + noVec, { 2, 5 }, { 2 } },
                 { "vop_VecMapArrChnVecMap 1.00 " + twice + first + "end_of_list", { 2, 5 }, { 4 } },
                 { "vop_VecMapArrChnVecMap 1.00 end_of_list", { 2, 5 }, { 2, 5 } },
                 { "vop_VecMapPrlArrVecMap 1.00 " + twice + first + "end_of_list", { 2, 5 }, { 4, 10, 2 } },
                 { "vop_VecMapPrlArrVecMap 1.00 end_of_list", { 2, 5 }, {} } };
    for( const auto& row : rows )
        EXPECT_THAT( mapped( row.map, row.in ), testing::Pointwise( testing::FloatEq(), row.out ) ) << row.map;

    const struct
    {
        std::string map;
        Values in;
        const char* message;
    } refusals[] = {
        { "vop_SubVecMap 1.00 offs = 2 size = 2", { 1, 2, 3 }, "offs(2) + size(2) > inVecA.size()(3)" },
        { "vop_SubVecMap 1.00 offs = 4 size = -1", { 1, 2, 3 }, "offs(4) + size(0) > inVecA.size()(3)" },
        { "vop_PairAvgVecMap 1.00 offs = 0", { 1, 2 }, "offsE == 0" },
        { "vop_PairAvgVecMap 1.00 offs = 2", { 1, 2, 3, 4, 5, 6 }, "6 elements are no pairs at a distance of 2" },
        { "vop_PrjVecMap 1.01 sub space = " + axis + " into sub space = true" + noVec, { 1 }, "does not fit" },
        { "vop_PrjVecMap 1.01 sub space = ets_CompactMat 1.00 width = 2147483647 height = 1 vec arr = ebs_ObjectArr "
          "size = 1 ets_CompactVec 1.00 size = 0 bits = 8 bwd factor = 1 data arr = ebs_ShortArr size = 0 ( ) offs arr "
          "= ebs_IntArr size = 1 ( 0 ) into sub space = true" +
              noVec,
          { 1 },
          "does not fit" },
        { "vop_PrjVecMap 1.01 sub space = NULL into sub space = true" + noVec, { 1 }, "invalid sub-space object" },
        { "vop_PrjVecMap 1.00 sub space = NULL into sub space = true" + noVec + " sub space dim = 3", {}, "no longer" },
        { "vop_Fd2AbsVecMap 1.00 f min = 0 f max = 1", { 1, 2, 3 }, "3 elements are no square picture" } };
    for( const auto& row : refusals )
        EXPECT_THAT( raised( [&] { mapped( row.map, row.in ); } ), HasSubstr( row.message ) ) << row.map;
}

// A wave that goes x times across the picture and y times down.
static eim_ByteImage waves( int32 xA, int32 yA )
{
    eim_ByteImage image( 32, 32 );
    for( int32 y = 0; y < 32; ++y )
        for( int32 x = 0; x < 32; ++x )
            image.row( y )[x] = uint8( std::lrint( 128 + 100 * std::cos( 2 * M_PI * ( xA * x + yA * y ) / 32 ) ) );
    return image;
}

TEST_F( vop_VectorMapTest, SpectraShowTheWavesOfAPicture )
{
    const eim_ByteImage picture = waves( 5, 0 );
    const Values values( picture.begin(), picture.end() );
    const struct
    {
        const char* range; // in radians per pixel: 5 waves in 32 pixels are 0.98
        bool isThere;
    } rows[] = { { "f min = 0.8 f max = 1.2", true }, { "f min = 1.5 f max = 2", false } };
    for( const auto& row : rows )
    {
        const auto isPeaked = [&]( const Values& spectrumA )
        { return *std::max_element( spectrumA.begin(), spectrumA.end() ) > 0.6f; };
        EXPECT_EQ( isPeaked( mapped( std::string( "vop_Fd2AbsVecMap 1.00 " ) + row.range, values ) ), row.isThere );
        const ets_FloatVec spectrum = objectOf( std::string( "vop_Fourier32ImgVecMap 1.00 " ) + row.range )
                                          .object<eim_ImageVecMap>()
                                          .map( picture );
        EXPECT_EQ( isPeaked( Values( spectrum.begin(), spectrum.end() ) ), row.isThere );
    }
}

// Against the sums that define the transform.
TEST_F( vop_VectorMapTest, TheFastSpectrumIsExact )
{
    const eim_ByteImage picture = eim_testing::picture( 32, 32 );
    std::vector<double> faded;
    const double mean = std::accumulate( picture.begin(), picture.end(), 0.0 ) / 1024;
    for( int32 y = 0; y < 32; ++y )
        for( int32 x = 0; x < 32; ++x )
        {
            const double weight = 1 / ( 1 + std::exp( ( std::hypot( y - 16, x - 16 ) - 12 ) / 2 ) );
            faded.push_back( 256 * ( weight * picture.row( y )[x] + ( 1 - weight ) * mean - 128 ) );
        }
    const auto magnitude = [&]( int32 xA, int32 yA )
    {
        std::complex<double> sum;
        for( int32 i = 0; i < 1024; ++i )
            sum += faded[i] * std::polar( 1.0, -2 * M_PI * ( xA * ( i % 32 ) + yA * ( i / 32 ) ) / 32 );
        return std::abs( sum ) / 1024;
    };
    const ets_FloatVec spectrum = objectOf( "vop_Fourier32ImgVecMap 1.00 f min = 0 f max = 3.1415927 normalize = 0" )
                                      .object<eim_ImageVecMap>()
                                      .map( picture );
    int32 i = 0;
    for( int32 v = 16; v >= 1; --v )
        for( int32 u = 0; u < 32; ++u )
        {
            const double frequency = std::hypot( 16 - u, v );
            if( frequency >= 16 )
                continue;
            EXPECT_NEAR( spectrum[i++] / ( 4 * frequency ), magnitude( 16 - u, v ), 3 ) << u << " " << v;
        }
    EXPECT_EQ( spectrum.size(), i );
    EXPECT_EQ( vop_Fourier32ImgVecMap().eim_ImageVecMap::map( picture ).size(), 0 );
    EXPECT_THAT( raised( [] { vop_Fourier32ImgVecMap().eim_ImageVecMap::map( eim_ByteImage( 32, 31 ) ); } ),
                 HasSubstr( "size of imageA must be 32x32" ) );
}

TEST_F( vop_VectorMapTest, PlacesLandmarksBetweenOthers )
{
    egp_SpatialGraph graph;
    for( const float x : { 2.0f, 10.0f } )
        graph.addNode().position = { x, 4, 0 };
    graph.node( 1 ).id = 1;
    const std::string head = "vop_InsertNodesGraphOp 1.00 { node param = ebs_ObjectISet 1.00 interpret { ";
    const auto place = [&]( const std::string& weightsA )
    { objectOf( head + weightsA + " } }" ).object<egp_GraphOperator>().operate( graph ); };
    place( "7 = ebs_ObjectISet 1.00 interpret { 0 = 0.25 1 = 0.75 }" );
    place( "1 = ebs_ObjectISet 1.00 interpret { 0 = 2 }" );
    ASSERT_EQ( graph.nodeCount(), 3 );
    EXPECT_EQ( graph.node( 1 ).position.x, 4 );
    EXPECT_EQ( graph.node( 2 ).id, 7 );
    EXPECT_EQ( graph.node( 2 ).position.x, 8 );
    EXPECT_THAT( raised( [&] { place( "7 = ebs_ObjectISet 1.00 interpret { 3 = 1 }" ); } ),
                 HasSubstr( "no node with id 3" ) );
}
