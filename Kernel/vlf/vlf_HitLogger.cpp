/*
 * Groups weighted hits into clusters. add links each new hit to the nearest heavier one and
 * relinks lighter ones to it, keeping a list ordered by falling weight; cluster walks down that
 * list and replaces the links by links to the heaviest hit; avgHit then averages the members of a
 * cluster. Hits stay where they were put and are referred to by index.
 */
#include "vlf_HitLogger.h"

#include "ebs_Fields.h"

#include <cfloat>

vlf_Hit::vlf_Hit( const ets_Float2DVec& posA, float weightA ) : weight( weightA )
{
    vec.append( posA.x );
    vec.append( posA.y );
}

void vlf_Hit::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "vec =        ", vec );
            f( "weight =     ", weight );
            f( "parent idx = ", parentIdx );
            f( "parent dev = ", parentDev );
            f( "cluster id = ", clusterId );
        } );
}

void vlf_HitLogger::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "collect distance = ", collectDistanceE );
            f( "prune distance =   ", pruneDistanceE );
            f( "min weight =       ", minWeightE );
            f( "pre alloc =        ", preAllocE );
        } );
}

float vlf_HitLogger::distance( const vlf_Hit& hit1A, const vlf_Hit& hit2A ) const
{
    if( *distanceE )
        return ( *distanceE )( hit1A, hit2A );
    double sum = 0;
    const ets_FloatVec &vec1 = hit1A.vec, &vec2 = hit2A.vec;
    // Coordinates that only one of the two has are ignored.
    for( int32 i = 0; i < std::min( vec1.size(), vec2.size() ); ++i )
    {
        const double offset = double( vec1[i] ) - vec2[i];
        sum += offset * offset;
    }
    return float( sum );
}

void vlf_HitLogger::add( const vlf_Hit& hitA )
{
    // cluster has replaced the links to the nearest heavier hit by links to the roots, so further
    // hits cannot be added to the old ones.
    if( clusterCount() )
        clear();
    // Negated, so that a weight that is not a number is dropped too; it would spoil the order.
    if( !( hitA.weight >= minWeightE ) )
        return;
    auto& [hits, order, clusters] = *foundE;
    if( hits.size() >= 65536 ) // each is compared with all others: only damaged models go on like this
        ert_raiseError( "%s:\ntoo many hits", "void vlf_HitLogger::add( const vlf_Hit& hitA )" );
    const size_t reserved = size_t( std::clamp( preAllocE, 0, 1024 ) ); // the number comes from data
    hits.reserve( reserved );
    order.reserve( reserved );

    const auto index = int32( hits.size() );
    hits.push_back( hitA );
    vlf_Hit& hit = hits.back();
    hit.parentIdx = index;
    // The limit to beat: a link needs a distance strictly below it, so with a collect distance of
    // 0 each hit stays alone.
    hit.parentDev = collectDistanceE * collectDistanceE;
    auto next = order.begin();
    // Stops at the first hit of equal weight, so the new one goes in front of its equals and may
    // become their parent.
    for( ; next != order.end() && hits[*next].weight > hit.weight; ++next )
    {
        const float dev = distance( hit, hits[*next] );
        if( dev < hit.parentDev )
        {
            hit.parentIdx = *next;
            hit.parentDev = dev;
        }
    }
    for( auto lighter = next; lighter != order.end(); ++lighter )
    {
        vlf_Hit& other = hits[*lighter];
        const float dev = distance( hit, other );
        if( dev < other.parentDev )
        {
            other.parentIdx = index;
            other.parentDev = dev;
        }
    }
    // Inserted last, since this invalidates next and would bring the new hit into the comparisons
    // above.
    order.insert( next, index );
}

int32 vlf_HitLogger::cluster()
{
    const float pruneLimit = pruneDistanceE >= 0 ? pruneDistanceE * pruneDistanceE : FLT_MAX;
    auto& [hits, order, clusters] = *foundE;
    clusters.clear();
    for( const int32 index : order )
    {
        vlf_Hit& hit = hits[index];
        if( hit.parentIdx == index )
        {
            hit.clusterId = int32( clusters.size() );
            clusters.emplace_back( 1, index );
            continue;
        }
        // Heavier hits come first, so the parent already points to its root and one step is
        // enough. With weights 4, 3, 1 at 0, 2, 4 and a collect distance of 3, the last hit goes
        // from the second to the first. A pruned hit still passes the root on to its followers.
        hit.parentIdx = hits[hit.parentIdx].parentIdx;
        const vlf_Hit& root = hits[hit.parentIdx];
        hit.parentDev = distance( hit, root );
        const bool isNear = hit.parentDev <= pruneLimit;
        hit.clusterId = isNear ? root.clusterId : -1;
        if( isNear )
            clusters[root.clusterId].push_back( index );
    }
    return clusterCount();
}

vlf_Hit vlf_HitLogger::avgHit( int32 clusterIndexA ) const
{
    if( clusterIndexA < 0 || clusterIndexA >= clusterCount() )
        ert_raiseError( "%s:\nindex out of range", "vlf_Hit vlf_HitLogger::avgHit( int32 clusterIndexA ) const" );
    const std::vector<int32>& members = foundE->clusters[clusterIndexA];
    // cluster puts the root in first, so a cluster is never empty.
    const vlf_Hit& root = foundE->hits[members[0]];
    ets_FloatVec offset;
    float weight = root.weight;
    for( size_t i = 1; i < members.size(); ++i )
    {
        const vlf_Hit& hit = foundE->hits[members[i]];
        weight += hit.weight;
        offset += ets_floatVecScaled( ets_floatVecDiff( hit.vec, root.vec ), hit.weight );
    }
    // With a total of 0 or less the sum of weighted offsets stays undivided.
    if( weight > 0 )
        offset *= 1 / weight;
    return { ets_floatVecSum( root.vec, offset ), weight };
}

void vlf_HitLogger::clear()
{
    foundE->hits.clear();
    foundE->order.clear();
    foundE->clusters.clear();
}
