/*
 * Checks single learning steps against numbers worked out by hand, and the painting of a node and
 * of a net by the rectangles they draw. Recorder stands in for a real surface and writes each
 * rectangle down with its colour, so a test compares plain texts in drawing order.
 */
#include "enn_MlpNode.h"

#include "ebs_testing.h"
#include "egr_Graphics.h"
#include "enn_LearnParam.h"
#include "enn_lib.h"
#include "enn_MlpNet.h"

#include <gmock/gmock.h>
#include <memory>
#include <vector>

using namespace ebs_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using enn_MlpNodeTest = Library<enn_initLib>;

static constexpr auto floats = arrOf<ebs_FloatArr>;

static enn_MlpNode nodeOf( std::initializer_list<float> weightsA, float thresholdA )
{
    enn_MlpNode node;
    node.weightArr = floats( weightsA );
    node.threshold = thresholdA;
    return node;
}

TEST_F( enn_MlpNodeTest, StepsDownTheGradient )
{
    enn_MlpLearnParam param;
    param.learnFactor = 0.5f;
    enn_MlpNode node = nodeOf( { 0.25f }, 0.5f );
    const ebs_FloatArr in = floats( { 2 } );
    // The weighted input 0.25 * 2 equals the threshold, so the activity is exactly 0.5.
    const float activity = node.nodeActivity( in );
    EXPECT_EQ( activity, 0.5f );
    // The learn factor times error, activity and its complement: 0.5 * 0.125 = 0.0625. The weight
    // thus rises by 0.125 to 0.375, and the threshold falls to 0.4375.
    const float step = 0.5f * ( 1 - activity ) * activity * ( 1 - activity );
    EXPECT_EQ( node.learn( in, 1, param ), activity );
    EXPECT_FLOAT_EQ( node.weightArr[0], 0.25f + 2 * step );
    EXPECT_FLOAT_EQ( node.threshold, 0.5f - step );

    // The second step with momentum repeats a part of the first.
    enn_MlpNode plain = nodeOf( { 0.25f }, 0.5f ), heavy = plain;
    param.momentumFactor = 0.5f;
    heavy.learn( in, 1, param );
    enn_MlpNode copy = heavy; // without the momentum
    heavy.learn( in, 1, param );
    copy.learn( in, 1, param );
    // Both nodes stand at the same weights before this step, so they differ by the momentum alone:
    // half of the first step, which is 0.0625 for the weight and -0.03125 for the threshold.
    EXPECT_NEAR( heavy.weightArr[0] - copy.weightArr[0], 0.5f * 2 * step, 1e-6 );
    EXPECT_NEAR( heavy.threshold - copy.threshold, -0.5f * step, 1e-6 );
    heavy.weightArr = floats( { 1, 1, 1 } );
    heavy.learn( floats( { 1, 1, 1 } ), 1, param ); // the momentum of one weight is none for three

    param.momentumFactor = 0;
    param.learnFactor = 0;
    // With a learn factor of 0 only the decay is left, which takes a quarter off: 0.25 becomes
    // 0.1875 and 0.5 becomes 0.375.
    param.decayFactor = 0.25f;
    plain.learn( in, 1, param );
    EXPECT_EQ( plain.weightArr[0], 0.1875f );
    EXPECT_EQ( plain.threshold, 0.375f );
    // Wanted answers in an array select the overload that a single node does not override.
    EXPECT_THAT( raised( [&] { plain.learn( in, floats( { 1 } ), param ); } ), HasSubstr( "not available" ) );
}

namespace
{

// Keeps what was drawn on it and on its clones.
class Recorder : public egr_Graphics
{
public:
    using egr_Graphics::operator=;
    int32 width() const override { return 50; }
    int32 height() const override { return 41; }
    ebs_ObjectPtr clone() const override
    {
        ebs_ObjectPtr copy;
        // The copy shares the list behind the pointer. Without that, what paint() draws on its
        // clone would be lost to the test.
        copy.adopt( new Recorder( *this ) );
        return copy;
    }
    void setColor( int32 redA, int32 greenA, int32 blueA ) override
    {
        colour = redA && greenA && blueA ? "white" : redA ? "red" : "green";
    }
    void drawRect( int32 xA, int32 yA, int32 widthA, int32 heightA ) const override
    {
        drawn->push_back( ebs_String( "%s %i,%i %ix%i", colour, xA, yA, widthA, heightA ).text() );
    }
    const char* colour = "";
    std::shared_ptr<std::vector<std::string>> drawn = std::make_shared<std::vector<std::string>>();
};

} // namespace

TEST_F( enn_MlpNodeTest, ArePaintedAsBars )
{
    const Recorder alone;
    nodeOf( { 0.3f, -0.1f }, 2 ).paint( alone, 1, 2 );
    // The first weight would reach 0.949 * 128 = 121 and is cut to 64. The second hangs 40 below
    // the middle at 66, and the threshold rises 0.2 * 128 = 25 above it.
    EXPECT_THAT( *alone.drawn, ElementsAre( "white 1,2 128x128", "green 5,2 30x64", "green 45,66 30x40",
                                            "red 86,41 30x25" ) ); // 3 and -1 by the root of 10, and a fifth

    enn_MlpNet net;
    net.inNodes( 1 );
    // Each node takes its weight and then its threshold. The expected heights fit a factor of 0.5
    // for both: 1 * 0.5 * 20 = 10 upwards, and -0.5 gives 5 downwards.
    const float weights[] = { 1, -1, -0.5f, 0 };
    net.append( 2 ).importWeights( weights );
    net.append( 1 );
    const Recorder surface;
    net.paint( surface, 10, 1 );
    EXPECT_THAT( *surface.drawn, ElementsAre( "white 10,1 20x20", "green 14,1 5x10", "red 21,11 5x10",
                                              "white 30,1 20x20", "green 34,11 5x5", "red 41,11 5x0" ) );
}
