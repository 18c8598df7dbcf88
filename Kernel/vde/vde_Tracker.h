#pragma once

#include "egp_SpatialGraph.h"

// An object that a tracker follows from image to image.
class vde_TrackInfo : public ebs_Object
{
    K_OBJECT( vde_TrackInfo )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_TrackInfo>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    egp_SpatialGraph graph; // its landmarks
    int32 id = 0;           // stays with it
    float conf = 0;         // above 0 it is found
};

class vde_TrackInfoArr : public ebs_Object, public ert_TmplArr<vde_TrackInfo>
{
    K_OBJECT( vde_TrackInfoArr )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_TrackInfoArr>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};

// Follows objects through a sequence of images. A setter returns whether the tracker knows the setting. Angles are in
// degrees, and their ranges go from startA to startA + widthA.
class vde_Tracker : public ebs_Object
{
    K_OBJECT( vde_Tracker )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_Tracker>( &objectA ); }
    void reset() override = 0; // forgets all objects

    // Replaces the array by the objects in the next image and returns their number. The time is in seconds; -1 when it
    // is not known.
    virtual int32 process( const eim_Image& imageA, double timeStampA, vde_TrackInfoArr& infoArrA ) const = 0;

    virtual bool setRegion( const ets_IntRect& ) { return false; }
    virtual bool setScaleRange( float /*minA*/, float /*maxA*/ ) { return false; }
    virtual bool setRollRange( float /*startA*/, float /*widthA*/ ) { return false; }
    virtual bool setPanRange( float /*startA*/, float /*widthA*/ ) { return false; }
    virtual bool setTiltRange( float /*startA*/, float /*widthA*/ ) { return false; }
    virtual bool setSensitivity( float ) { return false; }
    virtual bool setSmoothness( float ) { return false; } // 0 to 1
    virtual bool setQuality( float ) { return false; }    // 0 to 1

    virtual void setSharedData( ebs_Object* ) {} // an object that several modules work with
    virtual void releaseSharedData( ebs_Object* ) {}
};
