#pragma once

#include "ebs_Object.h"

class ets_FloatVec;

// What turns a vector into a number: classifiers, scores.
class ets_ScalarMap : public ebs_Object
{
    K_OBJECT( ets_ScalarMap )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<ets_ScalarMap>( &objectA ); }
    virtual float map( const ets_FloatVec& inVecA ) const = 0;
};

// What relates two vectors: the kernels of support vector machines.
class ets_ScalarRelation : public ebs_Object
{
    K_OBJECT( ets_ScalarRelation )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<ets_ScalarRelation>( &objectA ); }
    virtual bool isDotProduct() const { return false; }
    virtual float relation( const ets_FloatVec& vec1A, const ets_FloatVec& vec2A ) const = 0;
    virtual float selfRelation( const ets_FloatVec& vecA ) const { return relation( vecA, vecA ); }
};

class ets_ScalarOperator : public ebs_Object
{
    K_OBJECT( ets_ScalarOperator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<ets_ScalarOperator>( &objectA ); }
    virtual float map( float valA ) const = 0;
};

class ets_FlagOperator : public ebs_Object
{
    K_OBJECT( ets_FlagOperator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<ets_FlagOperator>( &objectA ); }
    virtual bool map( float valA ) const = 0;
};
