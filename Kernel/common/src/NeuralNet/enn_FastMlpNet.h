#pragma once

#include "enn_Net.h"

class enn_MlpNet;

// A trained perceptron with one hidden layer, for use only. It answers as the enn_MlpNet from which it is made or read.
class enn_FastMlpNet : public enn_Net
{
    K_OBJECT( enn_FastMlpNet, enn_Net )
    esm_InStream& read( esm_InStream& inA ) override; // also an enn_MlpNet
    void fields( ebs_Fields& f ) override;
    void free() override;
    void import( const enn_MlpNet& netA ); // whose two layers must have their nodes

    int32 inNodes() const override { return inNodesE; }
    int32 hiddenNodes() const { return hiddenNodesE; }
    int32 outNodes() const override { return outNodesE; }
    const ebs_FloatArr& weightArr() const { return weightArrE; } // of each node, followed by its threshold

    const ebs_FloatArr& recall( const ebs_Object& inObjA ) const override;
    const ebs_FloatArr& learn( const ebs_Object& inObjA, const ebs_FloatArr& refArrA,
                               const enn_LearnParam& learnParamA ) override; // both fail
    float learn( const ebs_Object& inObjA, float refActivityA, const enn_LearnParam& learnParamA ) override;

    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    int32 inNodesE = 0;
    int32 hiddenNodesE = 0;
    int32 outNodesE = 0;
    ebs_FloatArr weightArrE;
    ebs_Cache<ebs_FloatArr> hiddenArrE;
    ebs_Cache<ebs_FloatArr> outArrE;
};
