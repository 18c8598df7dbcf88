#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ObjectArr.h"
#include "ets_ScalarMap.h"

// Asks one classifier after the other until one is sure. Below -0.5 the vector is rejected, above 0.5 it is accepted;
// between them, no classifier was sure.
class vfh_ClassifierCascade : public ets_ScalarMap
{
    K_OBJECT( vfh_ClassifierCascade, ets_ScalarMap )
    void fields( ebs_Fields& f ) override;
    float map( const ets_FloatVec& inVecA ) const override;

private:
    float response( int32 stageA, const ets_FloatVec& inVecA ) const;

    ebs_ObjectArr classifiersE; // vectors, which stand for the dot product with them, or scalar maps
    ebs_FloatArr upperThrE;
    ebs_FloatArr lowerThrE;
};
