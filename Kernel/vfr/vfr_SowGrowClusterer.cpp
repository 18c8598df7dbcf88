/*
 * Groups cues into clusters by their pairwise similarity, and brings cues without an id to
 * clusters that exist. A Call gathers what one request needs, and each block of cues gets a
 * Clusters object, whose constructor compares the pairs and keeps the links above the threshold.
 * New clusters need sow, grow, an optional fuse and dissolveSingles in this order, while assigning
 * needs grow alone. Clusters works on places within its block and on its own copy of the ids,
 * which the callers then carry over into the array they were given.
 */
#include "vfr_SowGrowClusterer.h"

#include "ebs_Fields.h"
#include "ebs_FloatArr.h"
#include "ebs_Number.h"
#include "ebs_ObjectCollection.h"
#include "ebs_Sort.h"
#include "evc_Relator.h"

#include <cmath>
#include <numeric>
#include <unordered_map>
#include <unordered_set>

void vfr_SowGrow::fields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    f( "sim thr =                   ", simThr );
    f( "max sim thr =               ", maxSimThr );
    f( "fuse thr =                  ", fuseThr );
    f( "create clusters pairs cap = ", createClustersPairsCap );
    f( "assign clusters pairs cap = ", assignClustersPairsCap );
}

namespace
{

struct Link
{
    int32 cue;
    float sim;
};
constexpr Link noLink = { -1, -std::numeric_limits<float>::infinity() }; // above no threshold

// What all runs of one call have in common.
struct Call
{
    // A threshold below 0 stands for simThr of the settings, so 0 is a real threshold. The stamps
    // start as 0, and no picture rule applies until setStamps has run.
    Call( const vfr_SowGrow& settingsA, float thrA, const evc_Relator& relatorA, const ebs_ObjectCollection& cueArrA )
        : settings( settingsA ), thr( thrA >= 0 ? thrA : settingsA.simThr ), relator( relatorA ),
          cues( evc_cues( cueArrA ) ), stamps( cues.size() )
    {
    }
    void setStamps()
    {
        std::transform( cues.begin(), cues.end(), stamps.begin(),
                        [this]( const evc_Cue* cueA ) { return relator.imageStamp( *cueA ); } );
    }

    const vfr_SowGrow& settings;
    float thr;
    const evc_Relator& relator;
    std::vector<const evc_Cue*> cues;
    std::vector<uint32> stamps; // 0 where pictures don't matter
};

// The clusters of some of the cues, which go by their places among these.
class Clusters
{
public:
    Clusters( const Call& callA, const ebs_IntArr& idArrA, const ebs_IntArr& indexesA );
    void sow();
    void grow();
    void fuse();
    void dissolveSingles();

    // By place, below 0 for none. sow numbers from 0, so in a run that creates clusters the caller
    // must add an offset.
    ebs_IntArr ids;

private:
    void link( int32 cue1A, int32 cue2A, float simA );
    const std::vector<Link>& links( int32 cueA ) const { return linksE[size_t( cueA )]; }
    float weight( float simA ) const { return vfr_simWeight( simA, callE.thr, callE.settings.maxSimThr ); }
    Link bestLink( int32 cueA ) const; // to a cue in a cluster that the cue may join

    const std::vector<int32>& fromSamePicture( int32 cueA ) const; // with the cue itself; none when it is unknown
    bool areAlmostEqual( int32 cue1A, int32 cue2A ) const;
    bool mayJoin( int32 cueA, int32 clusterA ) const;

