#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "egp_GraphFit.h"
#include "egp_GraphMerger.h"
#include "egp_GraphMetric.h"
#include "egp_lib.h"
#include "egp_ObjGraph.h"
#include "egp_RigidFit.h"
#include "egp_testing.h"
#include "eim_ByteImage.h"

using ebs_testing::arrOf;
using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using egp_testing::graphOf;
using ets_testing::expectNear;

using egp_RawGraphTest = ebs_testing::Library<egp_init>;
using egp_SpatialGraphTest = egp_RawGraphTest;
using egp_GraphFitTest = egp_RawGraphTest;
using egp_ObjGraphTest = egp_RawGraphTest;

static egp_SpatialGraph face()
{
    return graphOf(
        { { 1, { 0, 0, 1 } }, { 2, { 40, 0, 2 } }, { 3, { 20, 25, 9 } }, { 4, { 5, 45, 4 } }, { 5, { 38, 44, 3 } } } );
}

TEST_F( egp_RawGraphTest, KeepsEdgesAtTheirNodes )
{
    egp_RawGraph graph;
    graph.init( 6 );
    EXPECT_EQ( graph.addEdge( 5, 2 ), 0 );
    EXPECT_EQ( graph.addEdge( 2, 5 ), 0 );
    EXPECT_EQ( graph.addEdge( 0, 1 ), 1 );
    graph.insertNode( 2 );
    EXPECT_EQ( graph.edge( 0 ).index1, 6 );
    EXPECT_EQ( graph.edge( 0 ).index2, 3 );
    EXPECT_EQ( graph.edge( 1 ).index2, 1 );
    egp_RawGraph copy = graph;
    copy.node( 6 ).id = 9;
    EXPECT_EQ( copy.edge( 0 ).node1->id, 9 );
    EXPECT_EQ( copy.edgePtrArr()[1]->node2, copy.nodePtrArr()[1] );
    EXPECT_EQ( graph.edge( 0 ).node1->id, 0 );
    EXPECT_NE( raised( [&] { graph.addEdge( 0, 7 ); } ).find( "there is no node '7' among '7'" ), std::string::npos );
    const char* const stray = "egp_RawGraph 1.00 raw tag = \nnumber of nodes = 0\nnumber of edges = 1\n"
                              "edge index 0: connection 0, 0";
    EXPECT_NE( raised( [&] { read( graph, stray ); } ).find( "joins nodes of its graph" ), std::string::npos );
}

TEST_F( egp_RawGraphTest, TakesPartsOfGraphs )
{
    egp_SpatialGraph whole =
        graphOf( { { 10, {} }, { 11, { 1, 0, 0 } }, { 12, {} }, { 13, {} }, { 14, { 4, 0, 0 } } } );
    whole.addEdge( 2, 4 );
    whole.addEdge( 0, 4 );
    egp_SpatialGraph part = whole;
    ebs_IntArr indices;
    part.subGraph( part, arrOf<ebs_IntArr>( { 4, 1, 4, 2 } ), egp_NODE_INDEX, &indices );
    EXPECT_TRUE( indices.isEqual( arrOf<ebs_IntArr>( { 1, 2, 4 } ) ) );
    EXPECT_TRUE( part.nodeIdArr().isEqual( arrOf<ebs_IntArr>( { 11, 12, 14 } ) ) );
    EXPECT_EQ( part.node( 2 ).position.x, 4 );
    ASSERT_EQ( part.edgeCount(), 1 );
    EXPECT_TRUE( part.edge( 0 ).joins( 2, 1 ) );
    EXPECT_EQ( part.edge( 0 ).node2, part.nodePtrArr()[2] );
    part.subGraph( whole, arrOf<ebs_IntArr>( { 14, 99 } ), egp_NODE_ID );
    EXPECT_TRUE( part.nodeIdArr().isEqual( arrOf<ebs_IntArr>( { 14 } ) ) );
}

TEST_F( egp_RawGraphTest, StoresPointersThatMayBeEmpty )
{
    for( const esm_IOType ioType : { esm_IO_ASCII, esm_IO_BINARY } )
    {
        egp_GraphPtr graph, none;
        graph.adopt( new egp_SpatialGraph( face() ) );
        esm_OutMemStream out( ioType );
        ebs_Fields writing( out );
        writing.value( graph );
        writing.value( none );
        esm_InMemStream in( out.data(), out.length(), ioType );
        ebs_Fields reading( in );
        reading.value( none );
        EXPECT_TRUE( none && *none == *graph );
        reading.value( none );
        EXPECT_FALSE( none );
    }
}

