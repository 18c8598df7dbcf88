#pragma once

#include "enn_Net.h"

#include <functional>

class enn_MlpLearnParam;

// The examples that a network learns: an ebs_FloatArrArr, an ets_FloatVecArr or a collection of objects.
const ebs_Object& enn_getElement( const ebs_Object& arrA, int32 indexA );
void enn_checkBatch( const ebs_Object& arrA, int32 refCountA, int32 weightCountA ); // fails unless all are as many

// Repeats a batch until its error falls no more, and returns that error. learnA teaches one example and returns how
// wrong the answer was.
using enn_LearnExample =
    std::function<float( const ebs_Object& exampleA, int32 indexA, const enn_MlpLearnParam& paramA )>;
float enn_learnEpochs( const ebs_Object& inObjA, int32 refCountA, const ebs_FloatArr& weightArrA,
                       const enn_LearnParam& learnParamA, const enn_LearnExample& learnA );
float enn_learnEpochs( enn_Net& netA, const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                       const ebs_FloatArr& weightArrA, const enn_LearnParam& learnParamA );
