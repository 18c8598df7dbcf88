/*
 * Holds two older relators whose settings can still be described but whose data can no longer be
 * read, as both read methods raise an error. vfr_SowGrowClusterRelator also clusters by itself: it
 * computes a full table of similarities, lets sow found clusters in it and lets grow fill them.
 * The table goes by place among the chosen cues, so ids are worked out by place too and are
 * carried over where the two differ. No cap limits the number of pairs here.
 */
#include "vfr_SowGrowRelators.h"

#include "ebs_Fields.h"
#include "ebs_FloatArr.h"
#include "ebs_ObjectCollection.h"

// Being marked as not returning, it lets the read methods end without a return value.
[[noreturn]] static void refuseData( const char* functionA, const ebs_ClassId& cidA )
{
    ert_raiseError( "%s:\n%s is deprecated and can no longer be used. It stood in the old relator model file; please "
                    "load its successor, which holds a clusterer and a cluster relator.",
                    functionA, cidA.name() );
}

esm_InStream& vfr_SowGrowClusterRelator::read( esm_InStream& )
{
    refuseData( "esm_InStream& vfr_SowGrowClusterRelator::read( esm_InStream& inA )", record() );
}

esm_InStream& vfr_AdvancedSowGrowRelator::read( esm_InStream& )
{
    refuseData( "esm_InStream& vfr_AdvancedSowGrowRelator::read( esm_InStream& inA )", record() );
}

void vfr_SowGrowClusterRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "min sow sim thr = ", minSowSimThrE );
    f( "max sow sim thr = ", maxSowSimThrE );
    f( "grow sim thr =    ", growSimThrE );
}

// The values live in the clusterer and the cluster relator that this class holds, so the fields
// reach straight into their members.
void vfr_AdvancedSowGrowRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "sim thr =                    ", clustererE.simThr );
    f( "max sim thr =                ", clustererE.maxSimThr );
    f( "fuse thr =                   ", clustererE.fuseThr );
    f( "create clusters pairs cap =  ", clustererE.createClustersPairsCap );
    f( "assign clusters pairs cap =  ", clustererE.assignClustersPairsCap );
    f( "compare clusters pairs cap = ", clusterRelatorE.compareClustersPairsCap );
    f( "compare clusters norm =      ", clusterRelatorE.compareClustersNorm );
    f( "compare to cluster norm =    ", clusterRelatorE.compareToClusterNorm );
}

// The similarities of some of the cues, each to each.
using Sims = std::vector<ebs_FloatArr>;

static Sims simsOf( const ebs_ObjectCollection& cueArrA, const ebs_IntArr& indexesA, const evc_Relator& relatorA )
{
    const int32 size = indexesA.size();
    Sims sims{ size_t( size ) };
    for( int32 i = 0; i < size; ++i )
    {
        ebs_FloatArr& row = sims[size_t( i )];
        row.size( size );
        // The rows above are complete by now, so the lower half is copied from them. The relator
        // is asked once for each pair, n * ( n - 1 ) / 2 times in all, and its answer is taken to
        // hold in both directions.
        for( int32 j = 0; j < i; ++j )
            row[j] = sims[size_t( j )][i];
        row[i] = 1;
        for( int32 j = i + 1; j < size; ++j )
            row[j] = relatorA.sim( evc_cueAt( cueArrA, indexesA[i] ), evc_cueAt( cueArrA, indexesA[j] ) );
    }
    return sims;
}

// The cue that is most similar to the others founds a cluster; those similar to it found none.
static void sow( const Sims& simsA, float thrA, float maxThrA, ebs_IntArr& idsA )
{
    ebs_IntArr candidates;
    candidates.range( 0, idsA.size() - 1 );
    // Summed anew in each round over the candidates that are left, so cues that went out no longer
    // count.
    const auto score = [&]( int32 cueA )
    {
        float sum = 0;
        for( const int32 other : candidates )
            if( other != cueA )
                sum += vfr_simWeight( simsA[size_t( cueA )][other], thrA, maxThrA );
        return sum;
    };
    for( int32 id = 0;; ++id )
    {
        int32 seed = -1;
        // Only a sum above 0 makes a founder, so a cue without a similarity above the threshold
        // among the candidates never becomes one.
        float best = 0;
        for( const int32 candidate : candidates )
            if( const float sum = score( candidate ); sum > best )
            {
                seed = candidate;
                best = sum;
            }
        if( seed < 0 )
            return;
        idsA[seed] = id;
        // The last candidate fills the gap of the one removed. Going backwards, that one has been
        // checked already, so none is skipped.
        for( int32 i = candidates.size() - 1; i >= 0; --i )
            if( candidates[i] == seed || simsA[size_t( seed )][candidates[i]] > thrA )
            {
                candidates[i] = candidates[candidates.size() - 1];
                candidates.size( candidates.size() - 1, true );
            }
    }
}

