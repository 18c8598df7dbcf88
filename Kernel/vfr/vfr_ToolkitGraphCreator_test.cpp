#include "vfr_ToolkitGraphCreator.h"

#include "egp_testing.h"
#include "epi_testing.h"
#include "ets_FloatRect.h"
#include "vfr_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace egp_testing;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{

class vfr_ToolkitGraphCreatorTest : public Library<vfr_initLib>
{
protected:
    vfr_ToolkitGraphCreatorTest()
    {
        egp_SpatialGraph graph =
            graphOf( { { 1, { 10, 10, 0 } }, { 3, { 30, 10, 0 } }, { 5, { 20, 40, 7 } }, { 7, { 20, 20, 0 } } } );
        graph.node( 2 ).groupBits = 5;
        carrier.set( epi_MAIN_SPATIAL_GRAPH, graph );
        carrier.setApproved( true );
    }
    epi_CommonDCR created( const std::string& fieldsA ) const
    {
        vfr_ToolkitGraphCreator module;
        read( module, "vfr_ToolkitGraphCreator epi_Module version = 2.01 module id = 0 process approved only = true "
                      "vfr_ToolkitGraphCreator version = " +
                          fieldsA );
        epi_CommonDCR result;
        carrier >> module >> result;
        return result;
    }
    static ebs_IntArr idsOf( const epi_CommonDCR& carrierA )
    {
        return carrierA.record<egp_SpatialGraph>( epi_TOOLKIT_GRAPH ).nodeIdArr();
    }

    epi_CommonDCR carrier;
};

} // namespace

TEST_F( vfr_ToolkitGraphCreatorTest, PicksLandmarksInTheOrderAskedFor )
{
    carrier.set( epi_TOOLKIT_GRAPH, carrier.object( epi_MAIN_SPATIAL_GRAPH ) );
    const ets_Float3DMat pose = ets_Float3DMat().setRotationZ( 0.5 );
    carrier.change<egp_SpatialGraph>( epi_TOOLKIT_GRAPH ).principalMat = pose;
    const epi_CommonDCR result = created( "1.00 id arr = ebs_IntArr size = 2 ( 7, 3 ) group bf mask = 0X0" );
    EXPECT_THAT( idsOf( result ), ElementsAre( 7, 3, 5 ) );
    const auto& graph = result.record<egp_SpatialGraph>( epi_TOOLKIT_GRAPH );
    EXPECT_EQ( graph.principalMat, pose );
    const egp_SpatialNode& last = graph.node( 2 );
    EXPECT_EQ( last.position, ets_Float3DVec( 20, 40, 7 ) );
    EXPECT_EQ( last.groupBits, 5u );
    EXPECT_EQ( result.boundingBox(), ets_FloatRect( 10, 10, 30, 40 ) );
    EXPECT_EQ( idsOf( carrier ).size(), 4 );

    const std::string noGraph = " out graph ref = NULL";
    EXPECT_THAT(
        idsOf( created( "1.02 id arr = ebs_IntArr size = 1 ( 5 ) group bf mask = 0X4 max nodes = 1" + noGraph ) ),
        ElementsAre( 5 ) );
    const auto refusal = [&]( const std::string& fieldsA )
    { return raised( [&] { created( "1.02 id arr = ebs_IntArr size = " + fieldsA + noGraph ); } ); };
    EXPECT_THAT( refusal( "1 ( 3 ) group bf mask = 0X4 max nodes = 3" ), HasSubstr( "id '3' not found in graph" ) );
    EXPECT_THAT( refusal( "3 ( 7, 3, 1 ) group bf mask = 0X0 max nodes = 2" ),
                 HasSubstr( "extracted 2 of 3 requested nodes" ) );
    EXPECT_THAT( refusal( "6 ( 7, 3, 1, 5, 7, 3 ) group bf mask = 0X0 max nodes = 9" ),
                 HasSubstr( "extracted 4 of 6 requested nodes" ) );
    carrier.remove( epi_MAIN_SPATIAL_GRAPH );
    EXPECT_THAT( refusal( "0 ( ) group bf mask = 0X0 max nodes = 0" ), HasSubstr( "epi_MAIN_SPATIAL_GRAPH missing" ) );
}

TEST_F( vfr_ToolkitGraphCreatorTest, FitsAGraphOfTheCallersToTheFace )
{
    const egp_SpatialGraph model = graphOf( { { 1, { 0, 0, 0 } }, { 3, { 2, 0, 0 } }, { 9, { 1, 1, 0 } } } );
    const epi_CommonDCR result =
        created( "1.02 id arr = ebs_IntArr size = 1 ( 77 ) group bf mask = 0X0 max nodes = 0 out graph ref = " +
                 written( model ) );
    EXPECT_THAT( idsOf( result ), ElementsAre( 1, 3, 9 ) );
    const ets_Float3DVec& place = result.record<egp_SpatialGraph>( epi_TOOLKIT_GRAPH ).node( 2 ).position;
    EXPECT_NEAR( place.x, 20, 1e-3 );
    EXPECT_NEAR( std::abs( place.y - 10 ), 10, 1e-3 );
}
