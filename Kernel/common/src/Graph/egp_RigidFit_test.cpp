#include "egp_RigidFit.h"

#include "egp_lib.h"
#include "egp_testing.h"

using ebs_testing::read;
using egp_testing::face;
using ets_testing::expectNear;

using egp_RigidFitTest = ebs_testing::Library<egp_init>;

TEST_F( egp_RigidFitTest, FitsRigidly )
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
