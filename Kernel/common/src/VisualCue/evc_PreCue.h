#pragma once

#include "eim_PreImage.h"

class egp_SpatialGraph;

// What is kept of a face in place of its picture: a part of it in a compact form with its landmarks, from which cues
// are computed later.
class evc_PreCue : public eim_PreImage
{
    K_OBJECT( evc_PreCue, eim_PreImage )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<evc_PreCue>( &objectA ); }
    virtual int32 binarySize() const = 0; // of the stored form
    virtual int32 id() const = 0;
    virtual bool isValid() const { return false; } // whether there is a face in it
    virtual void getGraph( egp_SpatialGraph& graphA ) const;
};

class evc_PreCueCreator : public ebs_Object
{
    K_OBJECT( evc_PreCueCreator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<evc_PreCueCreator>( &objectA ); }
    virtual const ebs_ClassId& preCueClassId() const = 0;
    virtual void createPreCue( const eim_Image& imageA, const egp_SpatialGraph& graphA, int32 idA,
                               evc_PreCue& preCueA ) const = 0;
    ebs_ObjectRef createPreCue( const eim_Image& imageA, const egp_SpatialGraph& graphA, int32 idA ) const;
};
