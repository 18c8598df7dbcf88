#pragma once

#include "ebs_ObjectRef.h"
#include "vbf_Scanner.h"
#include "vde_Detector.h"
#include "vde_ScanSettings.h"

#include <vector>

// A detector that tells places alone: the upper left corner and the size of each patch, with its activity. When nothing
// is found, a single entry of 0 or less tells the best candidate. Both operations return the number of entries.
class vbf_Detector : public vde_Detector
{
    K_OBJECT( vbf_Detector, vde_Detector )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vbf_Detector>( &objectA ); }
    using vde_Detector::process;
    virtual int32 process( const eim_ByteImage& imageA, ets_Float3DVecArr& ulsArrA, ebs_FloatArr& actArrA ) const;
    // Judges given places, whose sizes must not fall.
    virtual int32 process( const eim_ByteImage& imageA, const ets_Float3DVecArr& inUlsArrA,
                           ets_Float3DVecArr& outUlsArrA, ebs_FloatArr& outActArrA ) const;
};

struct vbf_ScanSettings : vde_ScanSettings
{
    ebs_ObjectRef bitParam;  // a vbf_BitParam, or one for each feature
    ebs_ObjectRef feature;   // a vbf_Feature, or several: each judges what the ones before it have let pass
    int32 preScanStride = 1; // from 2 on the first feature looks only so often, with its first stages,
    int32 preScanLevel = 0;  // of which this is the number, and then closely around what it found
    bool preFilter = false;  // whether to smooth the image
};

// Finds faces of any size with features on bit images.
class vbf_ScanDetector : public vbf_Detector
{
    K_OBJECT( vbf_ScanDetector, vbf_Detector )
    void fields( ebs_Fields& f ) override;
    int32 patchWidth() const override;
    int32 patchHeight() const override;
    using vbf_Detector::refGraph;
    const egp_SpatialGraph& refGraph() const override;
    bool setRange( float minDistA, float maxDistA ) override; // as distances between the two landmarks, in pixels

    using vbf_Detector::process;
    int32 process( const eim_ByteImage& imageA, ets_Float3DVecArr& ulsArrA, ebs_FloatArr& actArrA ) const override;
    int32 process( const eim_ByteImage& imageA, const ets_Float3DVecArr& inUlsArrA, ets_Float3DVecArr& outUlsArrA,
                   ebs_FloatArr& outActArrA ) const override;

    const vbf_ScanSettings& settings() const { return settingsE; }
    void setSettings( const vbf_ScanSettings& settingsA );

protected:
    struct Hit
    {
        int32 place; // its index in the whole work image
        float act;
    };
    // The best place that the last feature has seen, and the number of that feature.
    struct Peak
    {
        Peak( int32 stageA );
        void add( float actA, int32 placeA );

        float act;
        int32 place = 0;
        int32 stage;
    };

    void settingsFields( ebs_Fields& f, int32 versionA, const char* featureTagA );
    // Drops hits after the last feature; and the score of a candidate that was dropped.
    virtual void judgeLast( const vbf_Scanner&, std::vector<Hit>&, Peak& ) const {}
    virtual float droppedScore( const Peak& peakA ) const { return depthScore( peakA ); }

private:
    struct Stage
    {
        const vbf_Feature* feature;
        const vbf_BitParam* bitParam;
    };
    struct Work
    {
        bool isReady = false;
        vbf_Scanner scanner;
        std::vector<Stage> stages; // point into the settings
    };
    struct Result;

    void init() const;
    bool holdsBoxes() const;
    float depthScore( const Peak& peakA ) const;
    std::vector<Hit> firstHits( Peak& peakA ) const;
    Hit refined( const Hit& hitA ) const;
    void judge( size_t firstStageA, std::vector<Hit>& hitsA, Peak& peakA ) const;
    void take( const std::vector<Hit>& hitsA, Result& resultA ) const;

    vbf_ScanSettings settingsE;
    float minScaleE = -1; // those of the settings
    float maxScaleE = -1;
    ebs_Cache<Work> workE;
};
