/*
 * Runs the maps on small vectors and pictures. Each map is written as the text of an object, which
 * mapped() applies to the values, so that a row tests fields() and map() together. Errors from
 * either are caught by raised() and searched for a piece of their message. The spectrum tests hold
 * vop_Fd2AbsVecMap, fed with floats, and vop_Fourier32ImgVecMap, fed with the picture itself, to
 * the same expectations.
 */
#include "vop_VectorMap.h"

#include "eim_testing.h"
#include "ets_testing.h"
#include "vop_Fourier32ImgVecMap.h"
#include "vop_lib.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace ets_testing;
using testing::HasSubstr;

using vop_VectorMapTest = Library<vop_initLib>;

TEST_F( vop_VectorMapTest, MapsVectors )
{
    // The only axis is ( 1, 0 ): ( 2, 5 ) lies at 2 on it, and ( 0, 5 ) is what remains outside.
    const std::string axis = "ets_FloatMat ets_FloatVecArr version = 1.00 size = 1 ( ets_FloatVec size = 2 ( 1, 0 ) )";
    // An empty vector adds nothing, whatever the size of the result; the ones raise ( 0, 5 ) to (
    // 1, 6 ).
    const std::string noVec = " adj vec = ets_FloatVec size = 0 ( )",
                      ones = " adj vec = ets_FloatVec size = 2 ( 1, 1 )";
    // In a chain they take ( 2, 5 ) to ( 4, 10 ) and then ( 4 ); side by side they give 4, 10 and
    // 2.
    const std::string twice = "vop_ScaleVecMap 1.00 factor = 2 ", first = "vop_SubVecMap 1.00 offs = 0 size = 1 ";
    // The pairs are given in version 1.00 without the phase flag and in 1.01 with it. There 3 and
    // -3 have the mean 0, which is moved to -pi because they meet across the cut.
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
    // Pointwise compares the sizes too, so an empty out demands an empty result.
    for( const auto& row : rows )
        EXPECT_THAT( mapped( row.map, row.in ), testing::Pointwise( testing::FloatEq(), row.out ) ) << row.map;

    // The text with sub space dim = 3 fails while it is read; wrong sizes fail only when the
    // vector arrives. The matrix that is 2147483647 wide must be refused for its width before it
    // is unpacked.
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
    // The greys run from 28 to 228 and so fit a byte. 32 is the side of the picture, so whole
    // waves fit in and continue across the borders without a jump.
    const auto grey = [=]( int32 columnA, int32 rowA )
    { return std::lrint( 128 + 100 * std::cos( 2 * M_PI * ( xA * columnA + yA * rowA ) / 32 ) ); };
    return eim_testing::picture( 32, 32, grey );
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
        // The map scales its spectrum to length 1, so an element above 0.6 holds more than a third
        // of the squared length. A wave within the range must stand out like this, and leftovers
        // outside it must not.
        const auto isPeaked = [&]( const Values& spectrumA )
        { return *std::max_element( spectrumA.begin(), spectrumA.end() ) > 0.6f; };
        EXPECT_EQ( isPeaked( mapped( std::string( "vop_Fd2AbsVecMap 1.00 " ) + row.range, values ) ), row.isThere );
        // The image map takes the bytes directly and must give the same answer for the same range.
        const ets_FloatVec spectrum = objectOf( std::string( "vop_Fourier32ImgVecMap 1.00 " ) + row.range )
                                          .object<eim_ImageVecMap>()
                                          .map( picture );
        EXPECT_EQ( isPeaked( Values( spectrum.begin(), spectrum.end() ) ), row.isThere );
    }
}

TEST_F( vop_VectorMapTest, PlainPicturesHaveNoSpectrum )
{
    // The range begins above 0 and so leaves out the constant part, which is all that a plain
    // picture has.
    const ebs_ObjectRef map = objectOf( "vop_Fourier32ImgVecMap 1.00 f min = 0.2 f max = 1.6" );
    for( int32 grey = 0; grey < 256; ++grey )
    {
        // 1024 is 32 * 32. Sevenths are mostly not exact in a float, which brings out rounding
        // errors that whole greys could hide.
        const Values plain( 1024, float( grey ) / 7 );
        // Exactly 0 is asked for, as the normalize() that ends the map could stretch the slightest
        // residue to length 1.
        EXPECT_EQ( ets_testing::vecOf( mapped( "vop_Fd2AbsVecMap 1.00 f min = 0.2 f max = 1.6", plain ) ).sqrNorm(),
                   0 );
        eim_ByteImage picture( 32, 32 );
        picture.fill( uint8( grey ) );
        EXPECT_EQ( map.object<eim_ImageVecMap>().map( picture ).sqrNorm(), 0 ) << grey;
    }
}
