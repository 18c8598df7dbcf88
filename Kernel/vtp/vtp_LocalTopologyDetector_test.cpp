/*
 * Runs the detector on pictures in which each landmark is a bright spot. exa_SpotDetector finds
 * such spots for the left and middle landmarks alone, so those on the right can be measured only
 * through the mirrored crop and the symmetry map. detectorWith() builds the object from text,
 * which takes it through fields() with names for the map and settings beside the detectors. The
 * tests then check the landmarks found, the confidence, the errors and the pairing of names.
 */
#include "ebs_Fields.h"
#include "ebs_IntAssoc.h"
#include "ebs_ScalarObj.h"
#include "ebs_StringObj.h"
#include "ebs_testLibrary.h"
#include "eim_ByteImage.h"
#include "vtp_Detection.h"
#include "vtp_Detector.h"
#include "vtp_lib.h"
#include "vtp_LocalTopologyDetector.h"
#include "vtp_testing.h"
#include "vtp_TopologyFit.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using ets_testing::expectNear;
using testing::HasSubstr;
using vtp_testing::posed;

namespace
{

// Sees bright spots near the landmarks on the left side of a picture and in its middle.
class exa_SpotDetector : public vtp_Detector
{
    K_OBJECT( exa_SpotDetector, vtp_Detector )
    void fields( ebs_Fields& f ) override { f( "mirroring = ", isMirroringE ); }
    bool allowMirroring() const override { return isMirroringE; }
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, vtp_Detection& detectionA ) const override
    {
        const auto& image = dynamic_cast<const eim_ByteImage&>( imageA );
        float conf = 0;
        // The partners 1, 13 and 241 are left out; in the mirrored graph they carry the ids 0, 12
        // and 240.
        for( const int32 id : { 0, 9, 12, 240 } )
        {
            const ets_Float3DVec place = graphA.node( graphA.nodeIndex( id ) ).position;
            const auto x0 = int32( place.x ), y0 = int32( place.y );
            float sum = 0, sumX = 0, sumY = 0;
            // A window of 18 by 18 pixels at most, cut off at the border.
            for( int32 y = std::max( y0 - 9, 0 ); y < std::min( y0 + 9, image.height() ); ++y )
                for( int32 x = std::max( x0 - 9, 0 ); x < std::min( x0 + 9, image.width() ); ++x )
                {
                    const float grey = image.row( y )[x];
                    sum += grey;
                    // Half a pixel more gives the centre: a lone bright pixel in column 10 is at
                    // 10.5.
                    sumX += grey * ( float( x ) + 0.5f );
                    sumY += grey * ( float( y ) + 0.5f );
                }
            // A black window has no centre, and the division below would be by zero.
            if( sum == 0 )
                continue;
            detectionA.add( detectionA.ids().index( id ), sumX / sum, sumY / sum, 1, 0, 1 );
            conf += 1;
        }
        return conf;
    }

protected:
    // Lets a set of settings be assigned to the detector, as pairs and overrides do; another kind
    // of object gives false.
    bool convert( const ebs_Object& objectA )
    {
        const auto* const settings = ebs_as<ebs_ObjectSSet>( &objectA );
        if( settings )
            isMirroringE = settings->toBool( "allow mirroring" );
        return settings;
    }

private:
    bool isMirroringE = false;
};

#define EXA_CLASSES( K_CLASS ) K_CLASS( 1, exa_SpotDetector, vtp_Detector )
K_TEST_LIBRARY( exa, 5, EXA_CLASSES )

void initLibs()
{
    vtp_initLib();
    exa_registerLib();
}

class vtp_LocalTopologyDetectorTest : public Library<initLibs>
{
protected:
    static egp_SpatialGraph landmarks()
    {
        egp_SpatialGraph graph;
        // Three pairs, and 9 in the middle.
        graph.subGraph( vtp_testing::head(), arrOf<ebs_IntArr>( { 0, 1, 9, 12, 13, 240, 241 } ), egp_NODE_ID );
        return graph;
    }
    static eim_ByteImage picture( const egp_SpatialGraph& graphA, float radiusA )
    {
        eim_ByteImage image( 400, 300 );
        for( int32 y = 0; y < 300; ++y )
            for( int32 x = 0; x < 400; ++x )
            {
                const ets_Float2DVec pixel( float( x ) + 0.5f, float( y ) + 0.5f );
                double distance = 1000;
                for( int32 i = 0; i < graphA.nodeCount(); ++i )
                    distance =
                        std::min( distance, ets_float2DVecDiff( ets_xy( graphA.node( i ).position ), pixel ).norm() );
                // Full grey inside, fading over one pixel at the edge: with radius 3, a distance
                // of 3 gives 100 and one of 3.5 gives 0.
                image.row( y )[x] = uint8( 200 * std::clamp( radiusA + 0.5 - distance, 0.0, 1.0 ) );
            }
        return image;
    }

    static std::string detector( const char* mirroringA )
    {
        // Written without mirroring, so that it can come only from the settings beside it.
        return std::string( "ebs_ObjectList { exa_SpotDetector mirroring = false ebs_ObjectSSet 1.00 interpret { "
                            "\"allow mirroring\" = " ) +
               mirroringA + " } } ";
    }
    static vtp_LocalTopologyDetector detectorWith( const std::string& stepsA, const std::string& moreA = "" )
    {
        ebs_IntAssoc names;
        for( const auto& [name, id] : { std::pair( "Left eye", 0 ), std::pair( "Right eye", 1 ), std::pair( "Nose", 9 ),
                                        std::pair( "Left mouth", 12 ), std::pair( "Right mouth", 13 ),
                                        std::pair( "Left ear", 240 ), std::pair( "Right ear", 241 ) } )
            names.add( name, id );
        vtp_LocalTopologyDetector detector;
        // The map is given as names and ids, which fields() has to turn into pairs.
        read( detector, "vtp_LocalTopologyDetector 1.00 { topology = " +
                            written( vtp_testing::topology( landmarks() ) ) + " symmetry map = " + written( names ) +
                            " sequence = ebs_ObjectArr { " + stepsA + " } " + moreA + " }" );
        return detector;
    }
};

