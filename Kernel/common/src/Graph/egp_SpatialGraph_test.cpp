/*
 * Checks egp_SpatialGraph on small graphs, most of them the five-node face from egp_testing, whose
 * results can be worked out by hand. Text goes in through read and comes back through written, and
 * the geometric tests move a graph and compare single nodes or the principal matrix. Some tests
 * reuse one graph from step to step, so the order of their statements matters. The fixture is
 * built on egp_init, which starts the library.
 */
#include "egp_lib.h"
#include "egp_testing.h"
#include "eim_ByteImage.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using egp_testing::face;
using egp_testing::graphOf;
using ets_testing::expectNear;

using egp_SpatialGraphTest = ebs_testing::Library<egp_init>;

TEST_F( egp_SpatialGraphTest, ReadsHandWrittenAndOldForms )
{
    // The newer form closes its lists with end words and may hold a comment line. The connections
    // 1, 0 and 0, 1 join the same two nodes and count as one edge.
    egp_SpatialGraph graph;
    read( graph, "# a comment\negp_SpatialGraph 1.01 raw tag = \"\" spatial tag = \"\"\n"
                 "principal mat = ( ( 1, 0, 0 ), ( 0, 1, 0 ), ( 0, 0, 1 ) )\nnodes:\n"
                 "id =    0 bf = 0X1 pos = ( -1.00067, -9.70429e-005, -0.198377 )\nid = 1 bf = 0X2 pos = ( 1, 2, 3 )\n"
                 "end_of_nodes\nedges: connection 1, 0 connection 0, 1 end_of_edges" );
    EXPECT_EQ( graph.nodeCount(), 2 );
    // Reading adds the top bit to the bits in the text, so 0X1 becomes 0x80000001.
    EXPECT_EQ( uint32( graph.node( 0 ).groupBits ), 0x80000001 );
    EXPECT_FLOAT_EQ( graph.node( 0 ).position.y, -9.70429e-5f );
    EXPECT_EQ( graph.edgeCount(), 1 );

    // The older form gives counts instead of end words, and here a position without z. The same
    // graph is read again, so its two nodes have to give way to the one in the text.
    read( graph, "egp_SpatialGraph 1.00 raw tag = old\nspatial tag = \n"
                 "principal matrix = ets_Float3DMat ( ( 1, 0, 0 ), ( 0, 1, 0 ), ( 0, 0, 1 ) )\nnumber of nodes = 1\n"
                 "node index 0: id = 4 group bit field = no groups position ( 1, 2 )\nnumber of edges = 0\n" );
    EXPECT_EQ( graph.nodeCount(), 1 );
    EXPECT_EQ( uint32( graph.node( 0 ).groupBits ), 0x80000000 );
    EXPECT_EQ( graph.node( 0 ).position.y, 2 );
    // The index in the text must match the position in the list: the first node has to be 0, so 1
    // raises an error that names both numbers.
    EXPECT_NE( raised(
                   [&]
                   {
                       read( graph,
                             "egp_SpatialGraph 1.00 raw tag = \nspatial tag = \nprincipal matrix = ( ( 1, 0, 0 ), "
                             "( 0, 1, 0 ), ( 0, 0, 1 ) ) number of nodes = 1 node index 1:" );
                   } )
                   .find( "egp_SpatialGraph::read( esm_InStream& inA ): wrong node index '1' read; '0' expected" ),
               std::string::npos );
}

TEST_F( egp_SpatialGraphTest, KeepsWhatItsTagsSay )
{
    egp_SpatialGraph graph = face(), copy;
    // Double quotes enclose a tag in the text, so those inside it come back as single quotes.
    graph.rawTag = "a \"wide\" smile";
    read( copy, written( graph ) );
    EXPECT_EQ( copy.rawTag, "a 'wide' smile" );
    EXPECT_EQ( copy.nodeCount(), 5 );
}

