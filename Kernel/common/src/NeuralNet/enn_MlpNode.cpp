/*
 * Computes and trains a single logistic neuron and draws it as bars. Asking and learning both go
 * through nodeActivity(), which takes the threshold off the weighted sum. learn() needs that
 * activity first and hands it with the error to adapt(), which changes the weights and the
 * threshold and, with momentum, keeps the step for the next call. The threshold acts like the
 * weight of one more input that is constantly -1, hence its opposite signs.
 */
#include "enn_MlpNode.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "egr_Graphics.h"
#include "enn_Batch.h"
#include "enn_LearnParam.h"

const ebs_Names& ebs_names( enn_ActivatorType )
{
    static const ebs_Names names( "enn_ActivatorType: unhandled value '%i'",
                                  "enn_activatorType( ebs_String stringA ): invalid string '%s'",
                                  { { enn_S_ACTIVATOR, "enn_S_ACTIVATOR" }, { enn_Z_ACTIVATOR, "enn_Z_ACTIVATOR" } } );
    return names;
}

enn_ActivatorType enn_activatorType( const ebs_String& stringA )
{
    // The value 0 only picks the overload of ebs_names and is no activator itself.
    return enn_ActivatorType( ebs_names( enn_ActivatorType() ).value( stringA.text() ) );
}

void enn_skipActivatorType( ebs_Fields& f )
{
    auto type = enn_S_ACTIVATOR;
    int32 anyNumber = 0;
    if( f.text() )
        f( "activator type = ", type );
    else
        f.value( anyNumber );
}

void enn_MlpNode::fields( ebs_Fields& f )
{
    // Data before version 101 hold the activator type ahead of the threshold. It must be read off
    // first, or the threshold would be read from its place.
    if( f.version( record(), 101 ) < 101 )
        enn_skipActivatorType( f );
    f( "threshold =      ", threshold );
    f( "weight arr =     ", weightArr );
}

float enn_MlpNode::nodeActivity( const ebs_FloatArr& inArrA ) const
{
    // enn_input() refuses an input shorter than the weights before the product reads it. Elements
    // beyond inNodes() do not count.
    return fastFermi( ebs_dotProduct( weightArr.data(), enn_input( inArrA, inNodes() ).data(), inNodes() ) -
                      threshold );
}

// The inherited way leads through recall(), which this class does not offer.
float enn_MlpNode::recallActivity( const ebs_Object& inObjA ) const
{
    return nodeActivity( enn_input( inObjA, inNodes() ) );
}

void enn_MlpNode::adapt( const float* inA, float activityA, float errorA, const enn_MlpLearnParam& paramA,
                         float* inErrorsA )
{
    // The slope of the logistic function is activity * ( 1 - activity ). An error of 0.5 at
    // activity 0.5 gives 0.125, while a node near 0 or 1 hardly moves.
    const auto delta = float( double( errorA * activityA ) * ( 1.0 - activityA ) );
    // Must come before the step: the inputs share the error by the weights that produced the
    // answer.
    for( int32 i = 0; inErrorsA && i < weightArr.size(); ++i )
        inErrorsA[i] += delta * weightArr[i];

    const float step = delta * paramA.learnFactor, decay = paramA.decayFactor, momentum = paramA.momentumFactor;
    if( momentum == 0 )
    {
        for( int32 i = 0; i < weightArr.size(); ++i )
            weightArr[i] = weightArr[i] - decay * weightArr[i] + step * inA[i];
        threshold = threshold - decay * threshold - step;
        return;
    }
    Momentum& last = *momentumE;
    // A first step, or one after the number of weights changed, has no step before it that would
    // fit, so it starts from zeros.
    if( last.weightArr.size() != weightArr.size() )
    {
        last.weightArr.size( weightArr.size() );
        last.weightArr.fill( 0 );
        last.threshold = 0;
    }
    for( int32 i = 0; i < weightArr.size(); ++i )
    {
        weightArr[i] = weightArr[i] + momentum * last.weightArr[i] - decay * weightArr[i] + step * inA[i];
        // Kept without momentum and decay, so a step reaches into the next one only and does not
        // pile up.
        last.weightArr[i] = step * inA[i];
    }
    threshold = threshold - decay * threshold - momentum * last.threshold - step;
    last.threshold = step;
}

float enn_MlpNode::learn( const ebs_Object& inObjA, float refActivityA, const enn_LearnParam& learnParamA )
{
    const enn_MlpLearnParam& param = enn_mlpLearnParam( learnParamA );
    const ebs_FloatArr& in = enn_input( inObjA, inNodes() );
    const float activity = nodeActivity( in );
    adapt( in.data(), activity, refActivityA - activity, param );
    return activity;
}

float enn_MlpNode::batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                               const ebs_FloatArr& weightArrA, const enn_LearnParam& learnParamA )
{
    return enn_learnEpochs( *this, inObjA, refActivityArrA, weightArrA, learnParamA );
}

void enn_MlpNode::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const
{
    paint( graphicsA, xA, yA, 128, 128 );
}

void enn_MlpNode::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA ) const
{
    paint( graphicsA, xA, yA, wA, hA, 0, 0 );
}

void enn_MlpNode::paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 wA, int32 hA, float weightFactorA,
                         float thresholdFactorA ) const
{
    egr_GraphicsPtr pen;
    // The colours are set on a clone, as the caller's graphics are const.
    pen = graphicsA.clone();
    pen->setColor( 255, 255, 255 );
    pen->drawRect( xA, yA, wA, hA );

    // One slot for each weight and one for the threshold. For a width of 128 and two inputs a slot
    // is 122 / 3 = 40.67 wide, which puts the bars at 4, 44 and 85 from the left.
    const double distance = ( wA - 6.0 ) / ( inNodes() + 1 );
    const auto paintBar = [&]( int32 indexA, double valueA )
    {
        const int32 x = xA + 4 + ebs_toInt32( indexA * distance ), half = hA / 2;
        // Bars start at the middle line, positive ones upwards, and are cut at the frame.
        const int32 height = std::clamp( ebs_toInt32( valueA * hA ), -half, half );
        pen->drawRect( x, yA + half - std::max( height, 0 ), std::max( 1, ebs_toInt32( 0.75 * distance ) ),
                       std::abs( height ) );
    };
    const double norm = std::sqrt( ebs_dotProduct( weightArr.data(), weightArr.data(), inNodes() ) );
    const double weightFactor = weightFactorA != 0 ? weightFactorA : 1 / norm;
    pen->setColor( 0, 255, 0 );
    for( int32 i = 0; i < inNodes(); ++i )
        paintBar( i, weightArr[i] * weightFactor );
    pen->setColor( 255, 0, 0 );
    paintBar( inNodes(), threshold * ( thresholdFactorA != 0 ? thresholdFactorA : 0.1f ) );
}
