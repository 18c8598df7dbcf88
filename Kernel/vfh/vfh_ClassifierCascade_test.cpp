/*
 * Reads small cascades from text and checks their scores and refusals. Most of them have a single
 * classifier that adds up two values, so the expected numbers can be worked out by hand.
 */
#include "vfh_ClassifierCascade.h"

#include "ebs_testing.h"
#include "ets_FloatVec.h"
#include "vfh_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using vfh_ClassifierCascadeTest = Library<vfh_initLib>;

static float score( const std::string& classifiersA, const std::string& upperA, const std::string& lowerA,
                    std::initializer_list<float> vecA )
{
    vfh_ClassifierCascade cascade;
    read( cascade, "vfh_ClassifierCascade 1.00 cl arr = ebs_ObjectArr size = " + classifiersA +
                       " ut arr = ebs_FloatArr size = " + upperA + " lt arr = ebs_FloatArr size = " + lowerA );
    return cascade.map( arrOf<ets_FloatVec>( vecA ) );
}

TEST_F( vfh_ClassifierCascadeTest, EndsWithTheFirstClassifierThatIsSure )
{
    const std::string sum = "ets_FloatVec size = 2 ( 1, 1 ) ";
    EXPECT_EQ( score( "0", "0 ( )", "0 ( )", { 1 } ), 0 );
    EXPECT_EQ( score( "1 " + sum, "1 ( 2 )", "1 ( 0 )", { 0.5f, 0.5f } ), 0 );
    // The sum -1 lies 1 below the band, which gives -0.5 - 0.25.
    EXPECT_EQ( score( "1 " + sum, "1 ( 2 )", "1 ( 0 )", { -1, 0 } ), -0.75f );
    // The sum is 4, as the 9 has no weight, and lies 2 above the band: 0.5 + 0.5.
    EXPECT_EQ( score( "1 " + sum, "1 ( 2 )", "1 ( 0 )", { 2, 2, 9 } ), 1 );
    EXPECT_EQ( score( "1 " + sum, "1 ( 1 )", "1 ( 1 )", { 1, 0 } ), 0 ) << "a band without width";

    const std::string inner = "vfh_ClassifierCascade 1.00 cl arr = ebs_ObjectArr size = 0 ut arr = ebs_FloatArr size = "
                              "0 ( ) lt arr = ebs_FloatArr size = 0 ( ) ";
    // 1.5 lies at 0.75 of the band from 0 to 2. The empty inner cascade answers 0, at 0.75 of the
    // band from -3 to 1. The mean less 0.5 is 0.25.
    EXPECT_EQ( score( "2 " + sum + inner, "2 ( 2, 1 )", "2 ( 0, -3 )", { 1, 0.5f } ), 0.25f );
    // An ebs_IntObj is no classifier, so asking it would fail.
    EXPECT_EQ( score( "2 " + sum + "ebs_IntObj 5", "2 ( 2, 1 )", "2 ( 0, -3 )", { 2, 2 } ), 1 )
        << "the second is not asked";
}

TEST_F( vfh_ClassifierCascadeTest, RefusesWhatDoesNotFit )
{
    const std::string sum = "ets_FloatVec size = 2 ( 1, 1 ) ";
    EXPECT_THAT( raised( [&] { score( "1 " + sum, "1 ( 2 )", "1 ( 0 )", { 1 } ); } ),
                 HasSubstr( "needs 2 values in place of 1" ) );
    EXPECT_THAT( raised( [&] { score( "1 " + sum, "0 ( )", "1 ( 0 )", { 1, 1 } ); } ), HasSubstr( "two thresholds" ) );
    EXPECT_THAT( raised( [&] { score( "1 " + sum, "1 ( 2 )", "0 ( )", { 1, 1 } ); } ), HasSubstr( "two thresholds" ) );
}