    const Call& callE;
    // In ascending order of the other cue, because the constructor visits the pairs with i and
    // then j rising. The binary search in areAlmostEqual depends on this.
    std::vector<std::vector<Link>> linksE; // of each cue, by the place of the other one
    std::vector<uint32> stampsE;
    std::unordered_map<uint32, std::vector<int32>> picturesE;
};

Clusters::Clusters( const Call& callA, const ebs_IntArr& idArrA, const ebs_IntArr& indexesA )
    : callE( callA ), linksE( size_t( indexesA.size() ) ), stampsE( linksE.size() )
{
    ids.select( idArrA, indexesA );
    const auto cue = [&]( int32 placeA ) -> const evc_Cue& { return *callA.cues[size_t( indexesA[placeA] )]; };
    for( int32 i = 0; i < ids.size(); ++i )
        if( const uint32 stamp = callA.stamps[size_t( indexesA[i] )] )
        {
            stampsE[size_t( i )] = stamp;
            picturesE[stamp].push_back( i );
        }
    for( int32 i = 0; i < ids.size(); ++i )
        for( int32 j = i + 1; j < ids.size(); ++j )
            if( ids[i] < 0 || ids[j] < 0 ) // others stay where they are, however similar
                link( i, j, callA.relator.sim( cue( i ), cue( j ) ) );
}

void Clusters::link( int32 cue1A, int32 cue2A, float simA )
{
    const uint32 stamp = stampsE[size_t( cue1A )];
    const bool isOnePicture = stamp != 0 && stamp == stampsE[size_t( cue2A )];
    // The negated comparison also turns away a similarity that is not a number. Two cues from one
    // picture get a link only when they are all but equal, so among compared pairs a missing link
    // is enough to keep them apart.
    if( !( simA > callE.thr ) || ( isOnePicture && simA <= callE.settings.maxSimThr ) )
        return;
    linksE[size_t( cue1A )].push_back( { cue2A, simA } );
    linksE[size_t( cue2A )].push_back( { cue1A, simA } );
}

const std::vector<int32>& Clusters::fromSamePicture( int32 cueA ) const
{
    static const std::vector<int32> none;
    const auto picture = picturesE.find( stampsE[size_t( cueA )] );
    return picture == picturesE.end() ? none : picture->second;
}

bool Clusters::areAlmostEqual( int32 cue1A, int32 cue2A ) const
{
    const auto& all = links( cue1A );
    const auto link = std::lower_bound( all.begin(), all.end(), cue2A,
                                        []( const Link& linkA, int32 cueA ) { return linkA.cue < cueA; } );
    return link != all.end() && link->cue == cue2A && link->sim > callE.settings.maxSimThr;
}

// One member from the same picture that is not all but equal shuts the cluster to the cue. A cue
// with stamp 0 has no such members and may join any cluster.
bool Clusters::mayJoin( int32 cueA, int32 clusterA ) const
{
    const auto& others = fromSamePicture( cueA );
    return std::none_of( others.begin(), others.end(),
                         [&]( int32 otherA )
                         { return otherA != cueA && ids[otherA] == clusterA && !areAlmostEqual( cueA, otherA ); } );
}

// Equal similarities go to the cue with the lowest place. When no neighbour fits, the result is
// noLink, whose cue of -1 must not be used as an index.
Link Clusters::bestLink( int32 cueA ) const
{
    Link best = noLink;
    for( const Link& link : links( cueA ) )
        if( ids[link.cue] >= 0 && link.sim > best.sim && mayJoin( cueA, ids[link.cue] ) )
            best = link;
    return best;
}

// The cue with the most and strongest links founds a cluster. Its neighbours, which will follow it, no longer count.
void Clusters::sow()
{
    // Rounding can leave a little of a score after the subtractions below, and leastScore keeps
    // such a rest from founding a cluster. No cue may have a cluster yet, as the ids given here
    // start at 0.
    constexpr float leastScore = 0.0001f, isOut = -1;
    ebs_FloatArr scores;
    for( const std::vector<Link>& links : linksE )
        scores.append( links.empty() ? isOut
                                     : std::accumulate( links.begin(), links.end(), 0.0f,
                                                        [this]( float sumA, const Link& linkA )
                                                        { return sumA + weight( linkA.sim ); } ) );
    for( int32 id = 0;; ++id )
    {
        const int32 seed = scores.maxIndex();
        if( !( scores[seed] > leastScore ) )
            return;
        ids[seed] = id;
        // Neighbours that went out earlier are below 0 and are skipped, so each cue takes its
        // weight off others only once. With a threshold of 0.7 and links 0-1 of 0.95, 0-2 of 0.9
        // and 2-3 of 0.85, cue 0 founds a cluster with 0.25 + 0.2; cue 2 then takes 0.15 off cue
        // 3, which has nothing left to found one with.
        for( const Link& link : links( seed ) )
            if( scores[link.cue] >= 0 )
                for( const Link& next : links( link.cue ) )
                    scores[next.cue] -= weight( next.sim );
        // Later subtractions only lower these scores, so a neighbour of a founder never becomes a
        // founder itself.
        for( const Link& link : links( seed ) )
            scores[link.cue] = isOut;
        scores[seed] = isOut;
    }
}

// One cue after the other joins the cluster that it has the strongest link to.
void Clusters::grow()
{
    const int32 size = ids.size();
    ebs_IntArr order; // first those in clusters
    order.size( size );
    order.fillIndex();
    int32 first = 0;
    for( int32 i = 0; i < size; ++i )
        if( ids[i] >= 0 )
            std::swap( order[first++], order[i] );
    // For each cue without a cluster, its strongest link to a cluster that it may join at this
    // moment. The updates after each arrival keep this true, so that the links need no full search
    // in every round.
    std::vector<Link> best( size_t( size ), noLink );
    const auto bestOf = [&]( int32 cueA ) -> Link& { return best[size_t( cueA )]; };
    for( int32 i = first; i < size; ++i )
        bestOf( order[i] ) = bestLink( order[i] );

    while( true )
    {
        int32 next = -1;
        // noLink is not above this even when the threshold is minus infinity, so a cue without a
        // fitting neighbour is never chosen.
        float sim = callE.thr;
        for( int32 i = first; i < size; ++i )
            if( bestOf( order[i] ).sim > sim )
            {
                next = i;
                sim = bestOf( order[i] ).sim;
            }
        if( next < 0 )
            return;
        const int32 cue = order[next], cluster = ids[bestOf( cue ).cue];
        // This must come before the updates below, since mayJoin takes the newcomer for a member
        // only from here on.
        ids[cue] = cluster;
        std::swap( order[next], order[first++] );

        // The newcomer may shut its cluster to others from its picture, and those whose best link
        // led there search again. The other entries stay valid, because no member leaves a cluster
        // while they grow.
        for( const int32 other : fromSamePicture( cue ) )
            if( ids[other] < 0 && bestOf( other ).cue >= 0 && ids[bestOf( other ).cue] == cluster &&
                !areAlmostEqual( cue, other ) )
                bestOf( other ) = bestLink( other ); // it must go elsewhere now
        for( const Link& link : links( cue ) )
            if( ids[link.cue] < 0 && link.sim > bestOf( link.cue ).sim && mayJoin( link.cue, cluster ) )
                bestOf( link.cue ) = { cue, link.sim };
    }
}

// Joins clusters with many links between them, to the larger one. Links and sizes are those from before.
void Clusters::fuse()
{
    const ebs_IntArr before = ids;
    ebs_IntArr sizes, linkCounts;
    sizes.size( ids.max() + 1 );
    sizes.fill( 0 );
    for( const int32 id : before )
        if( id >= 0 )
            ++sizes[id];
    const ebs_IntArr order = ebs_IntArr().sortIndex( sizes, ebs_DESCENDING );
    linkCounts.size( sizes.size() );
    for( int32 i = 0; i < order.size(); ++i )
    {
        linkCounts.fill( 0 );
        for( int32 cue = 0; cue < before.size(); ++cue )
            if( before[cue] == order[i] )
                for( const Link& link : links( cue ) )
                    if( before[link.cue] >= 0 )
                        ++linkCounts[before[link.cue]];
        // Only clusters that come later, and so are not larger, are measured against their own
        // size. With 3 links to a cluster of 4, a fuseThr of 0.5 joins them, since 3 > 2, but 0.75
        // does not, since 3 is not above 3.
        for( int32 j = i + 1; j < order.size(); ++j )
            if( float( linkCounts[order[j]] ) > float( sizes[order[j]] ) * callE.settings.fuseThr )
                ids.replace( order[j], order[i] );
    }
}

// A cue that is alone in its cluster joins its best neighbour, and the ids above close the gap.
void Clusters::dissolveSingles()
{
    // Going down, the ids above are settled and only have to close the gap. With ids 0, 0, 1, 2, 2
    // the third cue is alone: the 2s become 1, and it takes the id of its best neighbour or is
    // left with -1.
    for( int32 id = ids.max(); id >= 0; --id )
    {
        if( ids.count( id ) > 1 )
            continue;
        const int32 single = ids.index( id );
        for( int32& other : ids )
            other -= other > id;
        // This is so when nobody has the id, as after fuse has emptied a cluster. The gap is
        // closed by now, and there is no cue to place.
        if( single == ids.size() )
            continue;
        // Its old id may now belong to the cluster that moved down, so the cue must lose it even
        // if it finds no neighbour.
        ids[single] = -1;
        const Link link = bestLink( single );
        if( link.cue >= 0 )
            ids[single] = ids[link.cue];
    }
}

// Blocks of equal size, the last one first. That one also takes what is left over.
template<class Work>
void eachBlock( const ebs_IntArr& indexesA, int32 maxSizeA, const Work& workA )
{
    // There must be at least one index and a maxSizeA of at least 1, which both callers see to. 25
    // indexes and a size of 10 give 24 / 10 + 1 = 3 blocks of 25 / 3 = 8, and the last one gets 9.
    const int32 count = ( indexesA.size() - 1 ) / maxSizeA + 1, size = indexesA.size() / count;
    for( int32 i = count - 1; i >= 0; --i )
    {
        ebs_IntArr block;
        block.subArr( indexesA, i * size, i == count - 1 ? indexesA.size() : size );
        workA( block );
    }
}

} // namespace

