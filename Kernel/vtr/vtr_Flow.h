#pragma once

#include "ebs_Object.h"

class egp_SpatialGraph;
class eim_Image;

// Moves the landmarks of a face from image to image, without searching for it.
class vtr_Flow : public ebs_Object
{
    K_OBJECT( vtr_Flow )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtr_Flow>( &objectA ); }

    virtual void init( const eim_Image& imageA, const egp_SpatialGraph& inGraphA ) const = 0; // where the face is now
    // Sets the landmarks in the next image. Returns the confidence; at 0 or less the face is lost.
    virtual float process( const eim_Image& imageA, egp_SpatialGraph& outGraphA ) const = 0;

    virtual void setSharedData( ebs_Object* ) {} // an object that several modules work with
    virtual void releaseSharedData( ebs_Object* ) {}
};