TEST_F( vtp_LocalTopologyDetectorTest, FindsBothSidesOfAFaceOfAnySize )
{
    const std::string fit = "vtp_TopologyFit 1.00 { } ";
    // The second round starts from the graph of the first and without its measurements.
    const auto both =
        detectorWith( detector( "true" ) + fit + "ebs_StringObj \"reset detection\" " + detector( "true" ) + fit );
    // The overrides come last and turn off the mirroring that the pair turned on.
    const auto left = detectorWith( detector( "true" ), "detector overrides = ebs_ObjectSSet 1.00 interpret { "
                                                        "\"allow mirroring\" = false }" );
    for( const float size : { 12, 25, 50 } )
    {
        const egp_SpatialGraph truth = posed( { 0, 10, -8 }, landmarks(), size );
        const eim_ByteImage image = picture( truth, 0.15f * size );
        // Unturned and five percent too large, so pose and size have to be corrected.
        const egp_SpatialGraph rough = posed( {}, landmarks(), size * 1.05f );
        egp_SpatialGraph graph;
        // Four spots in each of two views, in two rounds.
        EXPECT_EQ( both.process( image, rough, graph ), 16 );
        for( int32 i = 0; i < truth.nodeCount(); ++i )
            EXPECT_LT(
                ets_float2DVecDiff( ets_xy( graph.node( i ).position ), ets_xy( truth.node( i ).position ) ).norm(),
                0.05 * size )
                << i;
        expectNear( vde_poseVec( graph.principalMat, 1 ), { 0, 10, -8 }, 2 );
        EXPECT_EQ( left.process( image, rough, graph ), 4 );
        vtp_LocalTopologyDetector empty = both;
        // Set past the check in fields(). A crop without columns shows no spots, so the confidence
        // is 0 but nothing is raised.
        empty.cropWidth = 0;
        EXPECT_EQ( empty.process( image, rough, graph ), 0 );
    }
}

TEST_F( vtp_LocalTopologyDetectorTest, LeavesTheGraphWithoutSteps )
{
    vtp_LocalTopologyDetector detector = detectorWith( "" );
    vtp_TopologyFit pose;
    pose.topology = detector.topology;
    detector.poseEstimator = pose;
    egp_SpatialGraph graph = posed( { 0, 20, 0 }, landmarks() );
    const egp_SpatialGraph before = graph;
    // Takes away the pose, which the estimator has to find again from the positions.
    graph.principalMat = ets_Float3DMat();
    EXPECT_EQ( detector.process( eim_ByteImage( 10, 10 ), graph, graph ), 0 );
    expectNear( graph.node( 6 ).position, before.node( 6 ).position );
    expectNear( vde_poseVec( graph.principalMat, 1 ), { 0, 20, 0 }, 0.01 );
    // With no landmarks there is nothing to lay the topology on, and process() ends early with 0.
    graph.free();
    EXPECT_EQ( detectorWith( "" ).process( eim_ByteImage( 10, 10 ), graph, graph ), 0 );

    const eim_ByteImage image( 10, 10 );
    // fields() takes both texts; the error comes when run() meets the step.
    for( const auto& [step, message] : { std::pair( "ebs_StringObj \"reset\"", "invalid command 'reset'" ),
                                         std::pair( "ebs_IntObj 5", "invalid object in sequence 'ebs_IntObj'" ) } )
        EXPECT_THAT( raised( [&, text = step] { detectorWith( text ).process( image, before, graph ); } ),
                     HasSubstr( message ) );
    detector.cropDistance = vde_RefDistance( 0, 1, 0 );
    EXPECT_THAT( raised( [&] { detector.process( image, before, graph ); } ), HasSubstr( "invalid crop distance" ) );
}

TEST_F( vtp_LocalTopologyDetectorTest, PairsLeftAndRight )
{
    ebs_IntAssoc names;
    // This name and the next both contain "Left", so the pair is entered twice with the same
    // result; the third finds no partner.
    names.add( "Left of Right", 3 );
    names.add( "Right of Left", 4 );
    names.add( "Left alone", 5 );
    const ebs_ObjectISet map = vtp_symmetryMap( names );
    EXPECT_EQ( map.size(), 2 );
    EXPECT_EQ( map.toInt32( 3 ), 4 );
    EXPECT_EQ( map.toInt32( 4 ), 3 );

    egp_SpatialGraph graph = egp_testing::graphOf( { { 3, { 10, 5, 2 } }, { 5, { 70, 0, 0 } } } );
    graph.principalMat = vde_poseMat( { 10, 20, 30 }, 1 );
    // Node 5 has no partner and keeps its id, though its position is mirrored like the other.
    vtp_mirrorGraph( graph, 100, map );
    EXPECT_EQ( graph.node( 0 ).id, 4 );
    EXPECT_EQ( graph.node( 1 ).id, 5 );
    expectNear( graph.node( 0 ).position, { 90, 5, 2 } );
    expectNear( vde_poseVec( graph.principalMat, 1 ), { 10, -20, -30 } );
    // A name that cannot be mirrored raises an error instead of being left out.
    names.add( "Left ####", 1 );
    EXPECT_THAT( raised( [&] { vtp_symmetryMap( names ); } ), HasSubstr( "partial string '####'" ) );
}

} // namespace
