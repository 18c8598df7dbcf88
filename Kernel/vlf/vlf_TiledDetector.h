#pragma once

#include "ebs_BoolArr.h"
#include "ebs_ObjectRef.h"
#include "ets_IntRect.h"
#include "vde_Detector.h"
#include "vlf_Feature.h"
#include "vlf_HitLogger.h"

class vlf_Tracer;
class vlf_WayPoint;

// Finds faces by tracers. One judges every tile of a grid, at scales of so many steps per octave and in up to four
// quarter turns. Another one looks again where that saw something, and tells scale and pose. Sizes are those of the
// reference distance that the specs of the first one name.
class vlf_TiledDetector : public vde_Detector
{
    K_OBJECT( vlf_TiledDetector, vde_Detector )
    void fields( ebs_Fields& f ) override;
    void free() override;
    int32 patchWidth() const override { return patchWidthE; }
    int32 patchHeight() const override { return patchHeightE; }
    using vde_Detector::process;
    int32 process( const eim_Image& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const override;

    bool setScaleRange( float minA, float maxA ) override;
    bool setRollRange( float startA, float widthA ) override; // in quarters of the circle
    bool setSensitivity( float sensitivityA ) override;
    bool addRegion( const ets_IntRect& regionA ) override;
    bool clearRegions() override;
    using vde_Detector::createGraph;
    bool createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const override;
    void setSharedData( ebs_Object* objectA ) override;
    void releaseSharedData( ebs_Object* objectA ) override;

    // How the last of its loggers compares hits: positions by the size of the faces, and sizes by their logarithms.
    static float globalDev( const vlf_Hit& hit1A, const vlf_Hit& hit2A );

private:
    struct Search;
    struct View;
    void checkSettings( float refDistanceA ) const;
    void searchScales( const eim_ByteImage& sourceA, float refDistanceA, Search& searchA ) const;
    void scanTiles( const View& viewA, Search& searchA ) const;
    void refine( const View& viewA, Search& searchA ) const;
    bool isAccepted( const vlf_WayPoint& wayPointA ) const;
    float weight( const vlf_WayPoint& wayPointA ) const;
    vde_DetInfo detection( const ets_Float3DVec& placeA, const ets_IntRect& regionA, float actA ) const;
    template<class Use>
    void forTracers( const Use& useA ) const;
    void attachOwnData() const;

    float minDistanceE = 10;        // the sizes of the faces in pixels
    float maxDistanceE = -1;        // below 0 only the image limits it
    mutable ebs_BoolArr quadrantsE; // whether faces are sought that are turned by 0, -90, 180 and 90 degrees
    int32 scalesPerOctaveE = 2;
    vlf_PatchSize tileSizeE;
    vlf_PatchSize minImageSizeE{ -1, -1 }; // below 0 that follows from the tiles
    ebs_ObjectRef scanTracerE;
    ebs_ObjectRef localTracerE;
    float sensitivityE = 0;
    vlf_HitLogger localLoggerE; // for each scale and turn
    vlf_HitLogger globalLoggerE;
    float log2ScaleToDistanceE = 10; // what an octave counts against a distance of one face
    float stageBaseE = 2;            // how much more a hit weighs with each stage
    int32 minStageE = -1;            // as many passed stages are enough, too; -1: all must accept
    ebs_ObjectRef sensSclOpE;        // an ets_ScalarOperator from the sensitivity to the stages that are asked for
    int32 patchWidthE = 28;
    int32 patchHeightE = 28;
    ebs_ObjectRef sharedDataE;   // of the tracers
    int32 tiledMethodE = 1;      // 2: the second tracer goes on from the state of the first, and may reject
    ebs_Cache<bool> hasOwnDataE; // the tracers have them
    ebs_State<ets_IntRectArr> skipRegionsE;
};
