/*
 * Cuts a face at two sizes and in three ways and checks that the returned graph still points at
 * the same spots of the picture. Then it checks that a face turned to the wrong side gives the
 * same graph as its mirror image.
 */
#include "vlf_PatchImageTrafo.h"

#include "eim_UVByteImage.h"
#include "vde_Pose.h"
#include "vlf_lib.h"
#include "vlf_patchTesting.h"

using ebs_testing::raised;
using ebs_testing::read;
using vlf_testing::face;
using vlf_testing::picture;

using vlf_PatchImageTrafoTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_PatchImageTrafoTest, LandmarksGoWithThePicture )
{
    const eim_ByteImage image = picture();
    for( const char* const settings :
         { " full warp = false", " depth fit = false full warp = false", " full warp = true width = 60 height = 50" } )
        for( const float scale : { 0.6f, 1.5f } ) // the larger one is shrunk in two steps
        {
            vlf_PatchImageTrafo trafo;
            read( trafo, vlf_testing::trafo( settings ) );
            const egp_SpatialGraph graph = face( 0.3, scale, { 130, 80, 0 } );
            eim_ByteImage patch( 60, 50 );
            egp_SpatialGraph moved;
            trafo.process( image, graph, patch, moved );
            ASSERT_EQ( patch.width(), 60 );
            // The reference distance sets this, so a face of either size ends at 20.
            EXPECT_NEAR( vde_nodeDistance( moved, 0, 1 ), 20, 0.5 ) << settings;
            EXPECT_NEAR( moved.centroid().x, 30, 0.1 );
            // The middle of the patch is at 25; the other 2 are the offset.
            EXPECT_NEAR( moved.centroid().y, 27, 0.1 );
            EXPECT_NEAR( moved.node( 2 ).position.z, 7.5, 0.3 ) << "the nose stands out as far as the patch shows";
            for( int32 i = 0; i < 5; ++i )
            {
                // Both positions are made whole pixels, hence the tolerance in the grey values.
                const ets_Int2DVec there( ets_xy( graph.node( i ).position ) ),
                    here( ets_xy( moved.node( i ).position ) );
                EXPECT_NEAR( patch.row( here.y )[here.x], image.row( there.y )[there.x], 8 ) << settings << scale;
            }
        }
}

TEST_F( vlf_PatchImageTrafoTest, TurnsFacesToOneSide )
{
    vlf_PatchImageTrafo trafo;
    // Node 2 has no partner and so is not among the pairs.
    read( trafo, vlf_testing::trafo( " node id map = ebs_ObjectRef to ebs_IntArr size = 4 ( 0, 1, 3, 4 ) "
                                     "enforce positive pan = true full warp = false" ) );
    egp_SpatialGraph graph = face( 0.3, 1.5f, { 130, 80, 0 } );
    graph.principalMat = vde_poseMat( { 5, -20, 17 }, 0 );
    eim_ByteImage patch( 60, 50 );
    egp_SpatialGraph moved;
    trafo.process( picture(), graph, patch, moved );
    // The node at index 0 keeps its place in the graph and takes the identifier of its partner.
    EXPECT_EQ( moved.node( 0 ).id, 1 );
    EXPECT_GT( moved.node( 0 ).position.x, moved.node( 1 ).position.x ) << "the mirror patch";

    egp_SpatialGraph mirrored = graph; // what a mirror shows of it
    trafo.flipGraph( mirrored );
    mirrored.rotate( ets_Float3DMat::diagonal( -1, 1, 1 ), {}, mirrored );
    // Mirroring changes the sign of the second and third angle but not of the first. With a pan of
    // 20 the graph is not flipped again, so both ways must meet.
    mirrored.principalMat = vde_poseMat( { 5, 20, -17 }, 0 );
    // One graph serves as input and output. The picture is not mirrored along with it, so only the
    // graphs are compared.
    trafo.process( picture(), mirrored, patch, mirrored );
    for( int32 i = 0; i < moved.nodeCount(); ++i )
        EXPECT_LT( ets_float3DVecDiff( moved.node( i ).position, mirrored.node( i ).position ).norm(), 0.01 ) << i;
    for( int32 i = 0; i < 9; ++i )
        EXPECT_NEAR( moved.principalMat.at[i / 3][i % 3], mirrored.principalMat.at[i / 3][i % 3], 0.01 ) << i;

    eim_UVByteImage colour;
    EXPECT_NE( raised( [&] { trafo.process( picture(), graph, colour ); } ).find( "combination in-image" ),
               std::string::npos );
    EXPECT_FALSE( trafo.handles( eim_ByteImage::record(), eim_UVByteImage::record() ) );
    EXPECT_NE( raised( [&] { vlf_PatchImageTrafo().flipGraph( graph ); } ).find( "nodeIdMapE not set" ),
               std::string::npos );
}
