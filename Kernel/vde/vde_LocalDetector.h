#pragma once

#include "ebs_Object.h"
#include "ets_Float2DVec.h"

class egp_SpatialGraph;
class eim_ByteImage;
class eim_Image;

// Moves the nodes of a graph onto the landmarks near them. The result is a confidence: above 0 they are found. Both
// graphs may be one. A class overrides one of the two forms.
class vde_LocalDetector : public ebs_Object
{
    K_OBJECT( vde_LocalDetector )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_LocalDetector>( &objectA ); }

    virtual ets_Float2DVec refPose() const { return {}; } // tilt and pan of the heads that it is made for, in degrees
    virtual float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                           egp_SpatialGraph& outGraphA ) const;
    virtual float process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
                           egp_SpatialGraph& outGraphA ) const;

private:
    ebs_State<bool> isForwardingE;
};
