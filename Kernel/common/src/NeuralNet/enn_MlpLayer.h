#pragma once

#include "enn_MlpNode.h"

// Neurons with the same inputs. Until it is first asked, a layer may do without them; then it makes them with random
// weights, which are the same for every layer of its size.
class enn_MlpLayer : public enn_Layer
{
    K_OBJECT( enn_MlpLayer, enn_Layer )
    void fields( ebs_Fields& f ) override;
    int32 inNodes() const override { return inNodesE; }
    int32 outNodes() const override { return outNodesE; }
    void inNodes( int32 inNodesA ); // another number drops the nodes
    void outNodes( int32 outNodesA );
    bool isPrenatal() const { return nodeArrE.size() != outNodesE; }

    const ebs_FloatArr& recall( const ebs_FloatArr& inArrA ) override;
    const ebs_FloatArr& activityArr() const { return *activityArrE; } // as recall() returned it
    // A step after the nodes answered inArrA and were wrong by errorArrA. Returns the errors of their inputs.
    const ebs_FloatArr& adapt( const ebs_FloatArr& inArrA, const ebs_FloatArr& errorArrA,
                               const enn_MlpLearnParam& paramA );

    // For each node its weights and then its threshold. Both return where the next layer follows.
    float* exportWeights( float* weightsA ) const;
    const float* importWeights( const float* weightsA );

    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const override;

private:
    void createNodes();
    void randomize();

    int32 inNodesE = 0;
    int32 outNodesE = 0;
    ert_TmplArr<enn_MlpNode> nodeArrE;
    ebs_Cache<ebs_FloatArr> activityArrE;
    ebs_Cache<ebs_FloatArr> errorArrE;
};

uint32 enn_nextRandom( uint32 seedA ); // 16 bits, from the last 16
