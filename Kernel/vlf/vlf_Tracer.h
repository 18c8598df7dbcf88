#pragma once

#include "vlf_Feature.h"
#include "vlf_WayPoint.h"

class egp_SpatialGraph;

// Judges a place in a grey image, and may move it closer to the landmark or face that is sought. Tracers follow one
// another: each call is a stage, and a search ends at the first one that rejects the place. What a class does not offer
// fails with its name.
class vlf_Tracer : public ebs_Object
{
    K_OBJECT( vlf_Tracer )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_Tracer>( &objectA ); }

    // The face that it was made for, with the place that it seeks at the origin.
    virtual void getRefGraph( egp_SpatialGraph& graphA ) const;
    virtual void getSpecs( vlf_Specs& specsA ) const;
    virtual vlf_PatchSize sampleSize() const; // what it looks at
    virtual void specs( const vlf_Specs& specsA );
    virtual void refGraph( const egp_SpatialGraph& graphA );

    // Adds what it thinks to the way point and returns its status: 0 if the place is accepted, -1 if not. The way point
    // counts the stages that end with 0. One that decides nothing leaves the status as it was.
    virtual int32 evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const = 0;

    // Some prepare a grid of tiles, so many steps of that size from a corner on. They must see that image next.
    virtual void initTiling( const eim_ByteImage&, int32, int32, int32, int32, int32, int32 ) const {}

    // Objects that several tracers work with, under names: an ebs_ObjectSSet.
    virtual void attachSharedData( const ebs_Object& ) const {}
    virtual void detachSharedData( const ebs_Object& ) const {}
};
