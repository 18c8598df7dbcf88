#pragma once

#include "vcr_CueInfo.h"
#include "vcr_IdxSimArr.h"

#include <set>
#include <vector>

// Groups cues by density. A cue with many similar ones is the seed of a cluster; the others come to it one by one, each
// time the one that is nearest to a cue already placed.
class vcr_Grouping
{
public:
    // What is similar to the first cues is told by rows. The cues behind them are compared when a step needs it.
    using Rows = std::vector<const vcr_IdxSimArr*>;
    vcr_Grouping( vcr_CueInfoBase& baseA, Rows rowsA, float thrA, float maxSimThrA );
    virtual ~vcr_Grouping() = default;

    void countDensities();  // each within its cluster, or among the cues without one
    int32 createClusters(); // of cues without one; returns their number
    void assignClusters();  // to the cues without one

    // Tells for each cue which ones of its cluster must not be there with it. Such clusters are divided: their cues
    // come together anew, the most similar ones first.
    using Apart = std::vector<std::set<int32>>;
    void divideClusters( Apart apartA );

protected:
    virtual int32 plantSeeds();         // and brings them to the front of the pool; returns their number
    virtual void grow( int32 placedA ); // so many cues at the front of the pool are placed

    static constexpr float leastDensity = 0.0001f; // of a seed
    void plant( int32 indexA, int32 idA );         // what is similar to a seed can be no seed any more
    void place( int32 indexA ) { setSim( indexA, -1 ); }
    bool isPlaced( int32 indexA ) const { return simsE[size_t( indexA )] < 0; }
    void attractOthers( int32 indexA ); // to the cluster of a cue just placed

    vcr_CueInfoBase& baseE;
    const Rows rowsE;
    const float thrE;
    std::vector<int32> poolE; // the cues that take part
    std::vector<float> simsE; // a copy of each "pool to cluster sim": growing reads them all at each step

private:
    template<class Wanted, class Body>
    void eachSimilar( int32 indexA, const Wanted& wantedA, const Body& bodyA ) const;
    float weight( float simA ) const;
    void setSim( int32 indexA, float simA ) { baseE[indexA].poolToClusterSim = simsE[size_t( indexA )] = simA; }
    void attract( int32 indexA, int32 placedA, float simA );
    void findCluster( int32 indexA );
    void repelOthers( int32 indexA );
    void dropUnplaced();
    void followNeighbours();
    int32 dissolveSingles();

    const float maxSimThrE;
};
