/*
 * Builds a face with known landmarks, a turned and enlarged copy of a five point model, and runs
 * searches on it from a rough graph that is wrong at the mouth only. Further tests cover lost
 * landmarks, nodes kept from the input, errors, the found ratio, the shape constraint and the
 * dropping of marked landmarks. Errors of position are measured in pixels of the image, while the
 * search works in a window at the scale of the model.
 */
#include "ebs_ObjectArr.h"
#include "ebs_ScalarObj.h"
#include "ebs_testing.h"
#include "egp_EigenShapeMap.h"
#include "vde_LandmarkSearch.h"
#include "vde_lib.h"

using ebs_testing::arrOf;
using ebs_testing::raised;

using vde_LandmarkSearchTest = ebs_testing::Library<vde_initLib>;

static egp_SpatialGraph graph( const ege_Cluster2D& pointsA )
{
    egp_SpatialGraph graph;
    graph.init( pointsA.size() );
    graph.setPositions( pointsA );
    // Ids equal indices, so that nodes can be picked by id and compared with the truth by index.
    for( int32 i = 0; i < graph.nodeCount(); ++i )
        graph.node( i ).id = i;
    return graph;
}

static ege_Cluster2D model()
{
    return arrOf<ege_Cluster2D>( { { 0, 0 }, { 40, 0 }, { 20, 25 }, { 8, 45 }, { 32, 45 } } );
}

// A face that is turned and twice as large; its mouth is wider than the model's, which only a search can tell.
struct Face
{
    Face()
    {
        // Turned, then doubled; the shift is set last and not scaled, so the model's origin lies
        // at ( 150, 120 ) in the image.
        place.setRotation( 0.3, { 0, 0 } );
        place.mat *= 2;
        place.vec = { 150, 120 };
        truth = ::model();
        // Widened before the mapping: the mouth grows from 24 to 30 in units of the model, which
        // moves each corner by 6 pixels in the image.
        truth[3].x -= 3;
        truth[4].x += 3;
        truth.map( place );
        model.refGraph = graph( ::model() );
        model.scanPositions = ::model();
        image.size( 320, 300 );
        image.fill( 90 );
        // Each landmark is a single bright pixel on an even ground of 90.
        for( const ets_Float2DVec& point : truth )
            image.row( ebs_round( point.y ) )[ebs_round( point.x )] = 255;
    }
    egp_SpatialGraph rough() const
    {
        // Turn, size and place are right here, but the mouth is the model's, so each corner is off
        // by those 6 pixels.
        ege_Cluster2D points = ::model();
        points.map( place );
        return graph( points );
    }
    float error( const egp_SpatialGraph& graphA ) const
    {
        double largest = 0;
        // Goes by the index of the nodes, so the model's nodes must come first and in order;
        // further nodes are ignored.
        for( int32 i = 0; i < truth.size(); ++i )
            largest = std::max( largest, ets_float2DVecDiff( ets_xy( graphA.node( i ).position ), truth[i] ).norm() );
        return float( largest );
    }

    vde_LandmarkModel model;
    ets_Float2DAlt place;
    ege_Cluster2D truth;
    eim_ByteImage image;
};

// Finds the brightest pixel around each predicted place.
static void look( vde_LandmarkSearch& searchA )
{
    for( int32 i = 0; i < searchA.predicted.size(); ++i )
    {
        const ets_Int2DVec center( searchA.predicted[i] );
        // Starting above the ground of 90 leaves a landmark not found where no bright pixel is
        // near. The 6 pixels looked at on each side stay within the reach of 7 given to open.
        uint8 brightest = 100;
        for( int32 y = center.y - 6; y <= center.y + 6; ++y )
            for( int32 x = center.x - 6; x <= center.x + 6; ++x )
                if( searchA.window.row( y )[x] > brightest )
                {
                    brightest = searchA.window.row( y )[x];
                    searchA.found[i] = { float( x ), float( y ) };
                    searchA.isFound[i] = true;
                    searchA.activities[i] = 1;
                }
    }
}

