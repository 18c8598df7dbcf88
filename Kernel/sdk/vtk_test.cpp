#include "ebs_FloatArr.h"
#include "ebs_ScalarObj.h"
#include "ebs_testing.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_UVByteImage.h"
#include "evc_IdCue.h"
#include "vde_Pose.h"
#include "vtk_Module.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using vtk = Library<vtk_initSdk>;

TEST_F( vtk, PutsPicturesIntoTheCarrier )
{
    const struct
    {
        uint8 rgb[3], y, u, v;
    } rows[] = { { { 255, 0, 0 }, 76, 91, 255 },
                 { { 0, 255, 0 }, 150, 55, 0 },
                 { { 0, 0, 255 }, 29, 239, 102 },
                 { { 128, 128, 128 }, 128, 128, 128 },
                 { { 255, 255, 255 }, 255, 128, 128 } };
    vtk_DCR dcr;
    for( const auto& row : rows )
    {
        dcr.carrier().set( epi_TOOLKIT_GRAPH );
        EXPECT_TRUE( dcr.putImage( row.rgb, 1, 1, vtk_RGB_BYTE ) );
        EXPECT_EQ( dcr.carrier().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).row( 0 )[0], row.y );
        const ebs_UVByte uv = dcr.carrier().record<eim_UVByteImage>( epi_MAIN_UV_IMAGE ).row( 0 )[0];
        EXPECT_TRUE( ( uv == ebs_UVByte{ row.u, row.v } ) );
        EXPECT_FALSE( dcr.carrier().contains( epi_TOOLKIT_GRAPH ) );
    }
    EXPECT_TRUE( dcr.putImage( rows[0].rgb, 3, 1, vtk_GRAY_BYTE ) );
    EXPECT_FALSE( dcr.carrier().contains( epi_MAIN_UV_IMAGE ) );

    dcr.setApproved( false );
    EXPECT_FALSE( dcr.putImage( rows[0].rgb, 1, 1, vtk_ImageType( 3 ) ) );
    EXPECT_TRUE( dcr.isApproved() );
    EXPECT_THAT( ert_terminationMessage(), HasSubstr( "invalid type value '3'" ) );
    EXPECT_FALSE( dcr.putImage( rows[0].rgb, 1u << 31, 2, vtk_RGB_BYTE ) );
    EXPECT_THAT( ert_terminationMessage(), HasSubstr( "Image is too large." ) );
}

TEST_F( vtk, AnswersFromTheRecords )
{
    vtk_DCR dcr;
    float a, b, c, d;
    EXPECT_FALSE( dcr.boundingBox( a, b, c, d ) );
    EXPECT_THAT( ert_terminationMessage(), HasSubstr( "No bounding box information available" ) );
    EXPECT_FALSE( dcr.getPoseAngles( &a, &b, &c ) );
    EXPECT_FALSE( dcr.age() );
    EXPECT_FALSE( dcr.templateSize() );
    dcr.carrier().set( epi_MAIN_VISUAL_CUE, evc_IdCue() );
    EXPECT_FALSE( dcr.templateSize() ) << "a cue of somebody, but none in it";
    EXPECT_FALSE( dcr.getTemplate( &a, 4 ) );
    EXPECT_THAT( ert_terminationMessage(), HasSubstr( "No template available." ) );
    EXPECT_FALSE( dcr.nodeXPosition( 0 ) );
    EXPECT_EQ( dcr.nodeCount(), 0 );

    egp_SpatialGraph graph;
    graph.addNode().position = { 1, 2, 3 };
    graph.node( 0 ).id = 45;
    graph.principalMat = vde_poseMat( { 10, 20, 30 }, 1 );
    dcr.carrier().set( epi_TOOLKIT_GRAPH, graph );
    dcr.carrier().set( epi_MAIN_SPATIAL_GRAPH, graph );
    EXPECT_TRUE( dcr.getNode( 45, nullptr, &b, &c ) );
    EXPECT_EQ( b, 2 );
    EXPECT_EQ( c, 3 );
    EXPECT_FALSE( dcr.getNode( 0, &a, &b, &c ) );
    EXPECT_EQ( dcr.nodeID( 0 ), 45 );
    EXPECT_FALSE( dcr.nodeID( 1 ) );
    EXPECT_TRUE( dcr.getPoseAngles( &a, &b, &c ) );
    EXPECT_NEAR( a, 10, 1e-3 );
    EXPECT_NEAR( c, 30, 1e-3 );
    dcr.carrier().set( epi_FACE_POSE_INFO, arrOf<ebs_FloatArr>( { 1, 2 } ) );
    EXPECT_FALSE( dcr.getPoseAngles( &a, &b, &c ) );
    dcr.carrier().set( epi_AGE, ebs_FloatObj( 30 ) );
    vtk_DCR sharer;
    sharer = dcr.carrier();
    dcr.carrier().set( epi_AGE, ebs_FloatObj( 31 ) );
    EXPECT_EQ( sharer.age(), 31 );
}

TEST_F( vtk, ReadsModulesFromMemory )
{
    const std::string module = "epi_ModuleList epi_ModuleList version = 2.00 module list mode = SequentialProcessing "
                               "end_of_list",
                      stranger = "ebs_IntObj 5";
    vtk_GeneralModule general;
    EXPECT_FALSE( general.read( stranger.data(), uint32( stranger.size() ) ) );
    EXPECT_THAT( ert_terminationMessage(), HasSubstr( "invalid object 'ebs_IntObj' in memory buffer" ) );
    EXPECT_FALSE( general.isLoaded() );
    EXPECT_THAT( raised( [&] { general.out(); } ), HasSubstr( "module is not loaded" ) );
    ASSERT_TRUE( general.read( module.data(), uint32( module.size() ) ) );
    EXPECT_FALSE( general.isCommand( "set range" ) );
    vtk_DCR dcr;
    dcr.setApproved( true );
    general.in( dcr );
    EXPECT_TRUE( general.out().isApproved() );
    EXPECT_THAT( raised( [&] { general.read( module.data(), 20 ); } ), HasSubstr( "parse error" ) );

    struct Silent : vtk_GeneralModule
    {
        vtk_DCR out() override { return vtk_Module::out(); }
    } silent;
    EXPECT_FALSE( silent.out().isApproved() );
    EXPECT_STREQ( ert_terminationMessage(), "vtk_Error vtk_DCR vtk_Module::out() const: function is not available" );

    vtk_Relator relator;
    const std::string compare = "evc_Relator";
    relator.read( compare.data(), uint32( compare.size() ) );
    EXPECT_THAT( raised( [&] { relator.read( module.data(), uint32( module.size() ) ); } ),
                 HasSubstr( "invalid relator module 'epi_ModuleList'" ) );
}
