#include "enn_FastMlpNet.h"

#include "ebs_Fields.h"
#include "enn_Activities.h"
#include "enn_MlpNet.h"

esm_InStream& enn_FastMlpNet::read( esm_InStream& inA )
{
    ebs_ClassId next;
    next.peek( inA );
    if( next.isKindOf( enn_MlpNet::record() ) )
    {
        enn_MlpNet net;
        net.read( inA );
        import( net );
        return inA;
    }
    if( !next.isKindOf( record() ) )
        ert_raiseError( "esm_InStream& enn_FastMlpNet::read( esm_InStream& inA ): cannot read object '%s'",
                        next.name() );
    return Base::read( inA );
}

void enn_FastMlpNet::fields( ebs_Fields& f )
{
    Base::fields( f );
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
    f( "in nodes =     ", inNodesE );
    f( "hidden nodes = ", hiddenNodesE );
    f( "out nodes =    ", outNodesE );
    f( "weight arr =   ", weightArrE );
    f.check( inNodesE >= 0 && hiddenNodesE >= 0 && outNodesE >= 0, "a network has nodes" );
    f.check( weightArrE.size() == hiddenNodesE * ( inNodesE + int64( 1 ) ) + outNodesE * ( hiddenNodesE + int64( 1 ) ),
             "a network has a weight for each input of a node, and its threshold" );
}

void enn_FastMlpNet::free()
{
    inNodesE = hiddenNodesE = outNodesE = 0;
    weightArrE.clear();
    hiddenArrE->clear();
    outArrE->clear();
}

bool enn_FastMlpNet::convert( const ebs_Object& objectA )
{
    return ebs_import<enn_MlpNet>( *this, objectA );
}

void enn_FastMlpNet::import( const enn_MlpNet& netA )
{
    constexpr char function[] = "void enn_FastMlpNet::import( const enn_MlpNet& netA )";
    if( netA.layerCount() != 2 )
        ert_raiseError( "%s:\ncannot copy a network with %i layers; exactly 2 layers are required", function,
                        netA.layerCount() );
    const enn_MlpLayer &hidden = netA.layer( 0 ), &out = netA.layer( 1 );
    if( hidden.isPrenatal() || out.isPrenatal() )
        ert_raiseError( "%s:\ncannot copy a network before its layers have nodes", function );
    free();
    inNodesE = netA.inNodes();
    hiddenNodesE = hidden.outNodes();
    outNodesE = netA.outNodes();
    weightArrE.size( hiddenNodesE * ( inNodesE + 1 ) + outNodesE * ( hiddenNodesE + 1 ) );
    out.exportWeights( hidden.exportWeights( weightArrE.data() ) );
}

// Returns where the next layer's weights begin.
static const float* recallLayer( const float* weightsA, const float* inA, int32 inNodesA, int32 outNodesA,
                                 ebs_FloatArr& activityArrA )
{
    activityArrA.size( outNodesA );
    const auto weightsOf = [=]( int32 nodeA ) { return weightsA + std::ptrdiff_t( nodeA ) * ( inNodesA + 1 ); };
    const auto thresholdOf = [=]( int32 nodeA ) { return weightsOf( nodeA )[inNodesA]; };
    enn_activities( inA, inNodesA, outNodesA, weightsOf, thresholdOf, activityArrA.data() );
    return weightsOf( outNodesA );
}

const ebs_FloatArr& enn_FastMlpNet::recall( const ebs_Object& inObjA ) const
{
    const float* const in = enn_input( inObjA, inNodesE ).data();
    const float* const outWeights = recallLayer( weightArrE.data(), in, inNodesE, hiddenNodesE, *hiddenArrE );
    recallLayer( outWeights, hiddenArrE->data(), hiddenNodesE, outNodesE, *outArrE );
    return *outArrE;
}

const ebs_FloatArr& enn_FastMlpNet::learn( const ebs_Object&, const ebs_FloatArr&, const enn_LearnParam& )
{
    ert_raiseError( "enn_FastMlpNet::learn( const ebs_Object& inObjA const ebs_FloatArr& refArrA, const "
                    "enn_LearnParam& learnParamA )this network cannot be trained" );
}

float enn_FastMlpNet::learn( const ebs_Object&, float, const enn_LearnParam& )
{
    ert_raiseError( "enn_FastMlpNet::learn( const ebs_Object& inObjA float refActivityA, const enn_LearnParam& "
                    "learnParamA ): this network cannot be trained" );
}

void enn_FastMlpNet::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    enn_MlpNet net;
    net.import( *this );
    net.paint( graphicsA, xA, yA );
}

void enn_FastMlpNet::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const
{
    enn_MlpNet net;
    net.import( *this );
    net.paint( graphicsA, xA, yA, wA, hA );
}