TEST_F( egp_SpatialGraphTest, ReadsHandWrittenAndOldForms )
{
    egp_SpatialGraph graph;
    read( graph, "# a comment\negp_SpatialGraph 1.01 raw tag = \"\" spatial tag = \"\"\n"
                 "principal mat = ( ( 1, 0, 0 ), ( 0, 1, 0 ), ( 0, 0, 1 ) )\nnodes:\n"
                 "id =    0 bf = 0X1 pos = ( -1.00067, -9.70429e-005, -0.198377 )\nid = 1 bf = 0X2 pos = ( 1, 2, 3 )\n"
                 "end_of_nodes\nedges: connection 1, 0 connection 0, 1 end_of_edges" );
    EXPECT_EQ( graph.nodeCount(), 2 );
    EXPECT_EQ( uint32( graph.node( 0 ).groupBits ), 0x80000001 );
    EXPECT_FLOAT_EQ( graph.node( 0 ).position.y, -9.70429e-5f );
    EXPECT_EQ( graph.edgeCount(), 1 );

    read( graph, "egp_SpatialGraph 1.00 raw tag = old\nspatial tag = \n"
                 "principal matrix = ets_Float3DMat ( ( 1, 0, 0 ), ( 0, 1, 0 ), ( 0, 0, 1 ) )\nnumber of nodes = 1\n"
                 "node index 0: id = 4 group bit field = no groups position ( 1, 2 )\nnumber of edges = 0\n" );
    EXPECT_EQ( graph.nodeCount(), 1 );
    EXPECT_EQ( uint32( graph.node( 0 ).groupBits ), 0x80000000 );
    EXPECT_EQ( graph.node( 0 ).position.y, 2 );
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
    graph.rawTag = "a \"wide\" smile";
    read( copy, written( graph ) );
    EXPECT_EQ( copy.rawTag, "a 'wide' smile" );
    EXPECT_EQ( copy.nodeCount(), 5 );
}

TEST_F( egp_SpatialGraphTest, MovesSelectedNodes )
{
    egp_SpatialGraph moved = face();
    moved.node( 1 ).groupBits.flag( 0, true );
    moved.translate( { 1, 2, 3 }, 1 );
    expectNear( moved.node( 1 ).position, { 41, 2, 5 } );
    expectNear( moved.node( 2 ).position, { 20, 25, 9 } );
    EXPECT_EQ( moved.centroid( 2 ).x, 0 );

    const ets_Float3DAlt alt( { 100, 50, 0 }, ets_Float3DMat::diagonal( 2, 2, 2 ) );
    moved.map( alt, 1 );
    EXPECT_TRUE( moved.principalMat == ets_Float3DMat::identity() );
    moved = face();
    moved.map( alt );
    EXPECT_TRUE( moved.principalMat == ets_Float3DMat::diagonal( 2, 2, 2 ) ) << "a shift turns no head";
    moved.map( alt.toFloat2DAlt() );
    EXPECT_TRUE( moved.principalMat == ets_Float3DMat::diagonal( 4, 4, 2 ) );
    EXPECT_EQ( moved.node( 2 ).position.z, 0 );
}

TEST_F( egp_SpatialGraphTest, TurnsWithItsPose )
{
    egp_SpatialGraph turned;
    turned.rotateZ( 0.5, { 20, 25, 0 }, face() );
    EXPECT_NEAR( turned.rollAngle(), 0.5, 1e-5 );
    expectNear( turned.node( 2 ).position, { 20, 25, 9 } );
    turned.rotate( ets_Float3DMat().setRotationZ( -0.5 ), { 20, 25, 0 }, turned );
    EXPECT_NEAR( turned.rollAngle(), 0, 1e-5 );
    expectNear( turned.node( 4 ).position, { 38, 44, 3 } );
    turned.scale( 2, { 0, 0, 0 }, turned );
    expectNear( turned.node( 4 ).position, { 76, 88, 6 } );

    egp_SpatialGraph rescaled;
    rescaled.rescale( graphOf( { { 1, { 110, 60, 2 } } } ), { 100, 50, 300, 250 }, 100, 50 );
    expectNear( rescaled.node( 0 ).position, { 5, 2.5f, 0.75f } );
}

TEST_F( egp_SpatialGraphTest, FindsItsHull )
{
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
    aligned.alignGroups( from, from, to, egp_ALL );
    expectNear( aligned.node( 2 ).position, to.node( 2 ).position );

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
    graph.sampleDepth( depth, 0.5f, 1 );
    EXPECT_EQ( graph.node( 0 ).position.z, 10 );
    graph.sampleDepth( depth, 0.5f, 2 );
    EXPECT_EQ( graph.node( 0 ).position.z, 7.5f );
    depth.fill( 0 );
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
        picture.append( ets_xy( pose.apply( model[i] ) ) );
        flat.append( ets_xy( model[i] ) );
    }
    const ets_Float3DMat fit = egp_SpatialGraph::rotationFit( model, picture, true );
    for( int32 i = 0; i < 3; ++i )
        expectNear( fit.column( i ), pose.column( i ) );
    EXPECT_TRUE( egp_SpatialGraph::rotationFit( flat, picture, true ) == ets_Float3DMat() )
        << "a flat model tells none";
}

