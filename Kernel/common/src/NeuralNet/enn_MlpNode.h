#pragma once

#include "enn_Net.h"

class ebs_Names;
class ebs_String;
class enn_MlpLearnParam;

// Old data name the function of their nodes, which is the same for all by now.
enum enn_ActivatorType : int32
{
    enn_S_ACTIVATOR = 1,
    enn_Z_ACTIVATOR
};
const ebs_Names& ebs_names( enn_ActivatorType );
enn_ActivatorType enn_activatorType( const ebs_String& stringA );
void enn_skipActivatorType( ebs_Fields& f );

// A neuron that answers by the logistic function of its weighted inputs less its threshold.
class enn_MlpNode : public enn_Node
{
    K_OBJECT( enn_MlpNode, enn_Node )
    void fields( ebs_Fields& f ) override;
    int32 inNodes() const override { return weightArr.size(); }
    int32 outNodes() const override { return 1; }
    float nodeActivity( const ebs_FloatArr& inArrA ) const override;
    float recallActivity( const ebs_Object& inObjA ) const override;

    using enn_Node::batchLearn;
    using enn_Node::learn;
    float learn( const ebs_Object& inObjA, float refActivityA, const enn_LearnParam& learnParamA ) override;
    float batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA, const ebs_FloatArr& weightArrA,
                      const enn_LearnParam& learnParamA ) override;

    // A step after the node answered activityA and was wrong by errorA. Adds its share in the errors of its inputs.
    void adapt( const float* inA, float activityA, float errorA, const enn_MlpLearnParam& paramA,
                float* inErrorsA = nullptr );

    // The weights as bars, then the threshold. Factor 0 fits them in.
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA, float weightFactorA,
                float thresholdFactorA ) const;

    ebs_FloatArr weightArr;
    float threshold = 0;

private:
    struct Momentum // the last step
    {
        ebs_FloatArr weightArr;
        float threshold = 0;
    };
    ebs_Cache<Momentum> momentumE;
};
