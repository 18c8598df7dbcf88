#include "epi_PoseEst.h"

#include "egp_testing.h"
#include "epi_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphAt;
using testing::HasSubstr;

using epi_PoseEstTest = Library<epi_initLib>;

TEST_F( epi_PoseEstTest, FindsHowAHeadIsTurned )
{
    epi_CommonDCR carrier;
    carrier.setApproved( true );
    const egp_SpatialGraph head = graphAt( { { -3, 2, 0 }, { 3, 2, 0 }, { 0, 0, 3 }, { -2, -3, 1 }, { 2, -3, 1 } } );
    for( const ets_Float3DVec& turn : { ets_Float3DVec( 0.2f, -0.4f, 0.1f ), { 0, 0, 3.1411f } } )
        for( const char* deviation : { "0", "0.5" } )
            for( const char* triangles : { "2 ( ( 0, 1, 2 ), ( 2, 3, 4 ) )", "0 ( )" } )
            {
                const ets_Float3DMat pose = ets_float3DMatScale( ets_Float3DMat().setRotation( turn ), 5 );
                egp_SpatialGraph picture = head;
                picture.transform( { { 100, 80, 0 }, pose } );
                for( int32 i = 0; i < picture.nodeCount(); ++i )
                    picture.node( i ).position.z = 0;
                picture.node( 0 ).position.y += 0.02f; // upside down, triangles now end on both sides of half a turn
                epi_PoseEst module;
                module.fromString(
                    ebs_String( "epi_PoseEst epi_PoseEst version = 2.02 in graph id = "
                                "epi_MAIN_SPATIAL_GRAPH out graph id = epi_MAIN_SPATIAL_GRAPH select group "
                                "mask = 0xFFFFFFFF evaluation group mask = 0xFFFFFFFF pose estimation mode = "
                                "LinearRansac reference graph " ) +
                    written( head ).c_str() + " triangle arr = ets_Int3DVecArr size = " + triangles +
                    " maximal average node deviation = " + deviation );
                carrier.set( epi_MAIN_SPATIAL_GRAPH, picture );
                carrier >> module >> carrier;
                const ets_Float3DMat& found = carrier.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).principalMat;
                for( int32 i = 0; i < 9; ++i )
                    EXPECT_NEAR( found.at[i / 3][i % 3], pose.at[i / 3][i % 3], 0.05 ) << triangles << " " << deviation;
            }

    epi_PoseEst old;
    old.fromString( "epi_PoseEst epi_PoseEst version = 2.00 in graph id = epi_USER1 out graph id = epi_USER1 select "
                    "group mask = 1 evaluation group mask = 1 pose estimation mode = LinearRansac reference graph "
                    "heads\\mean head.graph\ntriangle arr = ets_Int3DVecArr size = 0 ( ) trafo threshold = 1 maximal "
                    "average node deviation = 0" );
    EXPECT_THAT( written( old ), HasSubstr( "reference graph ebs_ObjectFRef to \"heads/mean head.graph\"" ) );
}
