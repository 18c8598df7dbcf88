#pragma once

#include "vlf_ChannelArr.h"
#include "vlf_ChannelSearch.h"

// Finds faces with channels for all quarter turns. A detector of landmarks may place those of a face more closely.
class vlf_AdvancedDetector : public vlf_ChannelSearch
{
    K_OBJECT( vlf_AdvancedDetector, vlf_ChannelSearch )
    void fields( ebs_Fields& f ) override;

    bool setRange( float minDistA, float maxDistA ) override;
    bool setRollRange( float startA, float widthA ) override;
    bool setSensitivity( float sensitivityA ) override;
    bool addRegion( const ets_IntRect& regionA ) override;
    bool clearRegions() override;

    using vlf_ChannelSearch::createGraph;
    bool createGraph( const vde_DetInfo& infoA, const eim_Image& imageA, egp_SpatialGraph& graphA,
                      float* confA ) const override;

private:
    Plan makePlan() const override;
    const std::vector<int32>& chooseChannels( const vlf_Patch& patchA ) const override;

    vde_SearchRange rangeE = vde_SearchRange( -1 );
    vlf_ChannelArr preChannelsE;
    vlf_ChannelArr mainChannelsE;
    ebs_ObjectRef localDetectorE; // a vde_LocalDetector
};
