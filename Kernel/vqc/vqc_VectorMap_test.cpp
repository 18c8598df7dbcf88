/*
 * Checks the two maps that differ from their vop bases, each built from text and applied to the
 * vector (2, 5), and the error text of an inherited one.
 */
#include "vqc_VectorMap.h"

#include "ebs_testing.h"
#include "vqc_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using vqc_VectorMapTest = Library<vqc_initLib>;

TEST_F( vqc_VectorMapTest, TakesRangesAndSubSpacesInItsOwnWay )
{
    const std::string axis = "ets_FloatMat ets_FloatVecArr version = 1.00 size = 1 ( ets_FloatVec size = 2 ( 1, 0 ) ) ";
    const std::string ones = "adj vec = ets_FloatVec size = 2 ( 1, 1 )";
    // Size -1 means up to the end, and ranges are cut to what exists. Into the sub space only the
    // shift is added: (2, 5) gives (3, 6), and without a sub space (0, 0) gives (1, 1). The last
    // row takes the base class's way, which removes the part along the axis: (0, 5) gives (1, 6).
    const struct
    {
        std::string map;
        std::vector<float> out;
    } rows[] = { { "vqc_SubVecMap 1.00 offs = 1 size = -1", { 5 } },
                 { "vqc_SubVecMap 1.00 offs = 1 size = 4", { 5 } },
                 { "vqc_SubVecMap 1.00 offs = 12 size = -1", {} },
                 { "vqc_PrjVecMap 1.01 sub space = " + axis + "into sub space = true " + ones, { 3, 6 } },
                 { "vqc_PrjVecMap 1.01 sub space = NULL into sub space = true " + ones, { 1, 1 } },
                 { "vqc_PrjVecMap 1.01 sub space = " + axis + "into sub space = false " + ones, { 1, 6 } } };
    for( const auto& row : rows )
    {
        const ets_FloatVec out = objectOf( row.map ).object<ets_VectorMap>().map( arrOf<ets_FloatVec>( { 2, 5 } ) );
        EXPECT_EQ( std::vector<float>( out.begin(), out.end() ), row.out ) << row.map;
    }
    // The offset is refused even for an empty vector, under the name of the vqc class.
    EXPECT_THAT( raised( [] { objectOf( "vqc_PairAvgVecMap 1.00 offs = 0" ).object<ets_VectorMap>().map( {} ); } ),
                 HasSubstr( "vqc_PairAvgVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const:\noffsE "
                            "== 0" ) );
}
