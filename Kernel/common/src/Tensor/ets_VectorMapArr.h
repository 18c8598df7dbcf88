#pragma once

#include "ebs_ObjectRef.h"
#include "ets_VectorMap.h"

// Maps one after the other, the first one first. They stand in a collection, which may be assigned as it is.
class ets_VectorMapArr : public ets_VectorMap
{
    K_OBJECT( ets_VectorMapArr, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { mapArrRefE.collectivate(); }
    void free() override { mapArrRefE.release(); }
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    ebs_ObjectRef mapArrRefE;
};

class ets_VectorMap2DArr : public ets_VectorMap2D
{
    K_OBJECT( ets_VectorMap2DArr, ets_VectorMap2D )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { mapArrRefE.collectivate(); }
    void free() override { mapArrRefE.release(); }
    ets_Float2DVec apply( const ets_Float2DVec& vecA ) const override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    ebs_ObjectRef mapArrRefE;
};

// Scales vectors to length 1; a zero vector stays.
class ets_Normalizer : public ets_VectorMap
{
    K_OBJECT( ets_Normalizer, ets_VectorMap )
    void fields( ebs_Fields& f ) override;
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;
};
