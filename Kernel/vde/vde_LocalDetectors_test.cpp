#include "ebs_testing.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "vde_lib.h"
#include "vde_LocalDetectors.h"
#include "vde_Pose.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::ElementsAre;
using testing::HasSubstr;
using vde_LocalDetectorsTest = Library<vde_initLib>;

// Moves all nodes to the right.
class Shift : public vde_LocalDetector
{
public:
    using vde_LocalDetector::operator=;
    Shift( float shiftA, float confA, ets_Float2DVec poseA = {} ) : shiftE( shiftA ), confE( confA ), poseE( poseA ) {}
    ebs_ObjectPtr clone() const override { return fresh( new Shift( *this ) ); }
    ets_Float2DVec refPose() const override { return poseE; }
    using vde_LocalDetector::process;
    float process( const eim_ByteImage&, const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const override
    {
        outGraphA = inGraphA;
        outGraphA.translate( { shiftE, 0, 0 } );
        return confE;
    }

private:
    static ebs_ObjectPtr fresh( ebs_Object* objectA )
    {
        ebs_ObjectPtr pointer;
        pointer.adopt( objectA );
        return pointer;
    }
    float shiftE, confE;
    ets_Float2DVec poseE;
};

static egp_SpatialGraph graphWith( std::initializer_list<int32> idsA )
{
    egp_SpatialGraph graph;
    for( const int32 id : idsA )
        graph.addNode().id = id;
    return graph;
}

static ebs_ObjectList listOf( std::initializer_list<Shift> detectorsA )
{
    ebs_ObjectList list;
    for( const Shift& detector : detectorsA )
        list.append( detector );
    return list;
}

TEST_F( vde_LocalDetectorsTest, ArraysOfLocalDetectorsFuseTheirResults )
{
    const struct
    {
        const char* method;
        ebs_ObjectList detectors;
        float conf, x;
        int32 nodes;
    } cases[] = { { "max conf", listOf( { { 1, 0.2f }, { 2, 0.7f }, { 3, 0.7f } } ), 0.7f, 2, 2 },
                  { "", listOf( { { 1, -0.2f }, { 2, -0.7f } } ), 0, 0, 2 },
                  { "append nodes", listOf( { { 1, 0.25f }, { 2, 0.75f } } ), 0.5f, 1, 4 },
                  { "fuse graphs", listOf( { { 10, 1 }, { 20, 3 }, { 90, 0 } } ), 2, 17.5f, 2 },
                  { "fuse graphs", listOf( { { 10, -1 } } ), 0, 0, 0 } };
    const eim_ByteImage image( 4, 4 );
    vde_LocalDetectorPrlArr detector;
    for( const auto& fusion : cases )
    {
        egp_SpatialGraph graph = graphWith( { 5, 6 } );
        detector.arr = fusion.detectors;
        detector.fusionMethod = fusion.method;
        EXPECT_FLOAT_EQ( detector.process( image, graph, graph ), fusion.conf ) << fusion.method;
        ASSERT_EQ( graph.nodeCount(), fusion.nodes );
        const float x = fusion.nodes > 0 ? graph.node( 0 ).position.x : 0;
        EXPECT_FLOAT_EQ( x, fusion.x ) << fusion.method;
    }
    egp_SpatialGraph graph;
    detector.fusionMethod = "average";
    EXPECT_THAT( raised( [&] { detector.process( image, graph, graph ); } ),
                 HasSubstr( "Unhandled fusion method 'average'" ) );
    detector.arr.release();
    EXPECT_THAT( raised( [&] { detector.process( image, graph, graph ); } ), HasSubstr( "array is empty" ) );
}

TEST_F( vde_LocalDetectorsTest, SequencesRefineWhatWasFound )
{
    const eim_ByteImage image( 4, 4 );
    egp_SpatialGraph graph = graphWith( { 5 } );
    vde_LocalDetectorSequence detector;
    EXPECT_EQ( detector.process( image, graph, graph ), 0 );
    detector.sequence = listOf( { { 1, 0.5f, { 10, 20 } }, { 2, 1, { 20, 0 } } } );
    EXPECT_EQ( detector.process( image, graph, graph ), 0.75f );
    EXPECT_EQ( graph.node( 0 ).position.x, 3 );
    EXPECT_EQ( detector.refPose().x, 15 );
    EXPECT_EQ( detector.refPose().y, 10 );
    detector.sequence.append( ebs_IntArr() );
    EXPECT_THAT( raised( [&] { detector.process( image, graph, graph ); } ),
                 HasSubstr( "sequenceE[2] is ebs_IntArr" ) );
}

TEST_F( vde_LocalDetectorsTest, PoseDetectorsSeeHeadsThatAreTurnedAsTheyLike )
{
    ebs_IntAssoc names;
    names.add( "Left eye", 3 );
    names.add( "Right eye", 7 );
    names.add( "Nose", 5 );
    names.add( "Left ear", 9 );
    vde_LocalPoseDetector detector;
    EXPECT_THAT( detector.idMap( names ), ElementsAre( 3, 7 ) );
    detector.nodeIdMap = detector.idMap( names );
    detector.detector = Shift( 4, 0.5f, { 0, 30 } );
    detector.tiltDev = detector.panDev = 10;

    const eim_ByteImage image( 4, 4 );
    const struct
    {
        ets_Float3DVec pose;
        bool hasSymmetry, isFound;
    } heads[] = { { { 5, 25, 0 }, false, true },
                  { { 15, 25, 0 }, false, false },
                  { { 0, -28, 0 }, false, false },
                  { { 0, -28, 0 }, true, true } };
    for( const auto& head : heads )
    {
        egp_SpatialGraph graph = graphWith( { 3, 5, 7 } );
        graph.principalMat = vde_poseMat( head.pose, 0 );
        detector.enforcePanSymmetry = head.hasSymmetry;
        EXPECT_EQ( detector.process( image, graph, graph ), head.isFound ? 0.5f : 0 );
        EXPECT_EQ( graph.node( 0 ).position.x, head.isFound ? 4 : 0 );
        EXPECT_EQ( graph.node( 0 ).id, 3 );
        EXPECT_NEAR( vde_poseVec( graph.principalMat, 0 ).y, head.pose.y, 0.01 );
    }
    egp_SpatialGraph graph = graphWith( { 3, 5, 7 } );
    detector.mirrorNodeIds( graph );
    EXPECT_THAT( graph.nodeIdArr(), ElementsAre( 7, 5, 3 ) );
    names.add( "Left ####", 1 );
    EXPECT_THAT( raised( [&] { detector.idMap( names ); } ), HasSubstr( "partial string '####'" ) );
}
