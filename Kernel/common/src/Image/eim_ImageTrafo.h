#pragma once

#include "ebs_ObjectRef.h"
#include "eim_Image.h"

class ets_FloatVec;

// Turns an image into another one. Input and output may be the same.
class eim_ImageTrafo : public ebs_Object
{
    K_OBJECT( eim_ImageTrafo )
    virtual bool isSupported( const ebs_ClassId& inClassIdA, const ebs_ClassId& outClassIdA ) const;
    virtual void process( const eim_Image& inImageA, eim_Image& outImageA ) const = 0;
    ebs_ObjectRef process( const eim_Image& inImageA ) const; // an image of the same class
};

// Turns an image into a vector.
class eim_ImageVecMap : public ebs_Object
{
    K_OBJECT( eim_ImageVecMap )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<eim_ImageVecMap>( &objectA ); }
    virtual void map( const eim_Image& imageA, ets_FloatVec& vecA ) const = 0;
    ets_FloatVec map( const eim_Image& imageA ) const;
};
