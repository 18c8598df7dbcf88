#pragma once

#include "ebs_ObjectArr.h"
#include "enn_LearnParam.h"
#include "enn_Net.h"

class enn_AdaBoostParam : public enn_LearnParam
{
    K_OBJECT( enn_AdaBoostParam, enn_LearnParam )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<enn_AdaBoostParam>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    int32 maxClassifiers = 0;
    float minWeight = 0;          // a classifier whose vote counts less ends the training
    ebs_ObjectRef seedNetwork;    // each classifier begins as a copy of it
    ebs_ObjectRef seedLearnParam; // for that network
};

// Tells two classes apart by the votes of simple networks, each of which was trained on what its predecessors got
// wrong. What it has learned is copied, but not stored.
class enn_BoostedClassifier : public enn_Net
{
    K_OBJECT( enn_BoostedClassifier, enn_Net )
    void fields( ebs_Fields& f ) override;
    int32 inNodes() const override;
    int32 outNodes() const override { return 1; }
    float recallActivity( const ebs_Object& inObjA ) const override; // the share of the votes for the class

    using enn_Net::batchLearn;
    float batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                      const enn_LearnParam& learnParamA ) override; // both classes count alike
    float batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA, const ebs_FloatArr& weightArrA,
                      const enn_LearnParam& learnParamA ) override;

private:
    ebs_ObjectArr classifierArrE;
    ebs_FloatArr voteArrE;   // of each, 1 in all
    ebs_FloatArr weightArrE; // of the examples, as the last classifier left them
};

// The sum of the weights of the examples that the network takes for the wrong class.
float enn_weightedError( const enn_Net& netA, const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                         const ebs_FloatArr& weightArrA, float thresholdA );
