#pragma once

#include "ebs_Object.h"

class egp_SpatialGraph;
class eim_Image;
class vtp_Detection;

// Measures where landmarks are, near those of a graph. The result is a confidence.
class vtp_Detector : public ebs_Object
{
    K_OBJECT( vtp_Detector )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtp_Detector>( &objectA ); }
    virtual bool allowMirroring() const { return false; } // whether it may also look at the mirrored image
    virtual float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, vtp_Detection& detectionA ) const;
};
