#pragma once

#include "ebs_FloatArrArr.h"

class egr_Graphics;
class enn_LearnParam;

// A network that answers a vector of numbers with another one. What a kind of network does not offer fails with its
// name.
//
// An input is an ebs_FloatArr with inNodes() elements, at least; for a batch of them see enn_Batch.h.
class enn_Net : public ebs_Object
{
    K_OBJECT( enn_Net )
    void fields( ebs_Fields& f ) override;

    virtual int32 inNodes() const = 0;
    virtual int32 outNodes() const = 0;
    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const;
    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const;

    // The answer stays until the network is asked or taught again.
    virtual const ebs_FloatArr& recall( const ebs_Object& inObjA ) const;
    virtual float recallActivity( const ebs_Object& inObjA ) const; // its first element

    // One step towards the wanted answer. Returns the answer before it.
    virtual const ebs_FloatArr& learn( const ebs_Object& inObjA, const ebs_FloatArr& refArrA,
                                       const enn_LearnParam& learnParamA );
    virtual float learn( const ebs_Object& inObjA, float refActivityA, const enn_LearnParam& learnParamA );

    // Learns a batch, whose examples count by their weights or all alike, as long as that helps. Returns the error.
    virtual float batchLearn( const ebs_Object& inObjA, const ebs_FloatArrArr& refArrArrA,
                              const enn_LearnParam& learnParamA );
    virtual float batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                              const enn_LearnParam& learnParamA );
    virtual float batchLearn( const ebs_Object& inObjA, const ebs_FloatArrArr& refArrArrA,
                              const ebs_FloatArr& weightArrA, const enn_LearnParam& learnParamA );
    virtual float batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                              const ebs_FloatArr& weightArrA, const enn_LearnParam& learnParamA );
};

// A single neuron.
class enn_Node : public enn_Net
{
    K_OBJECT( enn_Node, enn_Net )
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const override;
    void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const override;
    virtual float nodeActivity( const ebs_FloatArr& inArrA ) const = 0;
};

// Neurons side by side.
class enn_Layer : public ebs_Object
{
    K_OBJECT( enn_Layer )
    virtual int32 inNodes() const = 0;
    virtual int32 outNodes() const = 0;
    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const;
    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const;
    virtual const ebs_FloatArr& recall( const ebs_FloatArr& inArrA ) = 0;
};

// The object as an input for so many nodes, which it must be.
const ebs_FloatArr& enn_input( const ebs_Object& inObjA, int32 inNodesA );
