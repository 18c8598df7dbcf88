#include "ebs_ObjectList.h"
#include "ebs_testing.h"
#include "ebs_testLibrary.h"
#include "enn_Batch.h"
#include "enn_BoostedClassifier.h"
#include "enn_lib.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

namespace
{

// Takes the numbers on one side of a limit for the class. It learns by trying all.
class exb_Limit : public enn_Net
{
    K_OBJECT( exb_Limit, enn_Net )
    int32 inNodes() const override { return 1; }
    int32 outNodes() const override { return 1; }
    float recallActivity( const ebs_Object& inObjA ) const override
    {
        return float( ( dynamic_cast<const ebs_FloatArr&>( inObjA )[0] > limit ) == isAbove );
    }
    using enn_Net::batchLearn;
    float batchLearn( const ebs_Object& inObjA, const ebs_FloatArr& refActivityArrA, const ebs_FloatArr& weightArrA,
                      const enn_LearnParam& ) override
    {
        exb_Limit best, other;
        float least = 2;
        for( other.limit = -0.5f; other.limit < 2; ++other.limit )
            for( const bool isOtherAbove : { true, false } )
            {
                other.isAbove = isOtherAbove;
                const float error = enn_weightedError( other, inObjA, refActivityArrA, weightArrA, 0.5f );
                if( error < least - 0.01f )
                {
                    best = other;
                    least = error;
                }
            }
        *this = best;
        return least;
    }
    float limit = 0;
    bool isAbove = false;
};

#define EXB_CLASSES( K_CLASS ) K_CLASS( 1, exb_Limit, enn_Net )
K_TEST_LIBRARY( exb, 6, EXB_CLASSES )

void exb_initLib()
{
    enn_initLib();
    exb_registerLib();
}

class enn_BoostedClassifierTest : public Library<exb_initLib>
{
protected:
    enn_BoostedClassifierTest()
    {
        param.maxClassifiers = 3;
        param.seedNetwork = exb_Limit();
        param.seedLearnParam = enn_MlpLearnParam();
        for( const float number : { 0.0f, 1.0f, 2.0f } )
            numbers.append( arrOf<ebs_FloatArr>( { number } ) );
    }
    ebs_FloatArr answers() const
    {
        ebs_FloatArr arr;
        for( const ebs_FloatArr& number : numbers )
            arr.append( classifier.recallActivity( number ) );
        return arr;
    }

    enn_AdaBoostParam param;
    ebs_FloatArrArr numbers;
    ebs_FloatArr outer = arrOf<ebs_FloatArr>( { 1, 0, 1 } ); // no single limit tells them from the inner one
    ebs_FloatArr equal = arrOf<ebs_FloatArr>( { 1 / 3.0f, 1 / 3.0f, 1 / 3.0f } );
    enn_BoostedClassifier classifier;
};

} // namespace

// The errors are 1/3, 1/4 and 1/6, so the votes are as the logarithms of 2, 3 and 5: for all numbers, the first and the
// last one.
TEST_F( enn_BoostedClassifierTest, LearnsFromWhatWasWrong )
{
    const float all = std::log( 30.0f );
    const ebs_FloatArr expected =
        arrOf<ebs_FloatArr>( { std::log( 6.0f ) / all, std::log( 2.0f ) / all, std::log( 10.0f ) / all } );
    ebs_ObjectArr objects;
    ebs_ObjectList list;
    for( const ebs_FloatArr& number : numbers )
    {
        objects.append() = number;
        list.append( number );
    }
    for( const ebs_Object* const batch : std::initializer_list<const ebs_Object*>{ &numbers, &objects, &list } )
    {
        EXPECT_EQ( classifier.batchLearn( *batch, outer, equal, param ), 0 );
        EXPECT_TRUE( answers().nearlyEqual( expected ) );
    }
    classifier = enn_BoostedClassifier( classifier );
    EXPECT_TRUE( answers().nearlyEqual( expected ) ) << "a copy knows as much";
    EXPECT_EQ( classifier.inNodes(), 1 );
    read( classifier, written( classifier ) );
    EXPECT_EQ( answers().max(), 0 );
}

TEST_F( enn_BoostedClassifierTest, StopsWhenNothingIsLeftToLearn )
{
    const auto learn = [&]( std::initializer_list<float> refsA )
    { return classifier.batchLearn( numbers, arrOf<ebs_FloatArr>( refsA ), equal, param ); };
    EXPECT_EQ( learn( { 1, 1, 0 } ), 0 );
    EXPECT_TRUE( answers().isEqual( arrOf<ebs_FloatArr>( { 1, 1, 0 } ) ) );

    param.minWeight = 0.4f; // the first vote would count half the logarithm of 2
    EXPECT_FLOAT_EQ( learn( { 1, 0, 1 } ), 2 / 3.0f );
    EXPECT_EQ( classifier.inNodes(), 0 );

    param.minWeight = 0;
    param.maxClassifiers = 0;
    EXPECT_FLOAT_EQ( classifier.batchLearn( numbers, outer, param ), 0.5f ) << "each class has half of the weight";

    // Whoever only guesses has no vote.
    param.maxClassifiers = 3;
    for( ebs_FloatArr& number : numbers )
        number[0] = 0;
    equal = arrOf<ebs_FloatArr>( { 0.25f, 0.5f, 0.25f } );
    learn( { 1, 0, 1 } );
    EXPECT_EQ( answers().max(), 0 );
}

TEST_F( enn_BoostedClassifierTest, RefusesOtherParameters )
{
    EXPECT_THAT( raised( [&] { classifier.batchLearn( numbers, outer, enn_MlpLearnParam() ); } ),
                 HasSubstr( "'enn_MlpLearnParam&' into 'enn_AdaBoostParam&'" ) );
    EXPECT_THAT( raised( [&] { classifier.recall( numbers[0] ); } ), HasSubstr( "not available" ) );
    ebs_ObjectArr empty;
    empty.size( 3 );
    EXPECT_THAT( raised( [&] { classifier.batchLearn( empty, outer, param ); } ), HasSubstr( "place 0" ) );
}
