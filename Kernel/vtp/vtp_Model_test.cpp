#include "vtp_Model.h"

#include "eim_testing.h"
#include "vtp_lib.h"
#include "vtp_testing.h"

using namespace ebs_testing;
using ets_testing::expectNear;
using testing::HasSubstr;
using vtp_testing::sheet;
using vtp_ModelTest = Library<vtp_initLib>;

TEST_F( vtp_ModelTest, ATextureFollowsTheCropAndTheScale )
{
    const eim_ByteImage picture = eim_testing::picture( 30, 20 );
    vtp_Mesh mesh = sheet( 0, 0, 10, 10 );
    mesh.translate( { 4, 6, 0 } );
    vtp_Model model;
    model.create( mesh, picture, true, 2 );
    EXPECT_EQ( model.texture.object<eim_ByteImage>().width(), 5 );
    expectNear( model.refPositions[2], { 5, 5, 0 } );
    EXPECT_THAT( raised( [&] { model.create( mesh, picture, true, 0 ); } ), HasSubstr( "downscaleA < 1" ) );

    model = static_cast<const ebs_Object&>( vtp_testing::mesh() ); // keeps the texture
    EXPECT_EQ( model.refPositions.size(), 4 );
    EXPECT_THAT( raised( [&] { model.light( false ); } ), HasSubstr( "the mesh has 17 vertices, the texture 4" ) );
    mesh.translate( { 40, 0, 0 } );
    model.create( mesh, picture, true, 1 ); // beside the picture
    EXPECT_EQ( model.texture.object<eim_ByteImage>().size(), 0 );
}

// A face of many triangles, bent to all sides, whose grey tells the light on it.
TEST_F( vtp_ModelTest, TellsWhereTheLightComesFrom )
{
    vtp_Mesh dome =
        vtp_testing::grid( 8,
                           []( float xA, float yA )
                           {
                               const float dx = xA - 4, dy = yA - 4;
                               return ets_Float3DVec( 21 * dx + 100, 20 * dy + 100, 2 * ( dx * dx + dy * dy ) );
                           } );
    eim_ByteImage picture( 200, 200 );
    for( int32 y = 0; y < 200; ++y )
        for( int32 x = 0; x < 200; ++x )
        {
            const int32 triangle = dome.triangleAt( { float( x ) + 0.5f, float( y ) + 0.5f } );
            const ets_Float3DVec n =
                triangle < 0 ? ets_Float3DVec() : vtp_Mesh::normal( dome.triangle( triangle ) ).normalized();
            picture.row( y )[x] = uint8( ebs_round( 40 * n.x - 30 * n.y + 60 * n.z + 80 ) );
        }
    vtp_Model model;
    model.create( dome, picture, false, 1 );
    const ets_FloatVec light = model.light( false );
    expectNear( { light[0], light[1], light[2] }, { 40, -30, 60 }, 2 );
    EXPECT_NEAR( light[3], 80, 2 );

    // Relative to the head as the picture shows it, however the model is turned afterwards.
    const ets_Float3DMat pose = vde_poseMat( { 0, 0, 90 }, 1 );
    dome.principalAlt.mat = pose;
    model.create( dome, picture, false, 2 );
    model.transform( pose );
    const ets_FloatVec relative = model.light( true );
    expectNear( pose.apply( { relative[0], relative[1], relative[2] } ), { 40, -30, 60 }, 2 );

    // Partly beyond the edge of an even picture, and flat.
    picture.fill( 90 );
    dome.translate( { 90, 0, 0 } );
    model.create( dome, picture, false, 1 );
    EXPECT_NEAR( model.light( false )[3], 90, 0.1 );
    model.create( sheet( 0, 0, 10, 10 ), picture, false, 1 );
    EXPECT_TRUE( model.light( false ).isEqual( arrOf<ets_FloatVec>( { 0, 0, 0, 90 } ) ) );
    model.texture.release();
    EXPECT_THAT( raised( [&] { model.light( false ); } ), HasSubstr( "missing texture" ) );
}
