#pragma once

#include "ebs_Object.h"
#include "ets_Float3DVec.h"

class ets_FloatVec;

// What turns a vector into another one: matrices, affine maps, projections, networks. Input and output may be the same
// object.
class ets_VectorMap : public ebs_Object
{
    K_OBJECT( ets_VectorMap )
    using ebs_Object::operator==;
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<ets_VectorMap>( &objectA ); }
    virtual void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const = 0;
    ets_FloatVec map( const ets_FloatVec& inVecA ) const;
};

class ets_VectorMap2D : public ebs_Object
{
    K_OBJECT( ets_VectorMap2D )
    virtual ets_Float2DVec apply( const ets_Float2DVec& vecA ) const = 0;
    ets_Float2DVec map( const ets_Float2DVec& inA ) const { return apply( inA ); }
    void map( const ets_Float2DVec& inA, ets_Float2DVec& outA ) const { outA = apply( inA ); }
    virtual void applyRow( int32 yA, int32 countA, ets_Float2DVec* outA ) const; // to the first pixels of an image row
};

class ets_VectorMap3D : public ebs_Object
{
    K_OBJECT( ets_VectorMap3D )
    virtual ets_Float3DVec apply( const ets_Float3DVec& vecA ) const = 0;
    virtual ets_Float3DVec apply2( const ets_Float3DVec& vecA ) const { return apply( vecA ); } // for a class with two
    ets_Float3DVec map( const ets_Float3DVec& inA ) const { return apply( inA ); }
    void map( const ets_Float3DVec& inA, ets_Float3DVec& outA ) const { outA = apply( inA ); }
};
