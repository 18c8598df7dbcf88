#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Clusterer.h"
#include "vcr_Thread.h"

#include <functional>

class vcr_CueInfoBase;
class vcr_Grouping;

// What the clusterers have in common: all but where the similarities come from. They work on the thread of the caller.
class vcr_DensityClusterer : public evc_Clusterer
{
public:
    using evc_Clusterer::operator=;
    bool supportsThreads() const override { return true; }
    int32 threads() const override { return threadsE; }
    int64 memoryUsage() const override { return *memoryUsageE; }
    void setThreads( int32 threadsA ) override { threadsE = threadsA; }

    using evc_Clusterer::assignClusters;
    using evc_Clusterer::createClusters;
    int32 createClusterSubSet( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA, int32 maxSubSetSizeA,
                               ebs_IntArr& indexArrA ) const override; // by the fallback clusterer; returns 0

    // These return how many clusters are new, how many cues found one and how many clusters went into others; -1 when
    // there are no similarities to go by.
    int32 createClusters( const evc_Relator& relatorA, float thrA, evc_CueInfoArr& cueInfoArrA ) const override;
    int32 assignClusters( const evc_Relator& relatorA, float thrA, evc_CueInfoArr& cueInfoArrA ) const override;
    int32 mergeClusters( const evc_Relator& relatorA, float thrA, evc_CueInfoArr& cueInfoArrA ) const override;

protected:
    // Computes the similarities that the operation needs and lets workA go on with them; false when there are none.
    using Work = std::function<void( vcr_Grouping& )>;
    virtual bool group( const char* functionA, float thrA, vcr_CueInfoBase& baseA, const Work& workA ) const = 0;

    float minSimThrE = 0.7f;  // for callers that tell none
    float maxSimThrE = 0.98f; // see vcr_Grouping::weight()
    int32 threadsE = 0;
    ebs_ObjectRef cacheE; // an example for that of a run
    ebs_ObjectRef fallbackClustererE;
    vcr_ThreadPool threadPoolE;
    ebs_State<int64> memoryUsageE;

private:
    float threshold( float thrA ) const;
    bool merge( float thrA, vcr_CueInfoBase& baseA ) const;
};
