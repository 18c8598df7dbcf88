#include "enn_BoostedClassifier.h"

#include "ebs_Fields.h"
#include "enn_Batch.h"

#include <cmath>

void enn_AdaBoostParam::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED );
    f( "max classifiers =  ", maxClassifiers );
    f( "min weight =       ", minWeight );
    f( "seed network =     ", seedNetwork );
    f( "seed learn param = ", seedLearnParam );
}

void enn_BoostedClassifier::fields( ebs_Fields& f )
{
    Base::fields( f );
    f.version( record(), 100, ebs_NAMED );
    if( !f.reading() )
        return;
    classifierArrE.clear();
    voteArrE.clear();
    weightArrE.clear();
}

int32 enn_BoostedClassifier::inNodes() const
{
    return classifierArrE.size() > 0 ? classifierArrE[0].object<enn_Net>().inNodes() : 0;
}

static bool isPositive( const enn_Net& netA, const ebs_Object& inObjA, float thresholdA = 0.5f )
{
    return netA.recallActivity( inObjA ) > thresholdA;
}

float enn_BoostedClassifier::recallActivity( const ebs_Object& inObjA ) const
{
    float votes = 0;
    for( int32 i = 0; i < classifierArrE.size(); ++i )
        if( isPositive( classifierArrE[i].object<enn_Net>(), inObjA ) )
            votes += voteArrE[i];
    return votes;
}

float enn_weightedError( const enn_Net& netA, const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                         const ebs_FloatArr& weightArrA, float thresholdA )
{
    enn_checkBatch( inObjA, refActivityArrA.size(), weightArrA.size() );
    float error = 0;
    for( int32 i = 0; i < refActivityArrA.size(); ++i )
        if( isPositive( netA, enn_getElement( inObjA, i ), thresholdA ) != ( refActivityArrA[i] > thresholdA ) )
            error += weightArrA[i];
    return error;
}

float enn_BoostedClassifier::batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                                         const enn_LearnParam& learnParamA )
{
    const int32 size = refActivityArrA.size(), positives = refActivityArrA.countGreater( 0.5f );
    ebs_FloatArr weights;
    weights.size( size );
    for( int32 i = 0; i < size; ++i )
        weights[i] = float( 0.5 / ( refActivityArrA[i] > 0.5f ? positives : size - positives ) );
    return batchLearn( inObjA, refActivityArrA, weights, learnParamA );
}

// Scales the numbers so that they add up to 1, if they can.
static void normalize( ebs_FloatArr& arrA )
{
    const float sum = arrA.sum();
    for( float& value : arrA )
        value = sum > 0 ? value * ( 1 / sum ) : 0;
}

float enn_BoostedClassifier::batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                                         const ebs_FloatArr& weightArrA, const enn_LearnParam& learnParamA )
{
    const auto* const param = ebs_as<enn_AdaBoostParam>( &learnParamA );
    if( !param )
        ebs_refuse( enn_AdaBoostParam::record(), learnParamA );
    enn_checkBatch( inObjA, refActivityArrA.size(), weightArrA.size() );
    classifierArrE.clear();
    voteArrE.clear();
    weightArrE = weightArrA;

    constexpr float leastError = 1e-10f; // a classifier without errors would have all votes
    for( float error = 1; classifierArrE.size() < param->maxClassifiers && error > leastError; )
    {
        ebs_ObjectRef seed = param->seedNetwork;
        enn_Net& net = seed.object<enn_Net>();
        net.batchLearn( inObjA, refActivityArrA, weightArrE, param->seedLearnParam.object<enn_LearnParam>() );
        error = std::max( enn_weightedError( net, inObjA, refActivityArrA, weightArrE, 0.5f ), leastError );
        const auto vote = float( 0.5 * std::log( ( 1.0 - error ) / error ) );
        if( !( vote >= param->minWeight ) )
            break;
        classifierArrE.append() = net;
        voteArrE.append( vote );
        for( int32 i = 0; i < weightArrE.size(); ++i )
        {
            const bool isRight = isPositive( net, enn_getElement( inObjA, i ) ) == ( refActivityArrA[i] > 0.5f );
            weightArrE[i] *= float( std::exp( isRight ? -double( vote ) : double( vote ) ) );
        }
        normalize( weightArrE );
    }
    normalize( voteArrE );
    return enn_weightedError( *this, inObjA, refActivityArrA, weightArrA, 0.5f );
}
