#include "vcr_SimCache.h"

#include "vcr_lib.h"
#include "vcr_testing.h"

using namespace vcr_testing;

using vcr_SimCacheTest = ebs_testing::Library<vcr_initLib>;

TEST_F( vcr_SimCacheTest, HoldsWhatTheMemoryAllows )
{
    const Crowd crowd( 40 );
    vcr_SimCache cache;
    cache.compute( Crowd::thr, crowd.base );
    EXPECT_EQ( cache.rowsCached(), 40 );
    EXPECT_EQ( crowd.relator.callCount, 40 * 39 / 2 );
    for( int32 i = 0; i < 40; ++i )
        crowd.expectRow( cache.row( i ), i );
    const int64 all = cache.bytes();

    for( const int64 limit : { int64( 0 ), all / 3, all - 1, all } )
    {
        cache.maxCacheBytes = limit;
        cache.compute( Crowd::thr, crowd.base );
        for( int32 i = 0; i < cache.rowsCached(); ++i )
            crowd.expectRow( cache.row( i ), i );
        const int64 last = 8 * cache.row( cache.rowsCached() - 1 ).size();
        EXPECT_EQ( cache.bytes() > limit, limit < all );
        EXPECT_LE( cache.bytes() - last, limit );
    }
}

TEST_F( vcr_SimCacheTest, SkipsByRule )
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
        cache.compute( Crowd::thr, crowd.base );
        EXPECT_EQ( cache.bytes(), 8 * 2 * row.pairs );
    }
}
