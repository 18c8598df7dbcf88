#pragma once

#include "ebs_ObjectRef.h"

class egp_SpatialGraph;
class eim_Image;
class evc_Cue;

// Makes cues of a face in an image.
class vcv_CueCreator : public ebs_Object
{
    K_OBJECT( vcv_CueCreator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcv_CueCreator>( &objectA ); }
    virtual const ebs_ClassId& cueClassId() const = 0;
    virtual const ebs_ClassId& imageClassId() const = 0; // of the images that it wants
    virtual int32 templateId() const = 0;                // the format of its cues

    // Fills a cue of that class and returns its quality. The score tells how sure it is that there is a face.
    virtual float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, float scoreA,
                           evc_Cue& cueA ) const = 0;
    ebs_ObjectRef create( const eim_Image& imageA, const egp_SpatialGraph& graphA, float scoreA ) const;
};
