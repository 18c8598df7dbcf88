#pragma once

#include "ebs_IntArr.h"
#include "ets_Float2DVec.h"
#include "ets_FloatVec.h"

#include <vector>

// One of the many responses that a detector gives to one object: a point in a space of its own, with a weight.
class vlf_Hit : public ebs_Object
{
    K_OBJECT( vlf_Hit )
    vlf_Hit() = default;
    vlf_Hit( const ets_FloatVec& vecA, float weightA ) : vec( vecA ), weight( weightA ) {}
    vlf_Hit( const ets_Float2DVec& posA, float weightA );
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_Hit>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    ets_FloatVec vec;
    float weight = 0;
    int32 parentIdx = 0; // the hit of the logger that it belongs to: the heaviest one of its cluster, or itself
    float parentDev = 0; // the distance from there
    int32 clusterId = 0; // -1 when it lies too far out
};

// Collects hits and tells which of them mean one object. Each belongs to the nearest heavier one within the collect
// distance, and so to the heaviest of a cluster. Distances are compared as squares.
class vlf_HitLogger : public ebs_Object
{
    K_OBJECT( vlf_HitLogger )
    using Distance = float ( * )( const vlf_Hit& hit1A, const vlf_Hit& hit2A );
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_HitLogger>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    void add( const vlf_Hit& hitA ); // once there are clusters, this begins anew
    int32 cluster();                 // returns the number of clusters
    int32 clusterCount() const { return int32( foundE->clusters.size() ); }
    vlf_Hit avgHit( int32 clusterIndexA ) const; // weighted; its weight is that of all members
    void clear();

    // It gives squares. Without one they are those of the points.
    void setDistanceFunction( Distance distanceA ) { *distanceE = distanceA; }
    float distance( const vlf_Hit& hit1A, const vlf_Hit& hit2A ) const;

private:
    struct Found
    {
        std::vector<vlf_Hit> hits; // as they came
        std::vector<int32> order;  // by falling weight: each stands behind the one that it belongs to
        std::vector<std::vector<int32>> clusters;
    };

    float collectDistanceE = 0;
    float pruneDistanceE = -1; // from the heaviest hit; below 0 all are close enough
    float minWeightE = -3.4028235e38f;
    int32 preAllocE = 16;
    ebs_Cache<Found> foundE;
    ebs_State<Distance> distanceE;
};
