#pragma once

#include "vcr_DensityClusterer.h"

class vcr_ClustererCache;

// Groups cues with all similarities at hand, which a processor may compute elsewhere.
class vcr_DistributedClusterer : public vcr_DensityClusterer
{
    K_OBJECT( vcr_DistributedClusterer, evc_Clusterer )
    void fields( ebs_Fields& f ) override;

    float minEfficiency() const override { return 1; }
    float efficiency() const override { return 1; }
    bool supportsProcessor() const override { return true; }
    void setProcessor( ebs_Processor* processorPtrA ) override { processorE = processorPtrA; } // which it borrows

    // For the operation of that name. False when the processor gives up.
    bool createCache( float thrA, const vcr_CueInfoBase& cueInfoBaseA, const ebs_String& cacheFunctionA,
                      vcr_ClustererCache& cacheA ) const;

protected:
    bool group( const char* functionA, float thrA, vcr_CueInfoBase& baseA, const Work& workA ) const override;

private:
    const ebs_Processor* processorE = nullptr;
};
