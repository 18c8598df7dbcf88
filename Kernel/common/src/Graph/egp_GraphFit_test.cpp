#include "egp_GraphFit.h"

#include "egp_GraphMerger.h"
#include "egp_GraphMetric.h"
#include "egp_lib.h"
#include "egp_testing.h"

using ebs_testing::raised;
using egp_testing::face;
using egp_testing::graphOf;
using ets_testing::expectNear;

using egp_GraphFitTest = ebs_testing::Library<egp_init>;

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
