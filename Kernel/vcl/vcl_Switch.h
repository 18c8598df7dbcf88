#pragma once

#include "ebs_Object.h"
#include "ebs_String.h"

class egp_SpatialGraph;
class eim_ByteImage;
class eim_Image;

// Puts a face into one of several states, by which models choose what to do with it.
class vcl_Switch : public ebs_Object
{
    K_OBJECT( vcl_Switch )
    virtual int32 stateCount() const { return -1; } // below 0 when it is not known
    virtual ebs_String label() const { return {}; }

    // Each form does what the one before it does unless it is overridden.
    virtual int32 process( const egp_SpatialGraph& graphA ) const;
    virtual int32 process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const;
    virtual int32 process( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA ) const;
};