// Above maxThrA the excess shrinks with the distance to 1, but to no less than a hundredth. With
// thresholds of 0.7 and 0.98, a similarity of 0.9 weighs 0.2, and one of 1 weighs 0.3 * 0.01 =
// 0.003.
float vfr_simWeight( float simA, float thrA, float maxThrA )
{
    const float excess = std::max( simA - thrA, 0.0f );
    return simA > maxThrA ? excess * std::max( 1 - simA, 0.01f ) : excess;
}

void vfr_splitClusters( ebs_IntArr& idArrA, int32 maxClusterSizeA )
{
    if( maxClusterSizeA <= 0 || idArrA.size() == 0 )
        return;
    // Going down, raising the ids above makes room without touching clusters that still wait. With
    // a limit of 2, a cluster 0 of five needs ( 5 - 1 ) / 2 + 1 = 3 parts: its members get 0, 1,
    // 2, 0 and 1 in turn, and cluster 1 becomes 3.
    for( int32 cluster = idArrA.max(); cluster >= 0; --cluster )
    {
        const int32 size = idArrA.count( cluster );
        if( size <= maxClusterSizeA )
            continue;
        const int32 parts = ( size - 1 ) / maxClusterSizeA + 1;
        int32 member = 0;
        for( int32& id : idArrA )
            if( id == cluster )
                id += member++ % parts;
            else if( id > cluster )
                id += parts - 1;
    }
}

