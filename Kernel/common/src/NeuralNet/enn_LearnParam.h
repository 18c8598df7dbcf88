#pragma once

#include "ebs_Object.h"

// How a network learns; each kind has its own.
class enn_LearnParam : public ebs_Object
{
    K_OBJECT( enn_LearnParam )
    void fields( ebs_Fields& f ) override;
};

class enn_MlpLearnParam : public enn_LearnParam
{
    K_OBJECT( enn_MlpLearnParam, enn_LearnParam )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    float learnFactor = 0.01f;
    float decayFactor = 0;    // of the weights in each step
    float momentumFactor = 0; // of the last step that is repeated
};

const enn_MlpLearnParam& enn_mlpLearnParam( const enn_LearnParam& paramA ); // which it must be

// Settings that travel with a network that is to be trained; nothing here reads them.
class enn_TrainParam : public ebs_Object
{
    K_OBJECT( enn_TrainParam )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    int32 noImproveEpochs = 50;
    int32 maxEpochs = 100;
    float minError = 0;
    float testFraction = 0.25f;
    bool shuffle = true;
};

class enn_ActivityScheme : public ebs_Object
{
    K_OBJECT( enn_ActivityScheme )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    float posDistance = 0;
    float negDistance = 0;
    int32 patternType = 0;
    int32 positions = 0;
    float borderDistance = 0;
};
