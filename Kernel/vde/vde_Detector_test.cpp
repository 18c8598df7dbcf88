#include "ebs_testing.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_FloatImage.h"
#include "vde_BoxParam.h"
#include "vde_Detector.h"
#include "vde_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::ElementsAre;
using vde = Library<vde_initLib>;

static vde_DetInfoArr detections( std::initializer_list<vde_DetInfo> infosA )
{
    return arrOf<vde_DetInfoArr>( infosA );
}
static std::vector<float> acts( const vde_DetInfoArr& infosA )
{
    std::vector<float> acts;
    for( const vde_DetInfo& info : infosA )
        acts.push_back( info.act );
    return acts;
}

TEST_F( vde, StrongDetectionsReplaceThoseThatTheyOverlap )
{
    const vde_DetInfo weak( { 0, 0, 1 }, 1 ), strong( { 1, 1, 1 }, 3 ), far( { 30, 0, 2 }, 2 );
    const vde_DetInfo turned( { 1, 1, 1 }, 2.5f, 0, 20 ), rolled( { 2, 1, 1 }, 0.5f, 0, 0, 45 );

    vde_DetInfoArr infos = detections( { weak, far, strong, turned, rolled } );
    EXPECT_EQ( infos.suppressOverlaps( 0.25f, 10, 10 ), 2 );
    EXPECT_THAT( acts( infos ), ElementsAre( 3, 2 ) );
    EXPECT_EQ( infos[0].hit, 3 ) << "but not that of another roll";

    infos = detections( { weak, far, strong, turned, rolled } );
    EXPECT_EQ( infos.suppressOverlapsSamePose( 0.25f, 10, 10 ), 3 );
    EXPECT_THAT( acts( infos ), ElementsAre( 3, 2.5f, 2 ) );
    EXPECT_EQ( infos[0].hit, 2 );

    infos = detections( { weak, strong } );
    EXPECT_EQ( infos.suppressOverlaps( 0.82f, 10, 10 ), 2 ) << "they share 81 of 100 pixels";
    EXPECT_EQ( infos.suppressOverlaps( 1, 10, 10 ), 2 );
    EXPECT_EQ( vde_DetInfoArr().suppressOverlaps( 0, 10, 10 ), 0 );
}

TEST_F( vde, ArraysOfDetectionsAreSuppressedTogether )
{
    auto places = arrOf<ets_Float3DVecArr>( { { 0, 0, 1 }, { 40, 0, 1 }, { 1, 0, 1 } } );
    auto acts = arrOf<ebs_FloatArr>( { 1, 2, 3 } ), extra = arrOf<ebs_FloatArr>( { 10, 20, 30 } );
    EXPECT_EQ( vde_suppressOverlaps( 0.5f, 10, 10, places, acts, extra ), 2 );
    EXPECT_THAT( acts, ElementsAre( 3, 2 ) );
    EXPECT_THAT( extra, ElementsAre( 30, 20 ) );
    EXPECT_EQ( places[0].x, 1 );
}

TEST_F( vde, DetectionsAreGroupedAndPruned )
{
    vde_DetInfoArr infos = detections(
        { { { 40, 0, 1 }, 1, 0, 0, 0, 0, 5 }, { { 0, 0, 1 }, 2, 0, 0, 0, 0, 2 }, { { 1, 0, 1 }, 3, 0, 0, 0, 0, 1 } } );
    ebs_IntArr order, sizes;
    EXPECT_EQ( infos.mergeOverlaps( 0.5f, 10, 10, order, sizes ), 2 );
    EXPECT_THAT( order, ElementsAre( 2, 1, 0 ) );
    EXPECT_THAT( sizes, ElementsAre( 2, 1 ) );
    EXPECT_THAT( infos.sortIndex( 1 ), ElementsAre( 2, 1, 0 ) );
    EXPECT_EQ( infos.pruneByHits( 2 ), 2 );
    EXPECT_THAT( acts( infos ), ElementsAre( 1, 2 ) );
}

TEST_F( vde, BoxesFollowTheLandmarks )
{
    egp_SpatialGraph graph;
    vde_BoxParam param;
    EXPECT_EQ( param.box( graph ).vecMax.x, 0 );
    for( const float x : { 10, 30 } )
        graph.addNode().position = { x, 50, 0 };
    param.scale = 4;
    param.aspectRatio = 0.5f;
    param.offset = { 0.25f, 0 };
    param.poseOffset = { 1, 0, 0 };
    graph.principalMat = ets_Float3DMat( 0, -1, 0, 1, 0, 0, 0, 0, 1 );
    const ets_FloatRect box = param.box( graph ); // the landmarks lie 10 around ( 20, 50 )
    EXPECT_TRUE( box == ets_FloatRect( 20, 50, 40, 130 ) ) << written( box );
}

// A detector that overrides one form of each pair.
class ByteDetector : public vde_Detector
{
public:
    using vde_Detector::operator=;
    int32 patchWidth() const override { return 24; }
    int32 patchHeight() const override { return 24; }
    using vde_Detector::process;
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

TEST_F( vde, DetectorsNeedOneFormOfEachOperation )
{
    vde_DetInfoArr infos;
    const eim_ByteImage image( 30, 30 );
    const eim_Image& anyImage = image;
    ByteDetector detector;
    EXPECT_EQ( detector.process( anyImage, { 0, 0, 7, 1 }, infos ), 7 );
    EXPECT_EQ( detector.process( image, infos ), 0 );
    EXPECT_TRUE( detector.setRange( 5, 6 ) );
    EXPECT_THAT( raised( [&] { detector.process( eim_FloatImage(), {}, infos ); } ),
                 testing::HasSubstr( "eim_FloatImage is not handled in vde_Detector" ) );

    egp_SpatialGraph graph;
    float conf = 9;
    EXPECT_TRUE( detector.createGraph( { { 0, 0, 1 }, 3 }, image, graph, &conf ) );
    EXPECT_EQ( conf, 3 );

    NoDetector none;
    EXPECT_FALSE( none.setRange( 5, 6 ) );
    EXPECT_FALSE( none.setScaleRange( 5, 6 ) );
    for( int32 i = 0; i < 2; ++i )
        EXPECT_THAT( raised( [&] { none.process( image, infos ); } ),
                     testing::HasSubstr( "Function is not implemented in vde_Detector" ) );
}