int32 vfr_nextClusterId( const ebs_IntArr& idArrA, int32 countA )
{
    const int32 last = std::max( idArrA.max(), -1 );
    // Compared by subtraction, because last + countA could overflow.
    if( last >= std::numeric_limits<int32>::max() - countA )
        ert_raiseError( "vfr_nextClusterId: no ids are left above %i", last );
    return last + 1;
}

// Both callers run this before they write an id, so a refused call leaves the array as it was. In
// createClusters a cap of 0 would lead to a division by zero in eachBlock.
void vfr_SowGrow::check( const ebs_ObjectCollection& cueArrA, const ebs_IntArr& idArrA, int32 pairsCapA ) const
{
    if( idArrA.size() != cueArrA.size() )
        ert_raiseError( "%s: there are %i ids for %i cues", classId().name(), idArrA.size(), cueArrA.size() );
    if( pairsCapA < 1 && pairsCapA != -1 )
        ert_raiseError( "%s: a pairs cap of %i allows no comparison", classId().name(), pairsCapA );
}

int32 vfr_SowGrow::createClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                                   float thrA, int32 maxClusterSizeA ) const
{
    if( cueArrA.size() == 0 )
        return 0;
    const int32 cap = createClustersPairsCap;
    check( cueArrA, idArrA, cap );
    const ebs_IntArr unassigned = idArrA.indexLess( 0 );
    if( unassigned.size() == 0 )
        return 0;
    // Each new cluster has at least one of these cues, so there can't be more clusters than that.
    const int32 firstId = vfr_nextClusterId( idArrA, unassigned.size() );
    Call call( *this, thrA, relatorA, cueArrA );
    if( usesStamps() )
        call.setStamps();
    int32 count = 0;
    const auto create = [&]( const ebs_IntArr& indexesA )
    {
        Clusters clusters( call, idArrA, indexesA );
        clusters.sow();
        clusters.grow();
        if( fuseThr < 1 )
            clusters.fuse();
        clusters.dissolveSingles();
        vfr_splitClusters( clusters.ids, maxClusterSizeA );
        for( int32 i = 0; i < indexesA.size(); ++i )
            if( clusters.ids[i] >= 0 )
                idArrA[indexesA[i]] = firstId + count + clusters.ids[i];
        // The next block numbers on from here. Without a cluster the highest id may be any
        // negative one, such as -7, and the bound of -1 makes the sum 0.
        count += std::max( clusters.ids.max(), -1 ) + 1;
    };
    // A block of n cues has fewer than n * n pairs, so the root of the cap is a fitting size: 5000
    // for 25000000.
    eachBlock( unassigned, cap == -1 ? unassigned.size() : int32( std::sqrt( double( cap ) ) ), create );
    return count;
}