// One cue after the other joins the cluster of the cue that it is most similar to. How many do.
template<class Accept>
static int32 grow( const Sims& simsA, ebs_IntArr& idsA, const Accept& acceptsA )
{
    // The similarity of a cue that has no nearest member yet. Only values above it attract a cue,
    // so whoever is chosen below has a valid entry in nearest.
    constexpr float leastSim = -1;
    const int32 size = idsA.size();
    ebs_IntArr nearest;
    nearest.size( size );
    nearest.fill( -1 );
    const auto simOf = [&]( int32 cueA )
    { return nearest[cueA] < 0 ? leastSim : simsA[size_t( cueA )][nearest[cueA]]; };
    const auto attract = [&]( int32 memberA )
    {
        for( int32 i = 0; i < size; ++i )
            if( idsA[i] < 0 && simsA[size_t( i )][memberA] > simOf( i ) )
                nearest[i] = memberA;
    };
    for( int32 i = 0; i < size; ++i )
        if( idsA[i] >= 0 )
            attract( i );
    for( int32 count = 0;; ++count )
    {
        int32 next = -1;
        for( int32 i = 0; i < size; ++i )
            if( idsA[i] < 0 && simOf( i ) > ( next < 0 ? leastSim : simOf( next ) ) )
                next = i;
        // The most similar cue is asked about first. As both callers accept from a threshold
        // upwards, its refusal settles the matter for all the others.
        if( next < 0 || !acceptsA( simOf( next ) ) )
            return count;
        // The id must be set before attract runs, or the cue would be drawn to itself by its
        // similarity of 1.
        idsA[next] = idsA[nearest[next]];
        attract( next );
    }
}

static void checkSizes( const ebs_ObjectCollection& cueArrA, const ebs_IntArr& idArrA )
{
    if( idArrA.size() != cueArrA.size() )
        ert_raiseError( "vfr_SowGrowClusterRelator: there are %i ids for %i cues", idArrA.size(), cueArrA.size() );
}

int32 vfr_SowGrowClusterRelator::createClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA,
                                                 ebs_IntArr& idArrA, float thrA, int32 maxClusterSizeA ) const
{
    checkSizes( cueArrA, idArrA );
    const ebs_IntArr unassigned = idArrA.indexLess( 0 );
    if( unassigned.size() == 0 )
        return 0;
    const int32 firstId = vfr_nextClusterId( idArrA, unassigned.size() );
    const Sims sims = simsOf( cueArrA, unassigned, relatorA );
    ebs_IntArr ids;
    ids.size( unassigned.size() );
    ids.fill( -1 );
    // A threshold from the caller replaces both the one for founding and the one for growing.
    // Otherwise the two settings apply separately.
    sow( sims, thrA >= 0 ? thrA : minSowSimThrE, maxSowSimThrE, ids );
    const float growThr = thrA >= 0 ? thrA : growSimThrE;
    grow( sims, ids, [=]( float simA ) { return simA > growThr; } );

    int32 count = 0;
    // Numbers the clusters without gaps and takes the id from cues that are alone; they are not
    // offered another cluster. Clusters of 2, 1 and 3 members become 0, none and 1. As count never
    // exceeds id, a new number cannot clash with a cluster that is still to come.
    for( int32 id = 0, last = ids.max(); id <= last; ++id )
        ids.replace( id, ids.count( id ) > 1 ? count++ : -1 );
    vfr_splitClusters( ids, maxClusterSizeA );
    for( int32 i = 0; i < ids.size(); ++i )
        if( ids[i] >= 0 )
            idArrA[unassigned[i]] = firstId + ids[i];
    // Taken after the split, so the parts count as clusters of their own. If none was formed, the
    // highest id is -1 and the result is 0.
    return ids.max() + 1;
}

int32 vfr_SowGrowClusterRelator::assignClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA,
                                                 ebs_IntArr& idArrA, float thrA ) const
{
    checkSizes( cueArrA, idArrA );
    // All cues take part in their own order, so places in the table are places in idArrA and grow
    // can write there directly. Pairs of cues that both have an id are compared as well.
    ebs_IntArr all;
    all.size( idArrA.size() );
    all.fillIndex();
    const float thr = thrA >= 0 ? thrA : growSimThrE;
    // A similarity equal to the threshold is enough here, while createClusters asks for more than
    // the threshold.
    return grow( simsOf( cueArrA, all, relatorA ), idArrA, [=]( float simA ) { return simA >= thr; } );
}
