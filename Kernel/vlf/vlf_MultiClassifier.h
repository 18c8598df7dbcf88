#pragma once

#include "ebs_StringList.h"
#include "ets_FloatVec.h"
#include "ets_ScalarMap.h"
#include "vcl_MultiClassifier.h"
#include "vlf_FacePatch.h"

// Judges to which of several classes a face belongs, by a feature for each.
class vlf_MultiClassifier : public vcl_MultiClassifier
{
    K_OBJECT( vlf_MultiClassifier, vcl_MultiClassifier )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_MultiClassifier>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    int32 classCount() const override { return tagListE.size(); }
    const char* classTag( int32 indexA ) const override { return tagListE[indexA].text(); }
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& valuesA, int32* bestIndexA,
                   float* bestValueA ) const override;

private:
    vlf_FacePatch patchE;
    ebs_ObjectRef featureArrE;
    ebs_ObjectRef vectorMapE; // an ets_VectorMap of the scores, or none
    float confFactorE = 0;    // the scores are scaled and bent to -1 to 1
    float confOffsetE = 0;
    ebs_StringList tagListE;
    ebs_ObjectRef classValMapE; // an ets_ScalarMap that gives the value, or none
    ebs_ObjectRef confMapE;     // an ets_ScalarMap that gives the confidence, or none
};

// Turns the confidences of classes into a number such as an age: a polynomial of each, added up.
class vlf_MclRegSclMap : public ets_ScalarMap
{
    K_OBJECT( vlf_MclRegSclMap, ets_ScalarMap )
    void fields( ebs_Fields& f ) override;
    float map( const ets_FloatVec& inVecA ) const override;
    float fPrd( const ets_FloatVec& inVecA, const ets_FloatVec& refVecA ) const; // the sum of the polynomials

private:
    ebs_ObjectRef preMapE; // an ets_VectorMap, or none
    int32 orderE = 0;
    ets_FloatVec vecE; // for each confidence the factors of its powers, from the first on
    float mapOffsE = 0;
    bool useExpE = false;
    float fixOffsE = 0; // subtracted at the end
    float minOutE = 0;
    float maxOutE = 0;
};
