#include "vcr_ClustererCache.h"

#include "vcr_lib.h"
#include "vcr_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vcr_testing;
using testing::HasSubstr;

using vcr_ClustererCacheTest = Library<vcr_initLib>;

TEST_F( vcr_ClustererCacheTest, PartsMakeUpTheWhole )
{
    const Crowd crowd( 100 );
    vcr_ClustererCache whole;
    const int32 ends[] = { 50, 70, 86, 100 };
    for( const int32 part : { 2, 0, 3, 0, 1 } )
    {
        vcr_ClustererCache partial;
        partial.createPartialCache( Crowd::thr, crowd.base, part, 4 );
        EXPECT_THAT( written( partial ),
                     HasSubstr( "cached offset =           " + std::to_string( part ? ends[part - 1] : 0 ) ) );
        vcr_ClustererCache sent;
        read( sent, written( partial, esm_IO_BINARY ) );
        whole.mergeFrom( sent );
        whole.mergeFrom( sent ); // is empty now
        ASSERT_EQ( whole.isComplete(), part == 1 );
    }
    whole.symmetrize();
    whole.symmetrize();
    for( int32 i = 0; i < 100; ++i )
        crowd.expectRow( whole.row( i ), i );

    vcr_ClustererCache copy;
    copy.mergeFrom( whole );
    EXPECT_EQ( whole.rows(), 0 );
    whole.createPartialCache( Crowd::thr, crowd.base, 0, 2 );
    copy.mergeFrom( whole ); // tells nothing new
    for( int32 i = 0; i < 100; ++i )
        crowd.expectRow( copy.row( i ), i );
}

TEST_F( vcr_ClustererCacheTest, RefusesPartsThatDoNotFit )
{
    const Crowd crowd( 10 ), other( 11 );
    vcr_ClustererCache cache, partial;
    EXPECT_THAT( raised( [&] { cache.createPartialCache( Crowd::thr, crowd.base, 2, 2 ); } ),
                 HasSubstr( "partIndexA (2) >= partsA (2)" ) );
    cache.createPartialCache( Crowd::thr, crowd.base, 1, 2 );
    EXPECT_THAT( raised( [&] { cache.createRawCache( Crowd::thr, crowd.base, 8, 3 ); } ),
                 HasSubstr( "outside source" ) );
    EXPECT_THAT( raised( [&] { cache.createRawCache( Crowd::thr, crowd.base, 0, 3 ); } ),
                 HasSubstr( "outside target" ) );
    EXPECT_THAT( raised( [&] { cache.symmetrize(); } ), HasSubstr( "cache is incomplete" ) );
    partial.createPartialCache( Crowd::thr, other.base, 0, 2 );
    EXPECT_THAT( raised( [&] { cache.mergeFrom( partial ); } ),
                 HasSubstr( "Rows size mismatch (rowsE = 10, partialCacheA.rows() = 11)" ) );

    const char* const texts[] = {
        "rows = 2",                 // nothing is held: sound
        "rows = 2 cached rows = 1", // without data
        "rows = 2000000000",        // more than memory allows
        "rows = 1 cached rows = 1 data = ebs_ObjectArr size = 1 ebs_ObjectRef to ebs_IntObj 5", // no row
        "rows = 1 cached rows = 1 data = ebs_ObjectArr size = 1 ebs_ObjectRef to vcr_IdxSimArr 1.00 { size = 1 ( 1, 1 "
        ") }",
        "rows = 1 cached offset = 1 cached rows = 1 data = ebs_ObjectArr size = 1 ebs_ObjectRef to vcr_IdxSimArr 1.00 "
        "{ }",
        "rows = 2 symmetric = true" };
    for( const char* const text : texts )
        EXPECT_EQ( raised(
                       [&] {
                           read( *vcr_ClustererCache().clone(),
                                 std::string( "vcr_ClustererCache 1.00 { " ) + text + " }" );
                       } ) == "nothing",
                   text == texts[0] )
            << text;
}
