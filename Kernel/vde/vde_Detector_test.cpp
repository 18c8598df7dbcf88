/*
 * Checks the defaults of vde_Detector with two small classes. ByteDetector overrides one form of
 * each pair, so calls of the other form must arrive there; NoDetector overrides none, so the same
 * calls must come to an end by themselves. The last test follows a single landmark from the patch
 * into the image.
 */
#include "vde_Detector.h"

#include "ebs_testing.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_FloatImage.h"
#include "vde_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using vde_DetectorTest = Library<vde_initLib>;

// A detector that overrides one form of each pair.
class ByteDetector : public vde_Detector
{
public:
    using vde_Detector::operator=;
    int32 patchWidth() const override { return 24; }
    int32 patchHeight() const override { return 24; }
    using vde_Detector::process;
    // Returns the width of the region to show which one arrived. Overriding one form hides the
    // others of that name, hence the using declarations.
    int32 process( const eim_ByteImage&, const ets_IntRect& regionA, vde_DetInfoArr& ) const override
    {
        return regionA.width();
    }
    bool setScaleRange( float minA, float ) override { return minA == 5; }
    using vde_Detector::createGraph;
    bool createGraph( const vde_DetInfo&, egp_SpatialGraph& ) const override { return true; }
};
class NoDetector : public vde_Detector
{
public:
    using vde_Detector::operator=;
    int32 patchWidth() const override { return 24; }
    int32 patchHeight() const override { return 24; }
};

TEST_F( vde_DetectorTest, DetectorsNeedOneFormOfEachOperation )
{
    vde_DetInfoArr infos;
    const eim_ByteImage image( 30, 30 );
    const eim_Image& anyImage = image;
    ByteDetector detector;
    EXPECT_EQ( detector.process( anyImage, { 0, 0, 7, 1 }, infos ), 7 );
    // The form without a region passes on an empty one, whose width is 0.
    EXPECT_EQ( detector.process( image, infos ), 0 );
    EXPECT_TRUE( detector.setRange( 5, 6 ) );
    // The message names vde_Detector because ByteDetector has no class record of its own.
    EXPECT_THAT( raised( [&] { detector.process( eim_FloatImage(), {}, infos ); } ),
                 testing::HasSubstr( "eim_FloatImage is not handled in vde_Detector" ) );

    egp_SpatialGraph graph;
    float conf = 9;
    EXPECT_TRUE( detector.createGraph( { { 0, 0, 1 }, 3 }, image, graph, &conf ) );
    // The default takes the activity as confidence, replacing the 9.
    EXPECT_EQ( conf, 3 );

    NoDetector none;
    EXPECT_FALSE( none.setRange( 5, 6 ) );
    EXPECT_FALSE( none.setScaleRange( 5, 6 ) );
    // The second round shows that the error stays the same after one has already left the
    // forwarding.
    for( int32 i = 0; i < 2; ++i )
        EXPECT_THAT( raised( [&] { none.process( image, infos ); } ),
                     testing::HasSubstr( "Function is not implemented in vde_Detector" ) );
}

TEST_F( vde_DetectorTest, LandmarksOfThePatchFollowADetection )
{
    egp_SpatialGraph patch;
    patch.addNode().position = { 10, 4, 0 };
    const vde_DetInfo info( { 100, 50, 2 }, 1, 0, 0, 90 );
    // The landmark lies 6 above the middle ( 10, 10 ). The roll takes it to ( 16, 10 ), size 2 to
    // ( 32, 20 ) and the corner to ( 132, 70 ).
    const egp_SpatialGraph graph = vde_placedHead( patch, info, 20, 20, 0 );
    // It was above the middle, which lies at ( 120, 70 ), and is beside it now.
    EXPECT_NEAR( graph.node( 0 ).position.x, 132, 1e-4 );
    EXPECT_NEAR( graph.node( 0 ).position.y, 70, 1e-4 );
    EXPECT_EQ( graph.principalMat.at[0][0], vde_poseMat( { 0, 0, 90 }, 0 ).at[0][0] );
}
