#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Clusterer.h"
#include "vcv_SizeShift.h"
#include "vfr_Names.h"

// Compares clusters by the similarities of their cues: all of them, or as many pairs as the cap allows, drawn at random
// but always the same.
class vfr_StdClusterRelator : public evc_ClusterRelator
{
    K_OBJECT( vfr_StdClusterRelator, evc_ClusterRelator )
    void fields( ebs_Fields& f ) override;
    float compareClusters( const evc_Relator& relatorA, const ebs_ObjectCollection& cluster1A,
                           const ebs_ObjectCollection& cluster2A ) const override;
    float compareToCluster( const evc_Relator& relatorA, const evc_Cue& cueA,
                            const ebs_ObjectCollection& clusterA ) const override;

    int32 compareClustersPairsCap = 10000; // -1 is no limit
    vfr_SimNorm compareClustersNorm = vfr_SIM_NORM_RMS;
    vfr_SimNorm compareToClusterNorm = vfr_SIM_NORM_MAX;
};

// Shifts the similarities of another one by the sizes of the clusters.
class vfr_SimMapClusterRelator : public evc_ClusterRelator
{
    K_OBJECT( vfr_SimMapClusterRelator, evc_ClusterRelator )
    void fields( ebs_Fields& f ) override;
    float compareClusters( const evc_Relator& relatorA, const ebs_ObjectCollection& cluster1A,
                           const ebs_ObjectCollection& cluster2A ) const override;
    float compareToCluster( const evc_Relator& relatorA, const evc_Cue& cueA,
                            const ebs_ObjectCollection& clusterA ) const override;

private:
    void checkConsistency() const;
    float map( float simA, double sizeA ) const;

    ebs_ObjectRef clusterRelatorE;
    bool appliesToCompareClustersE = false;
    bool appliesToCompareToClusterE = false;
    vcv_SizeShift shiftE;
};
