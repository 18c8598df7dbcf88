/*
 * Draws four landmarks of a posed face model into a picture, starts detectors from a displaced
 * graph and checks how near they come. layer() and detector() write the text from which the
 * objects are read, so the tests cover reading as well. The first three tests vary rotation, the
 * topology of the fit and the limit for pan; the last one goes through settings that must raise
 * errors and one extreme setting that must not.
 */
#include "vlf_LocalTopologyLayerDetector.h"

#include "ebs_IntAssoc.h"
#include "eim_ByteImage.h"
#include "vlf_lib.h"
#include "vlf_testing.h"
#include "vtp_Detection.h"
#include "vtp_testing.h"

#include <gmock/gmock.h>

using ebs_testing::objectOf;
using ebs_testing::raised;
using ebs_testing::written;
using testing::HasSubstr;
using vlf_testing::halves;

using vlf_LocalTopologyLayerDetectorTest = ebs_testing::Library<vlf_initLib>;

constexpr int32 sought[] = { 0, 12, 1, 13 }; // eyes and corners of the mouth, the left ones first

// A face in the middle of a picture.
static const egp_SpatialGraph& truth()
{
    static const egp_SpatialGraph truth = vtp_testing::posed( {} );
    return truth;
}
static egp_SpatialGraph rough()
{
    egp_SpatialGraph graph = truth();
    graph.scale( 1.05f, {}, graph );
    graph.translate( { -4, -12, 0 } );
    // Puts back the pose of the true graph, so that the start is wrong in size and place but not
    // in its angles.
    graph.principalMat = truth().principalMat;
    return graph;
}

static double error( const egp_SpatialGraph& graphA, const egp_SpatialGraph& truthA = truth() )
{
    // The largest distance counts rather than the mean, so one stray landmark is enough to fail.
    // Depth is ignored.
    double largest = 0;
    for( const int32 id : sought )
    {
        const auto place = [id]( const egp_SpatialGraph& graphA )
        { return ets_xy( graphA.node( graphA.nodeIndex( id ) ).position ); };
        largest = std::max( largest, ets_float2DVecDiff( place( graphA ), place( truthA ) ).norm() );
    }
    return largest;
}

// Each landmark lies between a bright and a dark half, which are the other way round on the right.
static eim_ByteImage picture()
{
    eim_ByteImage image( 400, 300 );
    image.fill( 100 );
    for( const int32 id : sought )
    {
        const ets_Float3DVec& place = truth().node( truth().nodeIndex( id ) ).position;
        // Squares of 20 x 20 on grey. The ids on the left, 0 and 12, are multiples of 12 and get
        // their bright half at x < 0; for 1 and 13 the comparison turns out the other way and the
        // bright half is on the right.
        for( int32 y = -10; y < 10; ++y )
            for( int32 x = -10; x < 10; ++x )
                image.row( ebs_round( place.y ) + y )[ebs_round( place.x ) + x] =
                    ( x < 0 ) == ( id % 12 == 0 ) ? 160 : 40;
    }
    return image;
}

static std::string layer( const std::vector<int32>& idsA, const std::string& moreA = "" )
{
    ebs_ObjectISet features;
    for( const int32 id : idsA )
        features.set( id, *objectOf( halves( "4" ) ).get() );
    // moreA stands last because a field given twice takes the later value, which lets a test
    // replace any of the defaults. The input activity is small so that a result above 1 must come
    // from what was seen: four landmarks contribute just 0.04 of it in a layer.
    return "vlf_LocalTopologyLayer 1.00 { topology fit = vtp_TopologyFit 1.00 { topology = " +
           written( vtp_testing::topology() ) +
           " } ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 60 scan width = 26 scan height = 26 input "
           "activity = 0.01 feature set = " +
           written( features ) + ' ' + moreA + " } ";
}

static vlf_LocalTopologyLayerDetector detector( const std::string& layersA, const char* moreA = "" )
{
    // Mirroring finds the counterpart of a landmark through these names, so both sides have to be
    // listed although the features may cover only one.
    ebs_IntAssoc names;
    names.add( "LeftEye", 0 );
    names.add( "RightEye", 1 );
    names.add( "LeftMouth", 12 );
    names.add( "RightMouth", 13 );
    vlf_LocalTopologyLayerDetector detector;
    ebs_testing::read( detector, "vlf_LocalTopologyLayerDetector 1.00 { topology = " +
                                     written( vtp_testing::topology() ) + " id assoc = " + written( names ) +
                                     " layer arr = ebs_ObjectArr { " + layersA + " } " + moreA + " }" );
    return detector;
}