TEST_F( egp_SpatialGraphTest, MovesSelectedNodes )
{
    egp_SpatialGraph moved = face();
    // Flag 0 is the group that mask 1 selects. Node 1 goes from ( 40, 0, 2 ) to ( 41, 2, 5 ) while
    // node 2 stays.
    moved.node( 1 ).groupBits.flag( 0, true );
    moved.translate( { 1, 2, 3 }, 1 );
    expectNear( moved.node( 1 ).position, { 41, 2, 5 } );
    expectNear( moved.node( 2 ).position, { 20, 25, 9 } );
    // No node is in the group of mask 2, and the centroid of nothing is 0.
    EXPECT_EQ( moved.centroid( 2 ).x, 0 );

    const ets_Float3DAlt alt( { 100, 50, 0 }, ets_Float3DMat::diagonal( 2, 2, 2 ) );
    // Mapping one node out of five must leave the matrix alone, as the head as a whole has not
    // turned.
    moved.map( alt, 1 );
    EXPECT_TRUE( moved.principalMat == ets_Float3DMat::identity() );
    moved = face();
    moved.map( alt );
    EXPECT_TRUE( moved.principalMat == ets_Float3DMat::diagonal( 2, 2, 2 ) ) << "a shift turns no head";
    // The flat map multiplies x and y of the matrix once more, 2 * 2 = 4, and leaves its z at 2,
    // though the nodes lose their depth.
    moved.map( alt.toFloat2DAlt() );
    EXPECT_TRUE( moved.principalMat == ets_Float3DMat::diagonal( 4, 4, 2 ) );
    EXPECT_EQ( moved.node( 2 ).position.z, 0 );
}

TEST_F( egp_SpatialGraphTest, TurnsWithItsPose )
{
    egp_SpatialGraph turned;
    // Node 2 lies on the axis through ( 20, 25 ), so the turn leaves it in place.
    turned.rotateZ( 0.5, { 20, 25, 0 }, face() );
    EXPECT_NEAR( turned.rollAngle(), 0.5, 1e-5 );
    expectNear( turned.node( 2 ).position, { 20, 25, 9 } );
    // Source and target are the same graph here, and turning back by the same angle has to restore
    // node 4.
    turned.rotate( ets_Float3DMat().setRotationZ( -0.5 ), { 20, 25, 0 }, turned );
    EXPECT_NEAR( turned.rollAngle(), 0, 1e-5 );
    expectNear( turned.node( 4 ).position, { 38, 44, 3 } );
    turned.scale( 2, { 0, 0, 0 }, turned );
    expectNear( turned.node( 4 ).position, { 76, 88, 6 } );

    egp_SpatialGraph rescaled;
    // The section is 200 wide and 200 high, so x becomes ( 110 - 100 ) * 100 / 200 = 5 and y ( 60
    // - 50 ) * 50 / 200 = 2.5. Depth takes the mean of both factors, 2 * ( 0.5 + 0.25 ) / 2 =
    // 0.75.
    rescaled.rescale( graphOf( { { 1, { 110, 60, 2 } } } ), { 100, 50, 300, 250 }, 100, 50 );
    expectNear( rescaled.node( 0 ).position, { 5, 2.5f, 0.75f } );
}

TEST_F( egp_SpatialGraphTest, FindsItsHull )
{
    // The inner point ( 1, 1 ) drops out and the corners come in order around the hull, whatever
    // the order of the nodes. Two points give a hull of two, equal points collapse into one, and
    // an empty graph gives an empty hull.
    const struct
    {
        egp_SpatialGraph graph;
        const char* hull;
    } rows[] = {
        { graphOf(
              { { 1, { 1, 1, 0 } }, { 2, { 2, 2, 0 } }, { 3, { 0, 2, 0 } }, { 4, { 2, 0, 0 } }, { 5, { 0, 0, 0 } } } ),
          "size = 4 ( ( 0, 0 ), ( 2, 0 ), ( 2, 2 ), ( 0, 2 ) )" },
        { graphOf( { { 1, { 0, 5, 0 } }, { 2, { 9, 5, 0 } } } ), "size = 2 ( ( 0, 5 ), ( 9, 5 ) )" },
        { graphOf( { { 1, { 3, 3, 0 } }, { 2, { 3, 3, 0 } } } ), "size = 1 ( ( 3, 3 ) )" },
        { graphOf( {} ), "size = 0 (  )" } };
    for( const auto& row : rows )
        EXPECT_EQ( written( row.graph.convexHull() ), std::string( "ets_FloatPolygon " ) + row.hull );
}

