#pragma once

#include "ebs_Object.h"

class egp_SpatialGraph;
class eim_Image;

// Tells how much a face has of an attribute.
class vcl_BinClassifier : public ebs_Object
{
    K_OBJECT( vcl_BinClassifier )
    virtual const char* classTag() const = 0; // the attribute's name; may be none
    virtual float process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const = 0;
};