TEST_F( egp_GraphFitTest, PairsLandmarksByTheirIds )
{
    const egp_SpatialGraph first =
        graphOf( { { -1, { 900, 0, 0 } }, { 1, { 0, 0, 0 } }, { 2, { 10, 0, 0 } }, { 3, { 0, 20, 0 } }, { 7, {} } } );
    const egp_SpatialGraph second =
        graphOf( { { 3, { 5, 45, 0 } }, { 9, { 77, 0, 0 } }, { -1, {} }, { 1, { 5, 5, 0 } }, { 2, { 25, 5, 0 } } } );
    for( const ets_AltType type : { ets_RIGID_MIRROR, ets_RIGID, ets_LINEAR } )
        expectNear( egp_alt2D( first, second, type ).apply( { 10, 20 } ), { 25, 45, 0 } );
    expectNear( egp_rbfMap2D( first, second, ets_RIGID_MIRROR, ege_RBF_LINEAR ).apply( { 10, 0 } ), { 25, 5, 0 } );
    EXPECT_EQ( egp_alt2D( first, graphOf( {} ), ets_RIGID ).mat.xx, 1 );
}

TEST_F( egp_GraphFitTest, MergesIntoANewGraph )
{
    struct Joiner : egp_GraphMerger
    {
        using egp_GraphMerger::operator=;
        using egp_GraphMerger::merge;
        void merge( const egp_SpatialGraph& graph1A, const egp_SpatialGraph& graph2A,
                    egp_SpatialGraph& outGraphA ) const override
        {
            outGraphA = graph1A;
            outGraphA.addNode() = graph2A.node( 0 );
        }
    };
    EXPECT_EQ( Joiner().merge( face(), face() ).nodeCount(), 6 );
}

TEST_F( egp_GraphFitTest, RatesMatches )
{
    const egp_SpatialGraph still = face();
    egp_SpatialGraph shifted = still;
    shifted.translate( { 3, 4, 0 } );
    const float radius = still.cluster2D().rmsRadius();
    EXPECT_EQ( egp_matchRatio( still, still ), 1 );
    EXPECT_FLOAT_EQ( egp_matchRatio( still, shifted ), radius / ( 5 + radius ) );
    EXPECT_EQ( egp_matchRatio( still, graphOf( { { 1, {} } } ) ), 0 );
    EXPECT_NE( raised( [&] { egp_StdGraphMetric().sim( still, egp_RawGraph() ); } ).find( "both graphs must be" ),
               std::string::npos );
}

TEST_F( egp_GraphFitTest, FitsRigidly )
{
    const ets_Float3DAlt pose( { 100, 200, 0 },
                               ets_float3DMatScale( ets_Float3DMat().setRotation( { 0.2f, -0.3f, 0.1f } ), 2 ) );
    egp_SpatialGraph posed = face();
    posed.transform( pose );
    for( const char* limits : { "false limit dst to xy = false", "false limit dst to xy = true" } )
    {
        egp_StdRigidFit fit;
        read( fit, std::string( "egp_StdRigidFit 1.00 limit src to xy = " ) + limits );
        const ets_Float3DAlt alt = fit.alt( face(), posed );
        for( int32 i = 0; i < posed.nodeCount(); ++i )
            expectNear( ets_xy( alt.apply( face().node( i ).position ) ), ets_xy( posed.node( i ).position ), 0.01 );
    }
    egp_StdRigidFit flat;
    read( flat, "egp_StdRigidFit 1.00 limit src to xy = true limit dst to xy = true" );
    egp_SpatialGraph twice = face();
    twice.scale( 2, {}, twice );
    EXPECT_NEAR( flat.alt( face(), twice ).mat.at[2][2], 2, 1e-5 );
}

TEST_F( egp_ObjGraphTest, GivesNodesTheirOwnObjects )
{
    egp_ObjGraph graph;
    graph.genericObjectRef = ebs_IntObj( 5 );
    graph.addNode();
    graph.addNode();
    EXPECT_EQ( graph.node( 1 ).object.object<ebs_IntObj>().value(), 5 );
    EXPECT_NE( graph.node( 0 ).object.get(), graph.node( 1 ).object.get() );

    const egp_SpatialGraph moved = graphOf( { { 8, { 1, 2, 3 } }, { 9, {} } } );
    graph = static_cast<const ebs_Object&>( moved );
    EXPECT_EQ( graph.node( 0 ).position.z, 3 );
    EXPECT_TRUE( graph.node( 0 ).object );
    graph = static_cast<const ebs_Object&>( face() );
    EXPECT_FALSE( graph.node( 0 ).object );
}
