#pragma once

#include "vde_Detector.h"
#include "vpf_SatSearch.h"

// Finds faces of any size with features on tables of sums. What it returns tells its channel as the group.
class vpf_SatDetector : public vde_Detector, public vpf_SatSearch
{
    K_OBJECT( vpf_SatDetector, vde_Detector )
    void fields( ebs_Fields& f ) override { settingsFields( f ); }
    void collectivate() override { init(); }
    void reset() override { resetSearch(); }

    int32 patchWidth() const override { return windowWidth(); }
    int32 patchHeight() const override { return windowHeight(); }
    const egp_SpatialGraph& refGraph() const override;
    const egp_SpatialGraph& refGraph( int32 indexA ) const override { return channelGraph( indexA ); }

    using vde_Detector::process;
    int32 process( const eim_ByteImage& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const override
    {
        return searchChannels( imageA, regionA, infoArrA );
    }
    // Several images at once, which keeps more threads busy.
    std::vector<vde_DetInfoArr> process( const std::vector<eim_ByteImage>& imagesA ) const
    {
        std::vector<vde_DetInfoArr> infoArrs( imagesA.size() );
        searchChannels( imagesA.data(), int32( imagesA.size() ), {}, infoArrs.data() );
        return infoArrs;
    }
    // As distances between the two landmarks of the settings, in pixels.
    bool setRange( float minDistA, float maxDistA ) override { return setScales( minDistA, maxDistA ); }
    bool setRollRange( float startA, float widthA ) override { return setRolls( startA, widthA ); }
    using vde_Detector::createGraph;
    bool createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const override;

private:
    void setupChannels() const override;
};