int32 vfr_SowGrow::assignClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                                   float thrA ) const
{
    if( cueArrA.size() == 0 )
        return 0;
    const int32 cap = assignClustersPairsCap;
    check( cueArrA, idArrA, cap );
    const ebs_IntArr unassigned = idArrA.indexLess( 0 ), assigned = idArrA.indexGreaterEqual( 0 );
    // The block size b solves b * ( assigned + b ) = cap. With 20 assigned cues and a cap of 50 it
    // is sqrt( 100 + 50 ) - 10, about 2.2, and so 2. When the assigned cues alone use up the cap
    // it comes to 0, and nothing is assigned.
    const double half = assigned.size() / 2.0;
    const int32 blockSize = cap == -1 ? unassigned.size() : ebs_toInt32( std::sqrt( half * half + cap ) - half );
    if( unassigned.size() == 0 || assigned.size() == 0 || blockSize == 0 )
        return 0;
    Call call( *this, thrA, relatorA, cueArrA );
    if( usesStamps() )
        call.setStamps();
    const auto assign = [&]( const ebs_IntArr& indexesA )
    {
        Clusters clusters( call, idArrA, indexesA );
        clusters.grow();
        // Writing back all places is harmless: grow changes no id from 0 up, and a cue that found
        // nothing keeps its negative one.
        for( int32 i = 0; i < indexesA.size(); ++i )
            idArrA[indexesA[i]] = clusters.ids[i];
    };
    if( unassigned.size() <= blockSize )
    {
        ebs_IntArr all;
        all.range( 0, idArrA.size() - 1 );
        assign( all );
        return unassigned.size() - idArrA.countLess( 0 );
    }
    // Each block meets the cues that had an id when the call began. What earlier blocks assigned
    // attracts nobody here, apart from the cues added below for their picture, which count as full
    // members.
    const auto assignBlock = [&]( const ebs_IntArr& blockA )
    {
        ebs_IntArr indexes = assigned;
        std::unordered_set<uint32> pictures;
        for( const int32 index : blockA )
        {
            indexes.append( index );
            pictures.insert( call.stamps[size_t( index )] );
        }
        // Who came to a cluster in an earlier block keeps others from the same picture out of it.
        for( const int32 index : unassigned )
            if( const uint32 stamp = call.stamps[size_t( index )];
                stamp && idArrA[index] >= 0 && pictures.count( stamp ) )
                indexes.append( index );
        assign( indexes );
    };
    eachBlock( unassigned, blockSize, assignBlock );
    return unassigned.size() - idArrA.countLess( 0 );
}

// Each cue that is picked is as similar to the picked ones as the others are on average. So there are typical ones
// among them and odd ones.
int32 vfr_SowGrow::createClusterSubSet( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA,
                                        int32 maxSubSetSizeA, ebs_IntArr& indexArrA ) const
{
    const int32 size = cueArrA.size(), subSetSize = std::clamp( maxSubSetSizeA, 0, size );
    indexArrA.size( size );
    indexArrA.fillIndex();
    if( subSetSize == size || subSetSize == 0 )
    {
        indexArrA.size( subSetSize );
        return subSetSize;
    }
    const std::vector<const evc_Cue*> cues = evc_cues( cueArrA );
    const auto sim = [&]( int32 index1A, int32 index2A )
    { return relatorA.sim( *cues[size_t( index1A )], *cues[size_t( index2A )] ); };

    ebs_FloatArr scores;
    scores.size( size );
    scores.fill( 0 );
    for( int32 i = 0; i < size; ++i )
        for( int32 j = i + 1; j < size; ++j )
        {
            const float score = sim( i, j );
            scores[i] += score * score;
            scores[j] += score * score;
        }
    int32 pick = scores.maxIndex();
    // From here on the scores go by position in indexArrA, and each is the highest similarity to a
    // picked cue.
    scores.fill( std::numeric_limits<float>::lowest() );
    for( int32 picked = 0;; )
    {
        // Picked cues gather at the front. The score of the cue that has to make way moves along
        // with it, and the picked place gets 0 so that it adds nothing to the sum below.
        std::swap( indexArrA[picked], indexArrA[pick] );
        scores[pick] = scores[picked];
        scores[picked] = 0;
        if( ++picked == subSetSize )
            break;
        for( int32 i = picked; i < size; ++i )
            scores[i] = std::max( scores[i], sim( indexArrA[picked - 1], indexArrA[i] ) );
        // For scores of 0.9, 0.5 and 0.4 the mean is 0.6, and the cue with 0.5 is picked. Of
        // equally distant ones the first wins.
        const double mean = std::accumulate( scores.begin(), scores.end(), 0.0 ) / ( size - picked );
        const auto distance = [&]( int32 indexA ) { return std::abs( scores[indexA] - mean ); };
        pick = picked;
        for( int32 i = picked + 1; i < size; ++i )
            if( distance( i ) < distance( pick ) )
                pick = i;
    }
    indexArrA.size( subSetSize, true );
    return subSetSize;
}
