#include "vcr_DistributedClusterer.h"

#include "ebs_Fields.h"
#include "vcr_DistributedClustererJob.h"
#include "vcr_Grouping.h"

namespace
{

// The same with a row for each cue, which allows short cuts.
class Grouping : public vcr_Grouping
{
public:
    using vcr_Grouping::vcr_Grouping;

protected:
    int32 plantSeeds() override;
    void grow( int32 placedA ) override;

private:
    float density( int32 indexA ) const { return baseE[indexA].density; }
};

// What a seed absorbs is looked at only once more.
int32 Grouping::plantSeeds()
{
    std::vector<int32> candidates = poolE;
    int32 seeds = 0;
    for( ;; ++seeds )
    {
        int32 densest = -1;
        for( size_t i = 0; i < candidates.size(); )
            if( density( candidates[i] ) == 0 )
            {
                candidates[i] = candidates.back();
                candidates.pop_back();
            }
            else
            {
                if( densest < 0 || density( candidates[i] ) > density( densest ) )
                    densest = candidates[i];
                ++i;
            }
        if( densest < 0 || density( densest ) <= leastDensity )
            break;
        plant( densest, seeds );
    }
    auto front = poolE.begin();
    for( int32& index : poolE )
        if( isPlaced( index ) )
            std::swap( index, *front++ );
    return seeds;
}

// Where no cue repels another one, none loses its place among the nearest.
void Grouping::grow( int32 placedA )
{
    if( baseE.hasRepelIds() )
    {
        vcr_Grouping::grow( placedA );
        return;
    }
    constexpr int32 limit = 64;
    vcr_IdxSimArr nearest;
    for( ;; )
    {
        if( nearest.size() == 0 )
            for( const int32 index : poolE )
                if( simsE[size_t( index )] >= thrE )
                    nearest.insertBounded( { index, simsE[size_t( index )] }, limit );
        if( nearest.size() == 0 )
            return;
        const int32 placed = nearest.popLast().index;
        place( placed );
        attractOthers( placed );
        for( const vcr_IdxSim& pair : *rowsE[size_t( placed )] )
            nearest.updateBounded( { pair.index, simsE[size_t( pair.index )] }, limit );
    }
}

} // namespace

void vcr_DistributedClusterer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "min sim thr =        ", minSimThrE );
            f( "max sim thr =        ", maxSimThrE );
            f( "threads =            ", threadsE );
            f( "cache =              ", cacheE );
            f( "fallback clusterer = ", fallbackClustererE );
        } );
}

bool vcr_DistributedClusterer::createCache( float thrA, const vcr_CueInfoBase& cueInfoBaseA,
                                            const ebs_String& cacheFunctionA, vcr_ClustererCache& cacheA ) const
{
    constexpr char function[] =
        "bool vcr_DistributedClusterer::createCache( float thrA, const vcr_CueInfoBase& cueInfoBaseA, const "
        "ebs_String& cacheFunctionA, vcr_ClustererCache& cacheA ) const";
    if( cacheE && !cacheE.as<vcr_ClustererCache>() )
        ert_raiseError( "%s:\ninvalid cache object (%s)", function, cacheE.get()->classId().name() );
    const vcr_DistributedClustererJob job( thrA, cueInfoBaseA, cacheFunctionA, threadsE );
    vcr_DistributedClustererJobResult result;
    if( !processorE )
        job.run( result );
    else if( !processorE->process( job, result ) )
        return false;
    result.checkJob( job.jobId(), cacheFunctionA, function );
    cacheA = std::move( result.cache() );
    if( cacheA.rows() != cueInfoBaseA.size() )
        ert_raiseError( "%s:\ncache is incomplete", function );
    cacheA.symmetrize();
    *memoryUsageE = int64( sizeof( vcr_IdxSim ) ) * cacheA.cachedValues();
    return true;
}

bool vcr_DistributedClusterer::group( const char* functionA, float thrA, vcr_CueInfoBase& baseA,
                                      const Work& workA ) const
{
    vcr_ClustererCache cache;
    if( !createCache( thrA, baseA, functionA, cache ) )
        return false;
    vcr_Grouping::Rows rows;
    for( int32 i = 0; i < cache.rows(); ++i )
        rows.push_back( &cache.row( i ) );
    Grouping grouping( baseA, std::move( rows ), thrA, maxSimThrE );
    workA( grouping );
    return true;
}
