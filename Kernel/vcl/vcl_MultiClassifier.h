#pragma once

#include "ebs_Object.h"

class egp_SpatialGraph;
class eim_Image;
class ets_FloatVec;

// Tells which of several classes a face belongs to.
class vcl_MultiClassifier : public ebs_Object
{
    K_OBJECT( vcl_MultiClassifier )
    virtual int32 classCount() const = 0;
    virtual const char* classTag( int32 indexA ) const = 0;

    // Gives a value for each class and returns a confidence. The best class and its value go to the last two, which may
    // be none and stay as they are when there is no best class.
    virtual float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& valuesA,
                           int32* bestIndexA, float* bestValueA ) const = 0;
};
