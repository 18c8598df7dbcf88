#include "enn_MlpLayer.h"

#include "ebs_Fields.h"
#include "egr_Graphics.h"
#include "enn_Activities.h"
#include "enn_LearnParam.h"

void enn_MlpLayer::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102, ebs_INLINE, ebs_VALUE );
    f.word( " innodes = " );
    f.value( inNodesE );
    f.word( " outnodes = " );
    f.value( outNodesE );
    if( version == 101 )
        enn_skipActivatorType( f );

    int32 count = nodeArrE.size();
    if( !f.text() )
        f.value( count );
    else if( f.reading() )
        count = f.in().accept( "prenatal" ) ? 0 : outNodesE;
    else
        f.out().write( count > 0 ? "\n" : " prenatal\n" );
    if( f.reading() )
    {
        f.check( inNodesE >= 0 && outNodesE >= 0 && ( count == 0 || count == outNodesE ),
                 "a layer has as many nodes as it says, or none" );
        f.in().covers( count, ebs_leastBytes<enn_MlpNode> );
        nodeArrE.clear();
        nodeArrE.size( count );
    }
    for( int32 i = 0; i < count; ++i )
    {
        f( ebs_String( "node %i: ", i ).text(), nodeArrE[i] );
        f.check( nodeArrE[i].inNodes() == inNodesE, "a node has other inputs than its layer" );
    }
}

void enn_MlpLayer::inNodes( int32 inNodesA )
{
    if( inNodesA != inNodesE )
        nodeArrE.clear();
    inNodesE = inNodesA;
}

void enn_MlpLayer::outNodes( int32 outNodesA )
{
    if( outNodesA != outNodesE )
        nodeArrE.clear();
    outNodesE = outNodesA;
}

void enn_MlpLayer::createNodes()
{
    // Data tell the numbers without holding the weights.
    constexpr double mostBytes = 256 << 20;
    if( outNodesE * ( sizeof( enn_MlpNode ) + sizeof( float ) * double( inNodesE ) ) > mostBytes )
        ert_raiseError( "enn_MlpLayer: %i nodes with %i inputs are too many", outNodesE, inNodesE );
    nodeArrE.clear();
    nodeArrE.size( outNodesE );
    for( enn_MlpNode& node : nodeArrE )
        node.weightArr.size( inNodesE );
}

uint32 enn_nextRandom( uint32 seedA )
{
    uint32 seed = seedA ? seedA : 1;
    for( int32 i = 0; i < 16; ++i )
    {
        const uint32 bit = uint32( __builtin_parity( seed & 0x8013 ) );
        seed = ( seed >> 1 & 0x7fff ) | bit << 15;
    }
    return seed;
}

void enn_MlpLayer::randomize()
{
    createNodes();
    uint32 seed = 0x1234;
    for( enn_MlpNode& node : nodeArrE )
        for( float& weight : node.weightArr )
        {
            seed = enn_nextRandom( seed );
            weight = float( int32( seed ) - 32768 ) / 32768;
        }
}

const ebs_FloatArr& enn_MlpLayer::recall( const ebs_FloatArr& inArrA )
{
    if( isPrenatal() )
        randomize();
    activityArrE->size( outNodesE );
    enn_activities(
        enn_input( inArrA, inNodesE ).data(), inNodesE, outNodesE,
        [this]( int32 nodeA ) { return nodeArrE[nodeA].weightArr.data(); },
        [this]( int32 nodeA ) { return nodeArrE[nodeA].threshold; }, activityArrE->data() );
    return *activityArrE;
}

const ebs_FloatArr& enn_MlpLayer::adapt( const ebs_FloatArr& inArrA, const ebs_FloatArr& errorArrA,
                                         const enn_MlpLearnParam& paramA )
{
    errorArrE->size( inNodesE );
    errorArrE->fill( 0 );
    for( int32 i = 0; i < nodeArrE.size(); ++i )
        nodeArrE[i].adapt( inArrA.data(), ( *activityArrE )[i], errorArrA[i], paramA, errorArrE->data() );
    return *errorArrE;
}

float* enn_MlpLayer::exportWeights( float* weightsA ) const
{
    float* weights = weightsA;
    for( const enn_MlpNode& node : nodeArrE )
    {
        weights = std::copy( node.weightArr.begin(), node.weightArr.end(), weights );
        *weights++ = node.threshold;
    }
    return weights;
}

const float* enn_MlpLayer::importWeights( const float* weightsA )
{
    createNodes();
    const float* weights = weightsA;
    for( enn_MlpNode& node : nodeArrE )
    {
        std::copy_n( weights, inNodesE, node.weightArr.begin() );
        node.threshold = weights[inNodesE];
        weights += inNodesE + 1;
    }
    return weights;
}

void enn_MlpLayer::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    paint( graphicsA, xA, yA, graphicsA.width() - xA, graphicsA.height() - yA );
}

// All bars of a kind have the same scale, in which the longest one fits. That of a lone node is fixed.
void enn_MlpLayer::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const
{
    float weight = 2, threshold = 2;
    if( nodeArrE.size() > 1 )
    {
        weight = threshold = 0;
        for( const enn_MlpNode& node : nodeArrE )
        {
            for( const float other : node.weightArr )
                weight = std::max( weight, std::abs( other ) );
            threshold = std::max( threshold, std::abs( node.threshold ) );
        }
    }
    for( int32 i = 0; i < nodeArrE.size(); ++i )
    {
        const int32 width = wA / outNodesE;
        nodeArrE[i].paint( graphicsA, xA + i * width, yA, width, hA, 0.5f / weight, 0.5f / threshold );
    }
}
