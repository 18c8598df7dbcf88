/*
 * Reduces the similarities of many cue pairs to one number. The standard relator feeds them from a
 * given cue relator into an accumulator and asks that for the chosen norm. The mapping relator
 * lets an inner cluster relator do this and then raises the result by a shift that depends on
 * cluster size and fades towards similarities of 0 and 1. Neither keeps anything between calls.
 */
#include "vfr_ClusterRelators.h"

#include "ebs_Fields.h"
#include "ebs_ObjectCollection.h"
#include "ebs_Random.h"
#include "evc_Relator.h"

#include <cmath>

namespace
{

// Gathers what all three norms need in one pass, so no similarity has to be stored.
class Pairs
{
public:
    void add( double simA )
    {
        ++countE;
        sumE += simA;
        squareSumE += simA * simA;
        maxE = std::max( maxE, simA );
    }
    // For 0.6 and -0.8 the maximum is 0.6, the average -0.1 and the root mean square sqrt( 1 / 2
    // ), which loses the sign. No pairs give 0.
    float norm( vfr_SimNorm normA ) const
    {
        if( countE == 0 )
            return 0;
        switch( normA )
        {
        case vfr_SIM_NORM_MAX:
            return float( maxE );
        case vfr_SIM_NORM_AVG:
            return float( sumE / double( countE ) );
        case vfr_SIM_NORM_RMS:
            return float( std::sqrt( squareSumE / double( countE ) ) );
        }
        return 0;
    }

private:
    int64 countE = 0;
    double sumE = 0;
    double squareSumE = 0;
    // Starts at 0, so the maximum of negative similarities alone is 0.
    double maxE = 0;
};

} // namespace

void vfr_StdClusterRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "compare clusters pairs cap = ", compareClustersPairsCap );
    f( "compare clusters norm =      ", compareClustersNorm );
    f( "compare to cluster norm =    ", compareToClusterNorm );
}

float vfr_StdClusterRelator::compareClusters( const evc_Relator& relatorA, const ebs_ObjectCollection& cluster1A,
                                              const ebs_ObjectCollection& cluster2A ) const
{
    const int32 size1 = cluster1A.size(), size2 = cluster2A.size();
    // Widened first, as the product of two sizes may exceed 32 bits.
    const int64 count = int64( size1 ) * size2;
    if( count == 0 )
        return 0;
    Pairs pairs;
    const auto compare = [&]( int32 index1A, int32 index2A )
    { pairs.add( relatorA.sim( evc_cueAt( cluster1A, index1A ), evc_cueAt( cluster2A, index2A ) ) ); };
    // A count equal to the cap is drawn at random too, perhaps with repeated pairs. A cap of 0 or
    // below -1 compares nothing and gives 0.
    if( compareClustersPairsCap == -1 || count < compareClustersPairsCap )
    {
        for( int32 i = 0; i < size1; ++i )
            for( int32 j = 0; j < size2; ++j )
                compare( i, j );
        return pairs.norm( compareClustersNorm );
    }
    // Starting anew in each call makes equal sizes give equal pairs.
    int32 random = 0;
    const auto pick = [&random]( int32 sizeA )
    {
        constexpr int64 randomEnd = 2147483647;
        random = ebs_random( random );
        // Scales a draw below randomEnd to 0 .. sizeA - 1, in 64 bits to avoid overflow:
        // 1622650073 with size 4 gives 3.
        return int32( sizeA * int64( random ) / randomEnd );
    };
    for( int32 i = 0; i < compareClustersPairsCap; ++i )
    {
        // Picked in a statement of its own, because C++ leaves the order of evaluating arguments
        // open and the draws could change places.
        const int32 index1 = pick( size1 );
        compare( index1, pick( size2 ) );
    }
    return pairs.norm( compareClustersNorm );
}

float vfr_StdClusterRelator::compareToCluster( const evc_Relator& relatorA, const evc_Cue& cueA,
                                               const ebs_ObjectCollection& clusterA ) const
{
    Pairs pairs;
    // The cap does not count here: each cue of the cluster is compared.
    for( int32 i = 0; i < clusterA.size(); ++i )
        pairs.add( relatorA.sim( cueA, evc_cueAt( clusterA, i ) ) );
    return pairs.norm( compareToClusterNorm );
}

void vfr_SimMapClusterRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "cluster relator =           ", clusterRelatorE );
    f( "apply to compareClusters =  ", appliesToCompareClustersE );
    f( "apply to compareToCluster = ", appliesToCompareToClusterE );
    f( "cluster size cap =          ", shiftE.clusterSizeCap );
    f( "a =     ", shiftE.a );
    f( "b =     ", shiftE.b );
    f( "t min = ", shiftE.tMin );
    f( "t max = ", shiftE.tMax );
    // Only reading is checked, so an object without an inner relator can still be written.
    if( f.reading() )
        checkConsistency();
}

void vfr_SimMapClusterRelator::checkConsistency() const
{
    const char* const signature = "void vfr_SimMapClusterRelator::checkConsistency() const";
    if( !clusterRelatorE.as<evc_ClusterRelator>() )
        ert_raiseError( "%s:\nmissing or incorrect clusterRelatorE", signature );
    shiftE.check( signature );
}

float vfr_SimMapClusterRelator::map( float simA, double sizeA ) const
{
    const double tMin = shiftE.tMin, tMax = shiftE.tMax;
    // The whole shift applies from tMin to tMax. Outside it shrinks in proportion: with tMax = 0.8
    // a similarity of 0.9 gets half, so a shift of 0.1 makes it 0.95. The tests for 0 and 1 avoid
    // a division by zero at the ends of the range.
    double share = 1;
    if( simA < tMin )
        share = tMin != 0 ? simA / tMin : 0;
    else if( simA > tMax )
        share = tMax != 1 ? ( 1 - simA ) / ( 1 - tMax ) : 0;
    return float( shiftE.of( sizeA ) * share + simA );
}

float vfr_SimMapClusterRelator::compareClusters( const evc_Relator& relatorA, const ebs_ObjectCollection& cluster1A,
                                                 const ebs_ObjectCollection& cluster2A ) const
{
    const float sim = clusterRelatorE.object<evc_ClusterRelator>().compareClusters( relatorA, cluster1A, cluster2A );
    // The size is the number of pairs here, but the number of cues in compareToCluster. It is
    // multiplied as double so that it cannot overflow.
    return appliesToCompareClustersE ? map( sim, double( cluster1A.size() ) * cluster2A.size() ) : sim;
}

float vfr_SimMapClusterRelator::compareToCluster( const evc_Relator& relatorA, const evc_Cue& cueA,
                                                  const ebs_ObjectCollection& clusterA ) const
{
    const float sim = clusterRelatorE.object<evc_ClusterRelator>().compareToCluster( relatorA, cueA, clusterA );
    return appliesToCompareToClusterE ? map( sim, clusterA.size() ) : sim;
}
