#pragma once

#include "ebs_ByteArr.h"
#include "ebs_ObjectRef.h"
#include "vde_Detector.h"
#include "vde_RefDistance.h"
#include "vde_ScaledImage.h"
#include "vde_Scan.h"
#include "vlf_SumTables.h"

#include <vector>

class egp_SpatialGraph;

// How the detectors with channels search an image.
struct vlf_ChannelSettings
{
    void fields( const vde_WideTags& f, int32 versionA ); // but for the patch and the maps

    vlf_PatchSize patchSize; // that the channels look at
    float minVariance = 0;   // patches that differ less are passed over by a first look
    float scaleStep = 0;
    int32 borderWidth = 0; // around the image, so that faces at its edge are found
    int32 borderHeight = 0;
    float borderSoftening = 0; // see eim_softenBorder()
    bool fillsBorder = false;  // faces may reach into it at the largest scale
    int32 sectionHeight = 0;   // rows of the tables of sums; 0: all
    vde_HitMerging merging;
    bool rollRefinement = true;
    ebs_ObjectRef refGraph; // landmarks within the patch
    int32 refId1 = 0;       // those whose distance is the size of a face
    int32 refId2 = 0;
    ebs_ObjectRef panMap; // a vlf_AngleMap, as the other one
    ebs_ObjectRef tiltMap;
};

// What the detectors have in common that look at an image with one channel for each pose. Channels are features. Where
// there are others for a first look, these go over the image with larger steps and tell which channels look closely.
class vlf_ChannelSearch : public vde_Detector
{
    K_OBJECT( vlf_ChannelSearch, vde_Detector )
    int32 patchWidth() const override { return settingsE.patchSize.width; }
    int32 patchHeight() const override { return settingsE.patchSize.height; }
    using vde_Detector::refGraph;
    const egp_SpatialGraph& refGraph() const override;

    using vde_Detector::process;
    int32 process( const eim_ByteImage& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const override;

    using vde_Detector::createGraph;
    bool createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const override;

protected:
    struct Plan
    {
        const vlf_Feature& first() const { return *( preChannels.empty() ? channels : preChannels )[0]; }

        std::vector<const vlf_Feature*> channels;
        std::vector<const vlf_Feature*> preChannels; // for a first look, if there are any
        float minScale = 1;
        float maxScale = -1; // below 0 only the image limits it
        int32 hitLimit = 1;
    };

    virtual Plan makePlan() const = 0;
    virtual const std::vector<int32>& chooseChannels( const vlf_Patch& patchA ) const = 0; // by a first look
    void changed() { planE.clear(); } // makes a new plan for the next image
    // For faces whose two landmarks are so far apart. A message names the function.
    vde_ScaleRange scales( float minDistA, float maxDistA, const char* functionA ) const;

    vlf_ChannelSettings settingsE;
    ebs_State<ets_IntRectArr> skipRegionsE;

private:
    struct Work
    {
        vde_ScaledImage scaled;
        vlf_SumTables tables;
        vde_SkipRows skipped;
        vde_HitRecorder hits;
        std::vector<vlf_Opinion> opinions; // of a row of patches
        eim_ByteImage turned;              // a patch, to find its roll
        eim_IntImage turnedSums;
        eim_IntImage turnedSquares;
        ebs_ByteArr warpBuffer;
    };
    void checkPlan( const Plan& planA ) const;
    void scanScale( const ets_IntRect& regionA ) const;
    void scanRow( int32 yA, int32 lastXA, int32 stepA ) const;
    void lookAround( const vlf_Patch& patchA, int32 reachA ) const;
    void judge( const vlf_Patch& patchA, int32 channelA ) const;
    void take( const vlf_Opinion& opinionA, int32 channelA, int32 xA, int32 yA ) const;
    void refineRoll( const eim_ByteImage& imageA, vde_DetInfo& infoA ) const;

    ebs_Cache<Plan> planE;
    ebs_Cache<Work> workE;
};
