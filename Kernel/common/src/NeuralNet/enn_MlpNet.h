#pragma once

#include "enn_MlpLayer.h"
#include "ert_TmplList.h"

class enn_FastMlpNet;

// A perceptron of any number of layers. One without inputs takes as many as its first input has.
class enn_MlpNet : public enn_Net
{
    K_OBJECT( enn_MlpNet, enn_Net )
    void fields( ebs_Fields& f ) override;
    void free() override;
    void import( const enn_FastMlpNet& netA );

    int32 inNodes() const override { return inNodesE; }
    int32 outNodes() const override { return layerCount() > 0 ? layersE[-1].outNodes() : 0; }
    void inNodes( int32 inNodesA );
    int32 layerCount() const { return layersE.size(); }
    const enn_MlpLayer& layer( int32 indexA ) const { return layersE[indexA]; }
    enn_MlpLayer& append( int32 outNodesA ); // a layer behind the others

    const ebs_FloatArr& recall( const ebs_Object& inObjA ) const override;
    const ebs_FloatArr& learn( const ebs_Object& inObjA, const ebs_FloatArr& refArrA,
                               const enn_LearnParam& learnParamA ) override;
    float learn( const ebs_Object& inObjA, float refActivityA, const enn_LearnParam& learnParamA ) override;
    using enn_Net::batchLearn;
    float batchLearn( const ebs_Object& inObjA, const ebs_FloatArrArr& refArrArrA, const ebs_FloatArr& weightArrA,
                      const enn_LearnParam& learnParamA ) override;
    float batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA, const ebs_FloatArr& weightArrA,
                      const enn_LearnParam& learnParamA ) override;

    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    void readLayers( esm_InStream& inA );
    void writeLayers( esm_OutStream& outA ) const;

    // recall() completes them.
    mutable int32 inNodesE = 0;
    mutable ert_TmplList<enn_MlpLayer> layersE;
};
