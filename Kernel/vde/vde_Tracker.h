#pragma once

#include "egp_SpatialGraph.h"

class ets_IntRect;

// An object that a tracker follows from image to image.
class vde_TrackInfo : public ebs_Object
{
    K_OBJECT( vde_TrackInfo )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_TrackInfo>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    egp_SpatialGraph graph; // its landmarks
    int32 id = 0;           // stays with the object
    float conf = 0;         // 0 or less: it is not found
};

class vde_TrackInfoArr : public ebs_Object, public ert_TmplArr<vde_TrackInfo>
{
    K_OBJECT( vde_TrackInfoArr )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_TrackInfoArr>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};

// Follows objects, mostly faces, through a sequence of images. A setter returns whether the tracker takes the setting:
// see vde_Detector; smoothness and quality go from 0 to 1.
class vde_Tracker : public ebs_Object
{
    K_OBJECT( vde_Tracker )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_Tracker>( &objectA ); }

    void reset() override = 0; // forgets all tracks
    // Replaces the array by what is tracked in the next image. The time is in seconds; below 0 it is not known.
    virtual int32 process( const eim_Image& imageA, double timeStampA, vde_TrackInfoArr& infoArrA ) const = 0;

    virtual bool setRegion( const ets_IntRect& regionA );
    virtual bool setScaleRange( float minA, float maxA );
    virtual bool setRollRange( float startA, float widthA );
    virtual bool setPanRange( float startA, float widthA );
    virtual bool setTiltRange( float startA, float widthA );
    virtual bool setSensitivity( float sensitivityA );
    virtual bool setSmoothness( float smoothnessA );
    virtual bool setQuality( float qualityA );

    virtual void setSharedData( ebs_Object* objectA ); // an object that several modules work with
    virtual void releaseSharedData( ebs_Object* objectA );
};
