#include "eim_testing.h"
#include "vtp_lib.h"
#include "vtp_Model.h"
#include "vtp_testing.h"

using namespace ebs_testing;
using ets_testing::expectNear;
using testing::HasSubstr;
using vtp_testing::head;
using vtp_testing::mesh;
using vtp_testing::posed;
using vtp_testing::sheet;
using vtp_MeshTest = Library<vtp_initLib>;

// Its sides are 10 long, and a corner is no landmark.
static vtp_Mesh square()
{
    vtp_Mesh mesh = sheet( 0, 0, 10, 10 );
    mesh.ids = arrOf<ebs_IntArr>( { 5, 6, -1, 8 } );
    return mesh;
}

// What its triangles cover, all facing the viewer.
static float area( const vtp_Mesh& meshA )
{
    float area = 0;
    for( int32 i = 0; i < meshA.triangles.size(); ++i )
    {
        const float z = vtp_Mesh::normal( meshA.triangle( i ) ).z;
        EXPECT_GT( z, 0 ) << i;
        area += z / 2;
    }
    return area;
}

static void expectReadable( const vtp_Mesh& meshA ) // every index names something
{
    vtp_Model other;
    read( *meshA.clone(), written( meshA ) );
}

TEST_F( vtp_MeshTest, StaysWholeWhenItIsChanged )
{
    vtp_Model model;
    model.create( square(), eim_testing::picture( 20, 20 ), false, 1 );
    model.splitEdge( { 0, 2 }, { 5, 5, 0 }, 9 );
    EXPECT_EQ( model.triangles.size(), 4 );
    EXPECT_EQ( area( model ), 100 );
    model.splitTriangle( model.triangleAt( { 5, 1 } ), { 5, 2, 0 }, 10 );
    EXPECT_EQ( model.triangles.size(), 6 );
    EXPECT_EQ( area( model ), 100 );
    model.splitEdge( { 1, 3 }, { 0, 0, 0 }, -1 ); // no edge
    EXPECT_EQ( model.triangles.size(), 6 );
    EXPECT_TRUE( model.removeVertex( 6 ) );
    expectReadable( model );

    // The last vertex takes the place of the first one, whose partner has none any more.
    EXPECT_TRUE( model.removeVertex( 0 ) );
    EXPECT_EQ( area( model ), 57.5f );
    EXPECT_TRUE( model.ids.isEqual( arrOf<ebs_IntArr>( { 10, 6, -1, 8, 9 } ) ) );
    EXPECT_TRUE( model.symmetry.isEqual( arrOf<ebs_IntArr>( { -1, -1, 3, 2, -1 } ) ) );
    expectNear( model.refPositions[0], { 5, 2, 0 } );
    expectReadable( model );
    for( const int32 index : { -1, 5 } )
        EXPECT_FALSE( model.removeVertex( index ) );
}

TEST_F( vtp_MeshTest, ExtendsBeyondItsBorder )
{
    const struct
    {
        ets_Float2DVec from, to;
        float area; // 0: nothing changes
    } ways[] = { { { 5, 2 }, { 5, -4 }, 120 }, { { 8, 5 }, { 14, 5 }, 120 },  { { 2, 5 }, { -0.5f, 5 }, 102.5f },
                 { { 5, 8 }, { 5, 14 }, 120 }, { { 8, 5 }, { -4, 5.5f }, 0 }, // across the inner edge
                 { { 5, 2 }, { 5, 8 }, 0 },    { { 20, 5 }, { 30, 5 }, 0 } };
    for( const auto& way : ways )
    {
        vtp_Mesh mesh = square();
        mesh.transform( ets_Float3DMat( 1, 0, 0, 0, 1, 0, 0.5f, 0, 1 ) );
        EXPECT_EQ( mesh.extend( way.from, way.to, 9 ), way.area > 0 );
        EXPECT_EQ( area( mesh ), way.area > 0 ? way.area : 100 ) << way.to.x << " " << way.to.y;
        if( way.area > 0 )
            expectNear( mesh.positions[4], { way.to.x, way.to.y, way.to.x / 2 } );
        expectReadable( mesh );
    }

    // A gap between two triangles that meet in a corner.
    vtp_Mesh mesh = square();
    mesh.splitEdge( { 1, 3 }, { 5, 5, 0 }, 9 );
    mesh.triangles = arrOf<ets_Int3DVecArr>( { { 0, 1, 4 }, { 3, 4, 2 } } );
    EXPECT_TRUE( mesh.extend( { 5, 1 }, { 5, 9 }, 10 ) );
    EXPECT_EQ( area( mesh ), 75 );
    EXPECT_EQ( mesh.positions.size(), 5 );
}

TEST_F( vtp_MeshTest, KnowsNeighboursThatFaceOneSide )
{
    EXPECT_TRUE( vtp_Mesh::commonSurface( { 0, 1, 2 }, { 2, 1, 3 } ) );
    EXPECT_FALSE( vtp_Mesh::commonSurface( { 0, 1, 2 }, { 1, 2, 3 } ) );
    EXPECT_THAT( raised(
                     [] {
                         vtp_Mesh::commonSurface( { 0, 1, 2 }, { 0, 3, 4 } );
                     } ),
                 HasSubstr( "triangles (0,1,2) and (0,3,4) have no common edge" ) );

    const vtp_Mesh mesh = square();
    ets_Int3DVec partners;
    EXPECT_TRUE( mesh.mirrorTriangle( 0, partners ) );
    EXPECT_EQ( partners.x, 1 );
    EXPECT_EQ( partners.z, 3 );
    EXPECT_EQ( mesh.distance( 5, 8 ), 10 );
    EXPECT_THAT( raised( [&] { mesh.distance( 5, 7 ); } ), HasSubstr( "id2 (7) not in mesh" ) );
    EXPECT_EQ( mesh.createGraph().nodeCount(), 3 );
    EXPECT_EQ( mesh.createGraph( true ).nodeCount(), 4 );
    EXPECT_EQ( mesh.createGraph( true ).edgeCount(), 5 );
}

TEST_F( vtp_MeshTest, GoesWhereTheLandmarksAre )
{
    vtp_Mesh face = mesh();
    face.transform( 2, { 1, 1, 0 } );
    expectNear( face.principalAlt.apply( head().node( 7 ).position ), face.positions[7] );
    const egp_SpatialGraph graph = posed( { 10, 20, 30 } );
    const ege_RBFMap3D map = face.warp( graph );
    for( int32 i = 0; i < graph.nodeCount(); ++i )
        expectNear( face.positions[i], graph.node( i ).position, 0.05 );
    expectNear( face.principalAlt.vec, graph.centroid() );
    expectNear( vde_poseVec( face.principalAlt.mat, 1 ), { 10, 20, 30 }, 0.01 );
}