TEST_F( vde_LandmarkSearchTest, MovesTheModelByWhatIsFound )
{
    const Face face;
    vde_LandmarkSearch search;
    egp_SpatialGraph graph = face.rough();
    EXPECT_GT( face.error( graph ), 5 );
    search.open( face.model, face.image, graph, { 7, 7 } );
    // Landmark 0 is the leftmost and topmost of the model, so it lies the reach of 7 plus 1 from
    // both edges.
    EXPECT_LT( ets_float2DVecDiff( search.predicted[0], { 8, 8 } ).norm(), 0.01 );
    look( search );
    // The same graph goes in and out. As the face is twice the model's size, a pixel of the window
    // spans 2 of the image.
    search.close( face.model, graph, graph, "" );
    EXPECT_LT( face.error( graph ), 3 ); // a pixel of the window
}

TEST_F( vde_LandmarkSearchTest, DoesWithoutLostLandmarks )
{
    Face face;
    // With the bright pixels gone nothing could be found; the results are set by hand instead.
    face.image.fill( 90 );
    vde_LandmarkSearch search;
    egp_SpatialGraph graph = face.rough();
    search.open( face.model, face.image, graph, { 7, 7 } );
    // This moves landmark 3 by about 42 pixels. It drags the common fit along a little, but only
    // its own remainder exceeds 20.
    search.found[3] += { 30, 30 };
    EXPECT_TRUE( search.outliers( 20 ).isEqual( arrOf<ebs_IntArr>( { 3 } ) ) );
    // This sorts it last. As isFound is false for all, close uses just the first 2 of the 5, which
    // have not moved, so the error stays near the 6 pixels of the rough graph.
    search.activities[3] = -1;
    search.close( face.model, graph, graph, "" );
    EXPECT_LT( face.error( graph ), 7 );

    egp_SpatialGraph eyes = face.rough();
    // Only the two eyes are left to place the model by, and node 77 is unknown to it.
    eyes.subGraph( eyes, arrOf<ebs_IntArr>( { 0, 1 } ), egp_NODE_ID );
    eyes.addNode().id = 77;
    face.model.keepInputNodes = true;
    search.open( face.model, face.image, eyes, { 7, 7 } );
    search.close( face.model, eyes, eyes, "" );
    // The five nodes of the model come first and node 77 is appended after them, at index 5.
    EXPECT_EQ( eyes.nodeCount(), 6 );
    EXPECT_EQ( eyes.nodeIndex( 77 ), 5 );
    EXPECT_LT( face.error( eyes ), 8 );
}

TEST_F( vde_LandmarkSearchTest, RefusesWhatCannotBe )
{
    Face face;
    vde_LandmarkSearch search;
    egp_SpatialGraph graph = face.rough();
    search.open( face.model, face.image, graph, { 7, 7 } );
    // An object that is no shape map passes open and is noticed only in close, after the model has
    // been moved.
    face.model.shapeMap = ebs_IntObj( 5 );
    EXPECT_EQ( raised( [&] { search.close( face.model, graph, graph, "signature" ); } ),
               "ert_Error signature:\nwrong shape map attached (ebs_IntObj)" );
    // One landmark far away stretches the window beyond the limit, which is checked before the
    // image is warped.
    face.model.scanPositions[0].x = 1e9f;
    EXPECT_NE( raised(
                   [&] {
                       search.open( face.model, face.image, graph, { 7, 7 } );
                   } )
                   .find( "too far apart" ),
               std::string::npos );
}

TEST_F( vde_LandmarkSearchTest, CountsWhatIsFound )
{
    EXPECT_EQ( vde_foundRatio( arrOf<ebs_FloatArr>( { 1, 1, 1 } ) ), 1 );
    // Any negative activity counts as not found, -0.5 as much as -1.
    EXPECT_EQ( vde_foundRatio( arrOf<ebs_FloatArr>( { -1, -0.5f } ) ), 0 );
    EXPECT_FLOAT_EQ( vde_foundRatio( arrOf<ebs_FloatArr>( { 0.5f, -1, 0.25f, -1 } ) ), 1.375f / 4 );
    EXPECT_EQ( vde_foundRatio( {} ), 0 );
}

