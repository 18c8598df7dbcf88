#pragma once

#include "ebs_ObjectRef.h"
#include "eim_IntImage.h"
#include "eim_SegmLCByteImage.h"
#include "vcf_ChannelArr.h"
#include "vcf_Image3C.h"
#include "vde_Detector.h"
#include "vde_Scan.h"

// Finds faces in coloured pictures, part by part at each scale: some channels take a first look, others decide.
class vcf_PrecisionDetector : public vde_Detector
{
    K_OBJECT( vcf_PrecisionDetector, vde_Detector )
    void fields( ebs_Fields& f ) override;

    int32 patchWidth() const override { return patchSizeE.width; }
    int32 patchHeight() const override { return patchSizeE.height; }
    using vde_Detector::refGraph;
    const egp_SpatialGraph& refGraph() const override;

    using vde_Detector::process;
    int32 process( const eim_Image& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const override;

    bool setRange( float minDistA, float maxDistA ) override;
    bool setRollRange( float startA, float widthA ) override;
    bool setSensitivity( float sensitivityA ) override;
    bool setMaxObjects( float maxObjectsA ) override; // below 0 all are wanted
    bool addRegion( const ets_IntRect& regionA ) override;
    bool clearRegions() override;

    using vde_Detector::createGraph;
    bool createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const override;

private:
    struct Work
    {
        eim_SegmLCByteImage half; // the picture, halved as often as the level tells
        vcf_Image3C image;        // a part of it at the scale that is searched
        ebs_IntArr buffer;
        eim_IntImage sums;
        eim_IntImage squares;
        vde_SkipRows skipped;
        vde_HitRecorder hits;
    };
    struct Scan // of one picture
    {
        const eim_SegmLCByteImage* source = nullptr; // the picture, or half of it
        int32 level = 0;                             // how often it was halved
        ets_Int2DVec corner;                         // where it lies in the picture
        ets_IntRect region;                          // of the picture
        float scale = 1;
        int32 hitLimit = -1; // it ends with so many hits; below 0 it goes on
    };
    void init() const;
    bool isDone( const Scan& scanA ) const;
    void halve( Scan& scanA ) const;
    void scanScale( const Scan& scanA ) const;
    void scanTile( const Scan& scanA, const ets_IntRect& tileA ) const;

    vcf_PatchSize patchSizeE;
    vde_SearchRange rangeE;
    float minVarianceE = 0;
    float scaleStepE = 0;
    int32 borderWidthE = 0; // in pixels of the patch
    int32 borderHeightE = 0;
    int32 splitSizeE = 65000; // of a part
    int32 downscaleExpE = 0;  // the picture is halved while the scale is above 2^( level + this )
    float borderSofteningE = 0;
    vde_HitMerging mergingE;
    ebs_ObjectRef refGraphE;
    float refDistanceE = 0;
    vcf_ChannelArr preChannelsE;
    vcf_ChannelArr mainChannelsE;
    ebs_ObjectRef panMapE; // a vcf_AngleMap, as the other one
    ebs_ObjectRef tiltMapE;
    float maxObjectsE = -1;
    float detectionsPerObjectE = 210; // the scan ends when there are so many hits for each
    ebs_State<ets_IntRectArr> skipRegionsE;
    ebs_Cache<bool> isReadyE;
    ebs_Cache<Work> workE;
};
