#include "enn_Batch.h"

#include "ebs_FloatArrArr.h"
#include "ebs_ObjectCollection.h"
#include "enn_LearnParam.h"
#include "ets_FloatVecArr.h"

#include <limits>

// Calls bodyA with the array as what it is.
template<class Body>
static auto withBatch( const ebs_Object& arrA, const Body& bodyA )
{
    if( const auto* const rows = ebs_as<ebs_FloatArrArr>( &arrA ) )
        return bodyA( *rows );
    if( const auto* const vectors = ebs_as<ets_FloatVecArr>( &arrA ) )
        return bodyA( *vectors );
    if( const auto* const objects = ebs_as<ebs_ObjectCollection>( &arrA ) )
        return bodyA( *objects );
    ert_raiseError( "const ebs_Object& enn_getElement( const ebs_Object& arrA, int32 indexA ):\narrA (%s) is not a "
                    "recognized array type",
                    arrA.classId().name() );
}

static const ebs_Object* elementOf( const ebs_ObjectCollection& objectsA, int32 indexA )
{
    return objectsA.at( indexA );
}
template<class Arr>
static const ebs_Object* elementOf( const Arr& arrA, int32 indexA )
{
    return &arrA[indexA];
}

const ebs_Object& enn_getElement( const ebs_Object& arrA, int32 indexA )
{
    const ebs_Object* const element =
        withBatch( arrA, [indexA]( const auto& elementsA ) { return elementOf( elementsA, indexA ); } );
    if( !element )
        ert_raiseError( "enn_getElement: place %i of the batch is empty", indexA );
    return *element;
}

void enn_checkBatch( const ebs_Object& arrA, int32 refCountA, int32 weightCountA )
{
    const int32 count = withBatch( arrA, []( const auto& elementsA ) { return elementsA.size(); } );
    if( count != refCountA || count != weightCountA )
        ert_raiseError( "enn_checkBatch: there are %i inputs, %i references and %i weights", count, refCountA,
                        weightCountA );
}

float enn_learnEpochs( const ebs_Object& inObjA, int32 refCountA, const ebs_FloatArr& weightArrA,
                       const enn_LearnParam& learnParamA, const enn_LearnExample& learnA )
{
    enn_checkBatch( inObjA, refCountA, weightArrA.size() );
    enn_MlpLearnParam param = enn_mlpLearnParam( learnParamA );
    const float factor = float( refCountA ) * param.learnFactor;
    for( float least = std::numeric_limits<float>::max();; )
    {
        float error = 0;
        for( int32 i = 0; i < refCountA; ++i )
        {
            param.learnFactor = weightArrA[i] * factor;
            error += weightArrA[i] * learnA( enn_getElement( inObjA, i ), i, param );
        }
        if( !( error < least ) )
            return error;
        least = error;
    }
}

float enn_learnEpochs( enn_Net& netA, const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA,
                       const ebs_FloatArr& weightArrA, const enn_LearnParam& learnParamA )
{
    const auto learn = [&]( const ebs_Object& exampleA, int32 indexA, const enn_MlpLearnParam& paramA )
    {
        const float error = netA.learn( exampleA, refActivityArrA[indexA], paramA ) - refActivityArrA[indexA];
        return error * error;
    };
    return enn_learnEpochs( inObjA, refActivityArrA.size(), weightArrA, learnParamA, learn );
}
