#pragma once

#include "ebs_IntArr.h"
#include "ebs_ObjectRef.h"
#include "est_Kernel.h"
#include "ets_FloatVecArr.h"

// A support vector machine: the weighted sum of how a vector relates to the support vectors, less a threshold. Without
// a kernel it is the dot product that relates them.
class est_SVM : public ets_ScalarMap
{
    K_OBJECT( est_SVM, ets_ScalarMap )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<est_SVM>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override;
    float map( const ets_FloatVec& inVecA ) const override;

private:
    ets_FloatVecArr vecArrE;
    ebs_FloatArr cffArrE;
    float thrE = 0;
    ebs_ObjectRef kernelRefE;
};

// What a training starts from and where it stands. Models may hold these; nothing here trains.
class est_SVMTrainParam : public ebs_Object
{
    K_OBJECT( est_SVMTrainParam )
    void fields( ebs_Fields& f ) override;

    float smb = 3.4028234663852886e+38f;
    float tol = 0.001f;
    float eps = 1e-6f;
    bool cacheMatrix = false;
    int32 maxIterations = -1;
};

class est_SVMTrainData : public ebs_Object
{
    K_OBJECT( est_SVMTrainData )
    void fields( ebs_Fields& f ) override;
    void free() override; // keeps the parameters

    ebs_ObjectRef kernelRef;
    est_SVMTrainParam trainParam;
    ets_FloatVecArr vecArr;
    ebs_IntArr clsArr;
    ebs_FloatArr alpArr;
    ebs_FloatArr errArr;
    int32 maxErrInd = 0;
    int32 minErrInd = 0;
    float rndSeed = 0;
    ets_FloatVecArr kernelMatrix;
    float thr = 0;
};
