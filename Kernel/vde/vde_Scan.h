#pragma once

#include "ebs_Fields.h"
#include "ets_IntRect.h"
#include "vde_DetInfo.h"
#include "vde_Feature.h"

#include <functional>
#include <utility>
#include <vector>

class eim_Image;
class vde_AngleMap;

// What detectors have in common that move a patch over an image and let several channels judge what it shows.

// Where to search an image of which somebody names a region. One without area stands for the whole image.
ets_IntRect vde_searchedRegion( const ets_IntRect& regionA, const eim_Image& imageA );

// Fields whose tags are filled up with blanks to one width.
struct vde_WideTags
{
    template<class T>
    void operator()( const char* tagA, T& valueA ) const
    {
        f( ebs_String( "%-*s ", width - 1, tagA ).text(), valueA );
    }

    ebs_Fields& f;
    int32 width;
};

// Which faces somebody asks for. Setters tell whether anything has changed; small changes would only cost time.
struct vde_SearchRange
{
    explicit vde_SearchRange( int32 sensitivityA = 0 ) : externalSensitivity( sensitivityA ) {}
    void fields( const vde_WideTags& f, bool isWholeA = true ); // old data lack the sensitivity of the model
    bool setDistances( float minA, float maxA );
    bool setRolls( float startA, float widthA );
    bool setSensitivity( float sensitivityA );

    float rollWidth() const { return std::max( maxRoll - minRoll, 0.0f ); }
    // A sensitivity above 0 shortens the channels by as many stages, one below 0 asks for as many more hits.
    int32 sensitivity() const;
    int32 clippedStages() const { return std::max( sensitivity(), 0 ); }
    int32 hitLimit() const { return std::max( 1 - sensitivity(), 1 ); }

    float minDistance = 15; // between two landmarks, in pixels of the image
    float maxDistance = 1e20f;
    float minRoll = -45;
    float maxRoll = 45;
    int32 internalSensitivity = 0; // that of the model
    int32 externalSensitivity;     // that which somebody asks for
};

// How what the channels accept becomes detections. The deviations are those of a hit from the best one of its group.
struct vde_HitMerging
{
    void thresholds( const vde_WideTags& f ); // the fields that are stored

    float overlapThr = 0; // hits that share more of their area show the same object
    float outlierRollDev = 0;
    float outlierLogScaleDev = 0;
    float outlierCenterDev = 0; // in widths of the patch
    int32 hitLimit = 1;         // smaller groups are dropped
    int32 maxObjects = -1;      // below 0 all are wanted
    int32 patchWidth = 0;
    int32 patchHeight = 0;
    const vde_AngleMap* panMap = nullptr; // correct what is found, if they are there
    const vde_AngleMap* tiltMap = nullptr;
};

// Which is in the middle of so many hits, weighted by their activity, which adds up. The hits are those that the order
// tells from offsetA on. A message names the detector's class.
vde_DetInfo vde_weightedAverage( const vde_DetInfoArr& hitsA, const ebs_IntArr& orderA, int32 offsetA, int32 sizeA,
                                 const vde_HitMerging& mergingA, const ebs_ClassId& detectorA );

// What the channels accept in an image, and the best of what they see.
class vde_HitRecorder
{
public:
    void start();
    bool takes( const vde_Opinion& opinionA ) const // others need not be added
    {
        return opinionA.status != -1 || opinionA.confidence > bestE.act;
    }
    void add( const vde_Opinion& opinionA, const vde_PoseSpecs& specsA, int32 channelA, const ets_Float3DVec& ulsA,
              int32 hitA = 1 );
    int32 size() const { return hitsE.size(); }
    const vde_DetInfo& best() const { return bestE; }

    // Replaces the array by a detection for each group of hits, the best group first, and returns their number. If that
    // is none, the best candidate is the result, with an activity of -1. finishA() may correct a detection.
    int32 merge( const vde_HitMerging& mergingA, const ebs_ClassId& detectorA, vde_DetInfoArr& infoArrA,
                 const std::function<void( vde_DetInfo& )>& finishA = {} ) const;

private:
    vde_DetInfoArr hitsE;
    vde_DetInfo bestE;
};

// Places that a scan leaves out, row by row.
class vde_SkipRows
{
public:
    void clear() { rectsE.clear(); }
    void add( const ets_IntRect& rectA ) { rectsE.push_back( rectA ); }
    // The places from which a patch would reach into one of the regions, as far as these meet the area. The origin
    // tells where the first place lies, and how far it is to the next one.
    void set( const ets_IntRectArr& regionsA, const ets_IntRect& areaA, const ets_Float3DVec& originA,
              int32 patchWidthA, int32 patchHeightA );

    void goToRow( int32 yA );
    bool skips( int32 xA ) const; // a place in that row

private:
    std::vector<ets_IntRect> rectsE;
    std::vector<std::pair<int32, int32>> rowE; // from the first up to the second place
};
