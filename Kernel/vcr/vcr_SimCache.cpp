#include "vcr_SimCache.h"

#include "ebs_Fields.h"
#include "vcr_CueInfo.h"

#include <vector>

void vcr_SimCache::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "max cache bytes =       ", maxCacheBytes );
            f( "skip both clustered =   ", skip.bothClustered );
            f( "skip equal cluster id = ", skip.equalClusterId );
            f( "skip unequal cluster id = ", skip.unequalClusterId );
        } );
}

void vcr_SimCache::compute( float thrA, const vcr_CueInfoBase& baseA )
{
    computedE.clear();
    auto& [rows, rowsCached, bytes] = *computedE;
    const int32 count = baseA.size();
    rows.size( count );

    // Each pair is compared for the first of its cues. The other one's row begins with a place for it.
    std::vector<int32> places( size_t( count ), 0 );
    vcr_IdxSimArr later;
    while( rowsCached < count && ( maxCacheBytes == -1 || bytes <= maxCacheBytes ) )
    {
        later.size( 0 );
        skip.appendSimilar( baseA, rowsCached, rowsCached + 1, count, thrA, later );
        for( const vcr_IdxSim& pair : later )
            ++places[size_t( pair.index )];
        vcr_IdxSimArr& row = rows[rowsCached];
        const int32 earlier = places[size_t( rowsCached )];
        row.size( earlier + later.size() );
        std::copy( later.begin(), later.end(), row.begin() + earlier );
        bytes += int64( sizeof( vcr_IdxSim ) ) * row.size();
        ++rowsCached;
    }

    std::vector<int32> filled( size_t( rowsCached ), 0 );
    for( int32 i = 0; i < rowsCached; ++i )
        for( int32 k = places[size_t( i )]; k < rows[i].size() && rows[i][k].index < rowsCached; ++k )
        {
            const vcr_IdxSim& pair = rows[i][k];
            rows[pair.index][filled[size_t( pair.index )]++] = { i, pair.sim };
        }
}