// The features know the landmarks on the left; those on the right are found by their mirrored copies.
TEST_F( vlf_LocalTopologyLayerDetectorTest, FindsTheLandmarksOfBothSides )
{
    const std::string left = layer( { 0, 12 } );
    // The qualifier is needed, as the plain name already means the variable that is being
    // declared.
    const vlf_LocalTopologyLayerDetector detector = ::detector( left + left );
    for( const int32 degrees : { 0, 40, 180, 270 } )
    {
        ets_Float2DAlt turn;
        // Picture, start and truth are all turned by the same transform about the middle, so the
        // limit for the error is the same for each angle.
        turn.setRotation( degrees * M_PI / 180, { 200, 150 } );
        eim_ByteImage image;
        image.warp( picture(), turn, 400, 300 );
        egp_SpatialGraph graph, turned;
        graph.transform( ets_Float3DAlt( turn ), rough() );
        turned.transform( ets_Float3DAlt( turn ), truth() );
        // One graph is input and output at once, which process() has to bear.
        EXPECT_GT( vlf_LocalTopologyLayerDetector( detector ).process( image, graph, graph ), 1 );
        EXPECT_LT( error( graph, turned ), 2 ) << degrees;
        // The remainder compares angles across the full turn: if 270 degrees come back as -90, the
        // difference of -360 counts as 0.
        EXPECT_NEAR( std::remainder( vde_poseVec( graph.principalMat, 1 ).z - float( degrees ), 360 ), 0, 3 );
        // A determinant of 1 shows that no scale is left in the pose.
        EXPECT_NEAR( graph.principalMat.det(), 1, 1e-3 );
    }
}

TEST_F( vlf_LocalTopologyLayerDetectorTest, FitsItsOwnTopologyWhereALayerHasNone )
{
    // The empty fit replaces the one from layer(), so the topology scaled by the layer itself is
    // used. With the reset the second layer rests on its own measurements alone.
    const std::string bare = layer( { 0, 12 }, "topology fit = vtp_TopologyFit 1.00 { } reset detection = true" );
    egp_SpatialGraph graph = rough();
    detector( bare + bare ).process( picture(), graph, graph );
    EXPECT_LT( error( graph ), 2 );
    EXPECT_NEAR( vde_poseVec( graph.principalMat, 1 ).z, 0, 3 );
}

TEST_F( vlf_LocalTopologyLayerDetectorTest, LooksWithWhatSuitsThePose )
{
    egp_SpatialGraph graph;
    const float seen = detector( layer( { 0, 1 } ), "mirror pan = false" ).process( picture(), rough(), graph );
    EXPECT_GT( seen, 1 );
    // The features are made for a pan of 20 and the face looks straight ahead, so a limit of 19
    // rules them out. The result is exactly 0 because the input activity is added only for
    // features that are scanned.
    EXPECT_EQ(
        detector( layer( { 0, 1 }, "max pan dev = 19" ), "mirror pan = false" ).process( picture(), rough(), graph ),
        0 );
    EXPECT_LT( error( graph, rough() ), 0.01 ) << "nothing was measured";
}

TEST_F( vlf_LocalTopologyLayerDetectorTest, RefusesWhatCannotWork )
{
    egp_SpatialGraph graph = rough();
    // The second cascade is there for its different patch size.
    const std::string other = halves( "4" ), small = vlf_testing::cascade( 1, 1 );
    ebs_ObjectISet mixed, strange;
    mixed.set( 0, *objectOf( other ).get() );
    mixed.set( 1, *objectOf( small ).get() );
    // An object that is no feature at all; it can be read into the set, and the error comes when
    // the features are prepared.
    strange.set( 0, ebs_IntAssoc() );
    const struct
    {
        std::string layers;
        const char* message;
    } rows[] = {
        { layer( { 0 }, "stage base = 1" ), "stage base 1" },
        { layer( { 0 }, "precision = 0" ), "precision 0 out of range" },
        { layer( { 0 }, "scan width = 129" ), "at most 128 x 128 places" },
        { layer( { 7 } ), "no feature belongs to a landmark" },
        { layer( {}, "feature set = " + written( mixed ) ), "patches of different sizes" },
        { layer( {}, "feature set = " + written( strange ) ), "unhandled feature (ebs_IntAssoc)" },
        { layer( {} ), "no working features available (was initFeatures() executed?)" },
    };
    // The detector is built inside the function, so errors from reading are caught as well as
    // those from process().
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { detector( row.layers, "mirror pan = false" ).process( picture(), graph, graph ); } ),
                     HasSubstr( row.message ) );
    // Neither topology nor names are set here; the message shows that the topology is checked
    // first.
    EXPECT_THAT( raised( [&] { vlf_LocalTopologyLayerDetector().process( eim_ByteImage(), graph, graph ); } ),
                 HasSubstr( "missing or incorrect topologyE" ) );
    EXPECT_THAT( raised( [] { vlf_LocalTopologyLayerDetector().initFeatures(); } ),
                 HasSubstr( "missing or incorrect idAssocE" ) );
    // Has to run without an error: a scan height of 0 leaves one row to look at, and a stage base
    // this close to 1 yields a limit of many millions of stages, for which no table of that size
    // may be made.
    detector( layer( { 0, 1, 2 }, "scan height = 0 stage base = 0.9999999" ) ).process( picture(), graph, graph );
}
