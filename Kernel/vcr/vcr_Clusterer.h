#pragma once

#include "vcr_DensityClusterer.h"

// Groups cues with as many similarities at hand as the memory limit allows. The others are computed again whenever they
// are needed, which takes time: below a wanted share of cues at hand the operations return -1.
class vcr_Clusterer : public vcr_DensityClusterer
{
    K_OBJECT( vcr_Clusterer, evc_Clusterer )
    void fields( ebs_Fields& f ) override;
    void free() override { threadPoolE.free(); }

    int64 memoryLimit() const override { return memoryLimitE; }
    float minEfficiency() const override { return minCacheCoverageE; }
    float efficiency() const override { return *coverageE; }
    void setMemoryLimit( int64 bytesA ) override { memoryLimitE = bytesA; }
    void setMinEfficiency( float efficiencyA ) override { minCacheCoverageE = efficiencyA; }

protected:
    bool group( const char* functionA, float thrA, vcr_CueInfoBase& baseA, const Work& workA ) const override;

private:
    int64 memoryLimitE = -1;
    float minCacheCoverageE = 0;
    ebs_State<float> coverageE;
};