// How far the mouth is below the nose, by the distance of the eyes.
static double openness( const egp_SpatialGraph& graphA )
{
    // Dividing by the distance of the eyes makes the measure independent of size. For the model
    // the nose is 23.3 from each corner of the mouth and the eyes are 40 apart, which gives 0.583.
    const auto distance = [&]( int32 index1A, int32 index2A )
    { return ets_float3DVecDiff( graphA.node( index1A ).position, graphA.node( index2A ).position ).norm(); };
    return ( distance( 2, 3 ) + distance( 2, 4 ) ) / 2 / distance( 0, 1 );
}

// One shape: a mouth that opens.
TEST_F( vde_LandmarkSearchTest, KeepsToTheShapesOfAModel )
{
    // Coordinates alternate x and y in both vectors. Only the two points below y = 40 move, each
    // by the root of 0.5 in y, so the shape has length 1.
    ets_FloatVec mean, opens;
    for( const ets_Float2DVec& point : model() )
    {
        mean.append( point.x );
        mean.append( point.y );
        opens.append( 0 );
        opens.append( point.y > 40 ? std::sqrt( 0.5f ) : 0 );
    }
    ets_FloatMat shapes;
    shapes.append( opens );
    ege_Cluster2D points = model();
    // Both corners go down together, as the shape does. The nose goes sideways, which the shape
    // cannot express.
    points[3] += { 0, 6 };
    points[4] += { 0, 6 };
    points[2] += { 4, 0 };
    egp_SpatialGraph open = graph( points );
    // With 1 as the argument before the output, the mouth stays open; with 0 below, it falls back
    // to that of the mean.
    egp_constrainShape( open, graph( model() ), mean, shapes, 1, open );
    EXPECT_GT( openness( open ), 0.6 );
    egp_constrainShape( open, graph( model() ), mean, shapes, 0, open );
    EXPECT_NEAR( openness( open ), 0.583, 0.001 );
    // The empty mean has no coordinates for the five points.
    EXPECT_NE( raised( [&] { egp_constrainShape( open, open, {}, shapes, 0, open ); } ).find( "do not fit" ),
               std::string::npos );
}

TEST_F( vde_LandmarkSearchTest, DropsMarkedLandmarks )
{
    ebs_StringList tags, labels;
    for( const char* tag : { "eye", "-", "nose" } )
    {
        tags.append( tag );
        labels.append( ebs_String( "%s label", tag ) );
    }
    ege_Cluster2D positions = arrOf<ege_Cluster2D>( { { 1, 1 }, { 2, 2 }, { 3, 3 } } );
    ebs_ObjectArr level, levels;
    // The features carry their old index as value, which tells later which ones are left.
    for( int32 i = 0; i < 3; ++i )
        level.append() = ebs_IntObj( i );
    // Wrapped in one level, so that the selection has to go through the levels and not pick among
    // them.
    levels.append() = level;
    ebs_ObjectRef features( levels );
    // The tags are passed twice, as the marks to go by and as a list to shorten.
    vde_pruneLandmarks( tags, positions, features, { &tags, &labels } );
    EXPECT_EQ( tags.size(), 2 );
    EXPECT_STREQ( labels[1].text(), "nose label" );
    EXPECT_EQ( positions[1].x, 3 );
    const auto& kept = *ebs_as<ebs_ObjectArr>( features.object<ebs_ObjectArr>().at( 0 ) );
    EXPECT_EQ( kept.size(), 2 );
    // The last feature left has the value 2, so the middle one was dropped and the order kept.
    EXPECT_EQ( ebs_as<ebs_IntObj>( kept.at( 1 ) )->value(), 2 );
}
