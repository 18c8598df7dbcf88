#pragma once

#include "evc_CueInfo.h"

class ebs_FloatArr;
class ebs_Processor;
class evc_Relator;

// Sorts cues into groups whose members a relator finds similar, at least thrA. Cues that are in a cluster already stay
// together. A class overrides the forms with evc_CueInfoArr; the others pass through them.
class evc_Clusterer : public ebs_Object
{
    K_OBJECT( evc_Clusterer )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<evc_Clusterer>( &objectA ); }

    // What it may use. A setter fails if the class does not know the setting; -1 is no limit, and no figure.
    virtual bool supportsThreads() const { return false; }
    virtual int32 threads() const { return 1; }
    virtual int64 memoryLimit() const { return -1; }
    virtual int64 memoryUsage() const { return -1; } // of the last run
    virtual float minEfficiency() const { return 0; }
    virtual float efficiency() const { return -1; } // of the last run
    virtual void setThreads( int32 threadsA );
    virtual void setMemoryLimit( int64 bytesA );
    virtual void setMinEfficiency( float efficiencyA );
    virtual bool supportsProcessor() const { return false; }
    virtual void setProcessor( ebs_Processor* processorPtrA );

    // How many clusters there are then. The ids are as in evc_CueInfoArr.
    virtual int32 createClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                                  float thrA = -1, int32 maxClusterSizeA = -1 ) const;
    virtual int32 assignClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, ebs_IntArr& idArrA,
                                  float thrA ) const; // only into those that there are
    virtual int32 createClusterSubSet( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA,
                                       int32 maxSubSetSizeA, ebs_IntArr& indexArrA ) const = 0; // that stands for all
    virtual int32 createClusters( const evc_Relator& relatorA, float thrA, evc_CueInfoArr& cueInfoArrA ) const;
    virtual int32 assignClusters( const evc_Relator& relatorA, float thrA, evc_CueInfoArr& cueInfoArrA ) const;
    virtual int32 mergeClusters( const evc_Relator& relatorA, float thrA, evc_CueInfoArr& cueInfoArrA ) const;
};

// The similarity of clusters, from that of their cues.
class evc_ClusterRelator : public ebs_Object
{
    K_OBJECT( evc_ClusterRelator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<evc_ClusterRelator>( &objectA ); }
    virtual float compareClusters( const evc_Relator& relatorA, const ebs_ObjectCollection& cluster1A,
                                   const ebs_ObjectCollection& cluster2A ) const = 0;
    virtual float compareToCluster( const evc_Relator& relatorA, const evc_Cue& cueA,
                                    const ebs_ObjectCollection& clusterA ) const = 0;
};

// Finds the cues of a gallery that are most similar to a probe.
class evc_Searcher : public ebs_Object
{
    K_OBJECT( evc_Searcher )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<evc_Searcher>( &objectA ); }
    virtual void assign( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA ); // which it borrows
    virtual int32 progress( float* fractionPtrA ) const; // of what assign() prepares; may be asked without a place
    // The best sizeA of them, in falling order. Returns how many there are.
    virtual int32 search( const evc_Cue& probeA, int32 sizeA, ebs_IntArr& idxArrA, ebs_FloatArr& simArrA ) const;
};
