#include "vcr_ClustererCache.h"

#include "vcr_CueInfo.h"
#include "vcr_lib.h"
#include "vcr_SimCache.h"
#include "vcr_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vcr_testing;
using testing::HasSubstr;

using vcr_CacheTest = Library<vcr_initLib>;

namespace
{

constexpr float thr = 0.5f;

// Many cues, of which each pair has a similarity of its own.
struct Crowd
{
    explicit Crowd( int32 countA ) : faces( countA )
    {
        for( int32 i = 0; i < countA; ++i )
            for( int32 j = 0; j < i; ++j )
                relator.sims[{ j, i }] = float( ( 37 * i + 11 * j ) % 40 ) / 40;
        base.relator = &relator;
        base.create( faces.infos, vcr_ALL );
    }
    float sim( int32 index1A, int32 index2A ) const { return relator.sims.at( std::minmax( index1A, index2A ) ); }

    // The row tells all that is similar, and each once.
    void expectRow( const vcr_IdxSimArr& rowA, int32 indexA ) const
    {
        int32 similar = 0;
        for( int32 i = 0; i < base.size(); ++i )
            similar += i != indexA && sim( i, indexA ) > thr;
        EXPECT_EQ( rowA.size(), similar );
        int32 last = -1;
        for( const vcr_IdxSim& pair : rowA )
        {
            EXPECT_GT( pair.index, last );
            EXPECT_EQ( pair.sim, sim( pair.index, indexA ) );
            last = pair.index;
        }
    }

    Faces faces;
    SimTable relator;
    vcr_CueInfoBase base;
};

} // namespace

TEST_F( vcr_CacheTest, KeepsTheBestPairs )
{
    const auto text = []( const vcr_IdxSimArr& pairsA )
    {
        std::string text;
        for( const vcr_IdxSim& pair : pairsA )
            text += std::to_string( pair.index ) + " ";
        return text;
    };
    vcr_IdxSimArr pairs;
    for( const vcr_IdxSim& pair : { vcr_IdxSim{ 1, 0.5f }, { 2, 0.3f }, { 3, 0.7f }, { 4, 0.2f }, { 5, 0.6f } } )
        pairs.insertBounded( pair, 3 );
    EXPECT_EQ( text( pairs ), "1 5 3 " );
    pairs.updateBounded( { 1, 0.65f }, 3 ); // is there
    EXPECT_EQ( text( pairs ), "5 1 3 " );
    pairs.updateBounded( { 7, 0.6f }, 3 ); // not better than the worst
    pairs.updateBounded( { 8, 0.8f }, 3 );
    EXPECT_EQ( text( pairs ), "1 3 8 " );
    EXPECT_EQ( pairs.popLast().index, 8 );
    pairs.reserve( 100 );
    EXPECT_GE( pairs.allocSize(), 100 );
    EXPECT_EQ( text( pairs ), "1 3 " );
}

TEST_F( vcr_CacheTest, HoldsWhatTheMemoryAllows )
{
    const Crowd crowd( 40 );
    vcr_SimCache cache;
    cache.compute( thr, crowd.base );
    EXPECT_EQ( cache.rowsCached(), 40 );
    EXPECT_EQ( crowd.relator.callCount, 40 * 39 / 2 );
    for( int32 i = 0; i < 40; ++i )
        crowd.expectRow( cache.row( i ), i );
    const int64 all = cache.bytes();

    for( const int64 limit : { int64( 0 ), all / 3, all - 1, all } )
    {
        cache.maxCacheBytes = limit;
        cache.compute( thr, crowd.base );
        for( int32 i = 0; i < cache.rowsCached(); ++i )
            crowd.expectRow( cache.row( i ), i );
        const int64 last = 8 * cache.row( cache.rowsCached() - 1 ).size();
        EXPECT_EQ( cache.bytes() > limit, limit < all );
        EXPECT_LE( cache.bytes() - last, limit );
    }
}

TEST_F( vcr_CacheTest, SkipsByRule )
{
    Crowd crowd( 4 );
    for( auto& [pair, sim] : crowd.relator.sims )
        sim = 1;
    const int32 ids[] = { 0, 0, 1, -1 };
    for( int32 i = 0; i < 4; ++i )
        crowd.base[i].id = ids[i];
    const struct
    {
        bool vcr_SkipRules::*rule;
        int64 pairs;
    } rows[] = { { &vcr_SkipRules::bothClustered, 3 },
                 { &vcr_SkipRules::equalClusterId, 5 },
                 { &vcr_SkipRules::unequalClusterId, 1 } };
    for( const auto& row : rows )
    {
        vcr_SimCache cache;
        cache.skip.*row.rule = true;
        cache.compute( thr, crowd.base );
        EXPECT_EQ( cache.bytes(), 8 * 2 * row.pairs );
    }
}

TEST_F( vcr_CacheTest, PartsMakeUpTheWhole )
{
    const Crowd crowd( 100 );
    vcr_ClustererCache whole;
    const int32 ends[] = { 50, 70, 86, 100 };
    for( const int32 part : { 2, 0, 3, 0, 1 } )
    {
        vcr_ClustererCache partial;
        partial.createPartialCache( thr, crowd.base, part, 4 );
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
    whole.createPartialCache( thr, crowd.base, 0, 2 );
    copy.mergeFrom( whole ); // tells nothing new
    for( int32 i = 0; i < 100; ++i )
        crowd.expectRow( copy.row( i ), i );
}

TEST_F( vcr_CacheTest, RefusesPartsThatDoNotFit )
{
    const Crowd crowd( 10 ), other( 11 );
    vcr_ClustererCache cache, partial;
    EXPECT_THAT( raised( [&] { cache.createPartialCache( thr, crowd.base, 2, 2 ); } ),
                 HasSubstr( "partIndexA (2) >= partsA (2)" ) );
    cache.createPartialCache( thr, crowd.base, 1, 2 );
    EXPECT_THAT( raised( [&] { cache.createRawCache( thr, crowd.base, 8, 3 ); } ), HasSubstr( "outside source" ) );
    EXPECT_THAT( raised( [&] { cache.createRawCache( thr, crowd.base, 0, 3 ); } ), HasSubstr( "outside target" ) );
    EXPECT_THAT( raised( [&] { cache.symmetrize(); } ), HasSubstr( "cache is incomplete" ) );
    partial.createPartialCache( thr, other.base, 0, 2 );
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