TEST_F( egp_SpatialGraphTest, FollowsTheGroupsOfOthers )
{
    const egp_SpatialGraph from = face();
    egp_SpatialGraph to = from, aligned;
    to.map( ets_Float2DAlt( { 7, 8 }, { 1.5f, 0.5f, -0.5f, 1.5f } ) );
    aligned.alignGroups( from, from, to, egp_ALL );
    for( int32 i = 0; i < to.nodeCount(); ++i )
        expectNear( aligned.node( i ).position, to.node( i ).position );
    to.node( 2 ).position.x += 10; // no affine map does that
    // The nodes of the graph lie exactly on the selected ones, so each follows its own
    // counterpart, even where the whole movement fits no single map.
    aligned.alignGroups( from, from, to, egp_ALL );
    expectNear( aligned.node( 2 ).position, to.node( 2 ).position );

    // With one selected node its shift carries the whole graph: node 0 goes from ( 0, 0 ) to ( 7,
    // 8 ), which takes node 4 from ( 38, 44 ) to ( 45, 52 ).
    egp_SpatialGraph one = from;
    one.node( 0 ).groupBits.flag( 3, true );
    aligned.alignGroups( from, one, to, 1 << 3 );
    expectNear( aligned.node( 4 ).position, { 45, 52, 3 } );
}

TEST_F( egp_SpatialGraphTest, TakesDepthFromImages )
{
    eim_ByteImage depth;
    depth.size( 9, 9 );
    depth.fill( 0 );
    depth.row( 3 )[4] = 10;
    depth.row( 4 )[4] = 20;
    depth.row( 8 )[8] = 200;
    egp_SpatialGraph graph = graphOf( { { 1, { 4, 4, 0 } }, { 2, { 4, 4, 0 } } } );
    // One pixel is enough here, and the nearest is the node's own: 20 * 0.5 = 10.
    graph.sampleDepth( depth, 0.5f, 1 );
    EXPECT_EQ( graph.node( 0 ).position.z, 10 );
    // Two pixels are needed now, so the neighbour joins in: ( 10 + 20 ) / 2 * 0.5 = 7.5. The
    // distant 200 stays out.
    graph.sampleDepth( depth, 0.5f, 2 );
    EXPECT_EQ( graph.node( 0 ).position.z, 7.5f );
    depth.fill( 0 );
    // Without a pixel that is not 0 the depth becomes 0 and the earlier 7.5 does not remain.
    graph.sampleDepth( depth, 0.5f, 2 );
    EXPECT_EQ( graph.node( 0 ).position.z, 0 );
}

// Two rows of a rotation tell the third.
TEST_F( egp_SpatialGraphTest, FindsPosesOfPictures )
{
    const ets_Float3DMat pose = ets_Float3DMat().setRotation( { 0.2f, -0.3f, 0.1f } );
    ets_Float3DVecArr model, picture, flat;
    const egp_SpatialGraph graph = face();
    for( int32 i = 0; i < graph.nodeCount(); ++i )
    {
        model.append( graph.node( i ).position );
        // The picture keeps x and y of the turned points, so the fit has to recover the third row
        // of the pose by itself.
        picture.append( ets_xy( pose.apply( model[i] ) ) );
        flat.append( ets_xy( model[i] ) );
    }
    const ets_Float3DMat fit = egp_SpatialGraph::rotationFit( model, picture, true );
    for( int32 i = 0; i < 3; ++i )
        expectNear( fit.column( i ), pose.column( i ) );
    // The turn gives the flat points different depths, but they still lie in one plane and say
    // nothing about the direction across it.
    for( ets_Float3DVec& point : flat )
        point = pose.apply( point );
    EXPECT_TRUE( egp_SpatialGraph::rotationFit( flat, picture, true ) == ets_Float3DMat() )
        << "a flat model tells none";
}
