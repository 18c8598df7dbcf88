#pragma once

#include "vde_DetInfo.h"
#include "vde_Pose.h"

class egp_SpatialGraph;
class eim_ByteImage;
class eim_Image;
class ets_IntRect;

// Finds objects, mostly faces, in an image. A setter returns whether the detector knows the setting. Angles are in
// degrees, and their ranges go from startA to startA + widthA.
class vde_Detector : public ebs_Object
{
    K_OBJECT( vde_Detector )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_Detector>( &objectA ); }

    virtual int32 patchWidth() const = 0; // the pixels that a detection of size 1 covers
    virtual int32 patchHeight() const = 0;
    virtual const egp_SpatialGraph& refGraph() const;
    virtual const egp_SpatialGraph& refGraph( int32 indexA ) const;
    virtual void createHeatMap( const eim_Image& inImageA, eim_Image& outImageA ) const;

    // Replaces the array by what is found and returns its size. A region without area stands for the whole image. When
    // there is nothing, a single entry of negative activity may tell the best candidate. A class overrides one of the
    // first two forms.
    virtual int32 process( const eim_Image& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const;
    virtual int32 process( const eim_ByteImage& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const;
    virtual int32 process( const eim_ByteImage& imageA, vde_DetInfoArr& infoArrA ) const;

    // How large the objects are, as distances in the detector's own measure. A class overrides one of the two.
    virtual bool setRange( float minDistA, float maxDistA );
    virtual bool setScaleRange( float minA, float maxA );
    virtual bool setRollRange( float startA, float widthA );
    virtual bool setPanRange( float startA, float widthA );
    virtual bool setTiltRange( float startA, float widthA );
    virtual bool setSensitivity( float sensitivityA );
    virtual bool setMaxObjects( float maxObjectsA );

    // Regions in which the next run does not search.
    virtual bool addRegion( const ets_IntRect& regionA );
    virtual bool clearRegions();

    // The landmarks of a detection, in a graph of that class. False when the detector knows none.
    virtual const ebs_ClassId& graphClassId() const;
    virtual bool createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const;
    virtual bool createGraph( const vde_DetInfo& infoA, const eim_Image& imageA, egp_SpatialGraph& graphA,
                              float* confA ) const;

    virtual void setSharedData( ebs_Object* objectA ); // an object that several modules work with
    virtual void releaseSharedData( ebs_Object* objectA );

private:
    ebs_State<bool> isForwardingE;
};

// Makes the landmarks of the best object in a region and returns its confidence. That is 0 when nothing is there, and
// -1 when there are candidates only or the detector knows no landmarks; the graph then stays as it is.
float vde_bestGraph( const vde_Detector& detectorA, const eim_Image& imageA, const ets_IntRect& regionA,
                     egp_SpatialGraph& graphA );

// The landmarks where a detection is, from those that its detector has within the patch: of a view, which shows them as
// they are but for the roll, or of a head that looks ahead, with depths.
egp_SpatialGraph vde_placedView( const egp_SpatialGraph& viewA, const vde_DetInfo& infoA, int32 patchWidthA,
                                 int32 patchHeightA );
egp_SpatialGraph vde_placedHead( const egp_SpatialGraph& headA, const vde_DetInfo& infoA, int32 patchWidthA,
                                 int32 patchHeightA, vde_EulerConvention conventionA );
