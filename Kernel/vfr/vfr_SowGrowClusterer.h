#pragma once

#include "evc_Clusterer.h"

// Sows clusters where many cues are similar and lets them grow along the strongest similarities. Large collections are
// worked on in blocks, whose cues never share a new cluster.
class vfr_SowGrow : public evc_Clusterer
{
public:
    using evc_Clusterer::operator=;
    void fields( ebs_Fields& f ) override;

    float simThr = 0.7f;     // for callers that name none
    float maxSimThr = 0.98f; // above it, two cues are all but equal
    float fuseThr = 1;       // clusters join that have more links than this for each member; from 1 on none do
    int32 createClustersPairsCap = 25000000; // what a block may cost; -1 is no limit
    int32 assignClustersPairsCap = 25000000;

    // Any id below 0 is none. The first two return how many clusters are new, and how many cues found one.
    using evc_Clusterer::assignClusters;
    using evc_Clusterer::createClusters;
    int32 createClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                          float thrA = -1, int32 maxClusterSizeA = -1 ) const override;
    int32 assignClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                          float thrA ) const override;
    int32 createClusterSubSet( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, int32 maxSubSetSizeA,
                               ebs_IntArr& indexArrA ) const override;

protected:
    virtual bool usesStamps() const { return false; }

private:
    void check( const ebs_ObjectCollection& cueArrA, const ebs_IntArr& idArrA, int32 pairsCapA ) const;
};

class vfr_SowGrowClusterer : public vfr_SowGrow
{
    K_OBJECT( vfr_SowGrowClusterer, evc_Clusterer )
    void fields( ebs_Fields& f ) override { vfr_SowGrow::fields( f ); }
};

// Faces from one picture are different people, unless they are all but equal.
class vfr_SowGrowStampClusterer : public vfr_SowGrow
{
    K_OBJECT( vfr_SowGrowStampClusterer, evc_Clusterer )
    void fields( ebs_Fields& f ) override { vfr_SowGrow::fields( f ); }

protected:
    bool usesStamps() const override { return true; }
};

// How much a similarity above a threshold says about a person. Cues that are all but equal say little.
float vfr_simWeight( float simA, float thrA, float maxThrA );

// Deals the members of clusters that are too large to several ones, whose ids follow one another.
void vfr_splitClusters( ebs_IntArr& idArrA, int32 maxClusterSizeA );

// The first id for new clusters, of which there may be so many. Fails when the ids would run out.
int32 vfr_nextClusterId( const ebs_IntArr& idArrA, int32 countA );
