#include "vcr_Clusterer.h"

#include "ebs_Fields.h"
#include "vcr_Grouping.h"
#include "vcr_SimCache.h"

void vcr_Clusterer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "min sim thr =        ", minSimThrE );
            f( "max sim thr =        ", maxSimThrE );
            f( "threads =            ", threadsE );
            f( "memory limit =       ", memoryLimitE );
            f( "min cache coverage = ", minCacheCoverageE );
            f( "cache =              ", cacheE );
            f( "fallback clusterer = ", fallbackClustererE );
        } );
}

bool vcr_Clusterer::group( const char* functionA, float thrA, vcr_CueInfoBase& baseA, const Work& workA ) const
{
    vcr_SimCache cache;
    if( cacheE && !cacheE.as<vcr_SimCache>() )
        ert_raiseError( "int32 vcr_Clusterer::%s( float thrA, vcr_CueInfoBase& cueInfoBaseA ) const:\ninvalid cache "
                        "object (%s)",
                        functionA, cacheE.get()->classId().name() );
    if( cacheE )
        cache.skip = cacheE.as<vcr_SimCache>()->skip;
    cache.skip.add( functionA );
    cache.maxCacheBytes = memoryLimitE;
    cache.compute( thrA, baseA, threadPoolE, threadsE );

    *memoryUsageE = cache.bytes();
    *coverageE = float( cache.rowsCached() ) / float( std::max( baseA.size(), 1 ) );
    if( *coverageE < minCacheCoverageE )
        return false;
    vcr_Grouping::Rows rows;
    for( int32 i = 0; i < cache.rowsCached(); ++i )
        rows.push_back( &cache.row( i ) );
    vcr_Grouping grouping( baseA, std::move( rows ), thrA, maxSimThrE );
    workA( grouping );
    return true;
}
