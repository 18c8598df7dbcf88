#pragma once

#include "ebs_IntArr.h"
#include "ets_FloatMat.h"

// Parameters and results of estimates made elsewhere, as data hold them. Nothing here computes them.

class est_FloatLinEstResult : public ebs_Object
{
    K_OBJECT( est_FloatLinEstResult )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override;

    ets_FloatVec inOffsetVec;
    ets_FloatVec outOffsetVec;
    ets_FloatMat mat;
    int32 rank = 0; // this and the next are not stored
    ets_FloatVec singularValues;

protected:
    bool convert( const ebs_Object& objectA );
};

class est_LinearEstimator : public ebs_Object
{
    K_OBJECT( est_LinearEstimator )
    void fields( ebs_Fields& f ) override;
};

class est_LDA : public ebs_Object // a linear discriminant analysis
{
    K_OBJECT( est_LDA )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<est_LDA>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { *this = est_LDA(); }

    ebs_IntArr sizeArr;     // samples of each class
    ets_FloatVec avg;       // of all
    ets_FloatVecArr avgArr; // of each class
    ets_FloatMat sbMat;     // the scatter between classes
    ets_FloatMat swMat;     // and within them
    ebs_FloatArr eigenValueArr;
    ets_FloatMat eigenVectorMat;
};

class est_ICA : public ebs_Object // an independent component analysis
{
    K_OBJECT( est_ICA )
    void fields( ebs_Fields& f ) override;
    void free() override { results.clear(); }

    int32 basisCount = -1;
    int32 icaCount = -1;
    int32 method = 1;
    int32 maxIterations = 500; // a try
    int32 maxTries = 5;
    float epsilon = 0.0001f;

    struct Results
    {
        ets_FloatVec avg;
        ets_FloatVec eigenValues;
        ets_FloatMat eigenVectorMat;
        ets_FloatMat whiteningMat;
        ets_FloatMat dewhiteningMat;
        ets_FloatMat mixingMat;
        ets_FloatMat separatingMat;
    };
    ebs_State<Results> results; // neither stored nor copied
};
