#pragma once

#include "ebs_ObjectList.h"
#include "vpf_SatSearch.h"

// Finds heads of several poses. Each kind of view has a channel of its own, a vpf_PoseFeature, which is searched by
// itself: its sizes are set, then it goes over the image.
class vpf_PyramidSatDetector : public ebs_Object, public vpf_SatSearch
{
    K_OBJECT( vpf_PyramidSatDetector )
    void fields( ebs_Fields& f ) override { settingsFields( f ); }
    void collectivate() override { init(); }
    void reset() override { resetSearch(); }

    int32 patchWidth() const { return windowWidth(); }
    int32 patchHeight() const { return windowHeight(); }
    const egp_SpatialGraph& refGraph() const { return settingsE.refGraph.object<egp_SpatialGraph>(); }
    const egp_SpatialGraph& refGraph( int32 indexA ) const { return channelGraph( indexA ); }
    bool setRollRange( float startA, float widthA ) { return setRolls( startA, widthA ); }
    bool setRange( float minDistA, float maxDistA ) { return setScales( minDistA, maxDistA ); }

    // Searches all channels, which are no vpf_PoseFeature then.
    int32 process( const eim_ByteImage& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const
    {
        return searchChannels( imageA, regionA, infoArrA );
    }

    int32 channelCount() const;
    void setGraphId( int32 channelA, ebs_ObjectList& graphListA ) const; // see vpf_PyramidSatFeature
    // The sizes of faces in the next search, as distances between the channel's reference landmarks. Without a largest
    // one the settings limit it.
    void setChannelParameter( int32 channelA, float minDistA, float maxDistA ) const;
    int32 pyramidProcess( int32 channelA, const eim_ByteImage& imageA, const ets_IntRect& regionA,
                          vde_DetInfoArr& infoArrA ) const;

protected:
    bool convert( const ebs_Object& objectA ); // takes a vpf_SatDetector

private:
    void setupChannels() const override;
    ebs_ObjectRef& channel( int32 indexA, const char* functionA ) const;
};
