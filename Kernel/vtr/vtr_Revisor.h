#pragma once

#include "ebs_Object.h"

class egp_SpatialGraph;
class eim_Image;
class vde_Detector;

// Measures the landmarks of a tracked face anew.
class vtr_Revisor : public ebs_Object
{
    K_OBJECT( vtr_Revisor )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtr_Revisor>( &objectA ); }

    // Some search with the detector of the tracker, which lends it to them.
    virtual bool needsDetector() const { return false; }
    virtual vde_Detector* detector() const { return nullptr; }
    virtual void setDetector( vde_Detector* ) {}

    // From the landmarks that are known to those in this image. Returns the confidence; below 0 the face is not there
    // and the second graph stays as it is.
    virtual float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                           egp_SpatialGraph& outGraphA ) const = 0;

    virtual bool setSensitivity( float ) { return false; } // returns whether it knows the setting
    virtual void setSharedData( ebs_Object* ) {}           // an object that several modules work with
    virtual void releaseSharedData( ebs_Object* ) {}
};
