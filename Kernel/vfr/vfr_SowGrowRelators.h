#pragma once

#include "evc_Relator.h"
#include "vfr_ClusterRelators.h"
#include "vfr_SowGrowClusterer.h"

// Relators from before there were clusterers and cluster relators, which they did the work of. Data can no longer hold
// them.

class vfr_SowGrowClusterRelator : public evc_Relator
{
    K_OBJECT( vfr_SowGrowClusterRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    esm_InStream& read( esm_InStream& inA ) override;

    int32 createClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                          float thrA, int32 maxClusterSizeA ) const;
    int32 assignClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                          float thrA ) const;

private:
    float minSowSimThrE = 0.7f;
    float maxSowSimThrE = 0.98f;
    float growSimThrE = 0.7f;
};

class vfr_AdvancedSowGrowRelator : public evc_Relator
{
    K_OBJECT( vfr_AdvancedSowGrowRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    esm_InStream& read( esm_InStream& inA ) override;

    bool canCreateClusters() const { return true; }
    int32 createClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                          float thrA, int32 maxClusterSizeA ) const
    {
        return clustererE.createClusters( cueArrA, relatorA, idArrA, thrA, maxClusterSizeA );
    }
    bool canAssignClusters() const { return true; }
    int32 assignClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                          float thrA ) const
    {
        return clustererE.assignClusters( cueArrA, relatorA, idArrA, thrA );
    }
    bool canMergeClusters() const { return false; }
    bool canCompareClusters() const { return true; }
    float compareClusters( const ebs_ObjectCollection& cluster1A, const ebs_ObjectCollection& cluster2A ) const
    {
        return clusterRelatorE.compareClusters( evc_Relator(), cluster1A, cluster2A );
    }
    bool canCompareToCluster() const { return true; }
    float compareToCluster( const evc_Cue& cueA, const ebs_ObjectCollection& clusterA ) const
    {
        return clusterRelatorE.compareToCluster( evc_Relator(), cueA, clusterA );
    }

private:
    vfr_SowGrowClusterer clustererE;
    vfr_StdClusterRelator clusterRelatorE;
};
