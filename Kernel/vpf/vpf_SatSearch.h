#pragma once

#include "ebs_ObjectArr.h"
#include "vde_DetInfo.h"
#include "vde_ScanSettings.h"
#include "vpf_Feature.h"
#include "vpf_SatScanner.h"

#include <functional>

class egp_SpatialGraph;

// How a detector searches faces on tables of sums.
struct vpf_SatSettings : vde_ScanSettings
{
    int32 hitLimit = 1;           // how many windows must show a face
    ebs_ObjectRef feature;        // a vpf_Feature, or a collection with one for each kind of view
    bool compactFeatures = false; // see vpf_CompactRectFeature; takes a contrast of at least 1
    float minContrast = 0;        // the standard deviation that a window must have to be looked at
};

// What the detectors on tables of sums have in common. Their channels are features that go over the same image.
// Messages name the class of the detector.
class vpf_SatSearch
{
public:
    const vpf_SatSettings& settings() const { return settingsE; }
    void setSettings( const vpf_SatSettings& settingsA );

protected:
    virtual ~vpf_SatSearch() = default;
    virtual const ebs_ClassId& classId() const = 0;
    virtual void setupChannels() const = 0;

    void settingsFields( ebs_Fields& f );
    void init() const;
    void resetSearch() const;
    void shareFeatures() const; // makes them the channels
    void compactChannels( const char* functionA ) const;
    int32 windowWidth() const;
    int32 windowHeight() const;
    const egp_SpatialGraph& channelGraph( int32 indexA ) const;
    bool setScales( float minDistA, float maxDistA );
    bool setRolls( float startA, float widthA );

    // What a scan has seen.
    struct Sight
    {
        Sight();

        vde_DetInfoArr hits;
        vde_DetInfo best; // the best candidate
    };
    // Merges the hits that scanA( region, minVar, sight ) adds. If there are none, the best candidate is the result,
    // with a negative activity.
    using Scan = std::function<void( const ets_IntRect&, float, Sight& )>;
    int32 search( const eim_ByteImage& imageA, const ets_IntRect& regionA, bool samePoseA, const Scan& scanA,
                  vde_DetInfoArr& infoArrA ) const;
    // All channels, in images whose scales threads share.
    void searchChannels( const eim_ByteImage* imagesA, int32 countA, const ets_IntRect& regionA,
                         vde_DetInfoArr* infoArrsA ) const;
    int32 searchChannels( const eim_ByteImage& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const
    {
        searchChannels( &imageA, 1, regionA, &infoArrA );
        return infoArrA.size();
    }

    vpf_SatSettings settingsE;
    float minScaleE = -1; // those of the settings
    float maxScaleE = -1;
    float rollStartE = 0;
    float rollWidthE = 0;
    ebs_Cache<bool> isReadyE;
    ebs_Cache<vpf_SatScanner> scannerE;
    ebs_Cache<ebs_ObjectArr> channelsE; // share the features
    ebs_Cache<int32> hitLimitE;         // that of the settings, or of the channel that is searched

private:
    float minVariance() const; // of a window that is looked at, times the square of the number of its pixels
    void scanChannels( const vpf_SatScanner& scannerA, const ebs_ObjectArr& channelsA, Sight& sightA ) const;
};

// Models may name a detector where they mean the feature that it holds, also within a collection.
template<class Detector>
void vpf_unwrapFeature( ebs_ObjectRef& refA, const char* functionA )
{
    if( const auto* const collection = refA.as<ebs_ObjectCollection>() )
    {
        ebs_ObjectArr features( *collection, ebs_CLONE );
        for( ebs_ObjectRef& feature : features )
            if( const auto* const detector = feature.as<Detector>() )
                feature = ebs_ObjectRef( detector->settings().feature );
        refA = features;
    }
    else if( const auto* const detector = refA.as<Detector>() )
        refA = ebs_ObjectRef( detector->settings().feature );
    else if( refA && !refA.as<vpf_Feature>() )
        ert_raiseError( "%s:\nreading feature object (%s)", functionA, refA.get()->classId().name() );
}
