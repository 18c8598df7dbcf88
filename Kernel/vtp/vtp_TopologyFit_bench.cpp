#include "vtp_TopologyFit.h"

#include "vtp_Detection.h"
#include "vtp_lib.h"
#include "vtp_testing.h"

#include <benchmark/benchmark.h>

// The pose and the shape of a head with 68 landmarks.
static void Fit( benchmark::State& state )
{
    vtp_initLib();
    std::vector<ets_Float3DVec> landmarks;
    for( int32 i = 0; i < 68; ++i )
    {
        const float x = float( i % 9 ) / 2 - 2, y = float( i / 9 ) / 2 - 2;
        landmarks.emplace_back( x, y, ( x * x + y * y ) / 3 );
    }
    const egp_SpatialGraph head = egp_testing::graphAt( landmarks );
    vtp_TopologyFit fit;
    fit.topology = vtp_testing::topology( head );
    fit.isIsotropic = state.range();
    vtp_Detection detection;
    detection.setFromGraph( head.nodeIdArr(), vtp_testing::posed( { 10, 20, 30 }, head ), 1 );
    ets_Float3DMat rigid;
    egp_SpatialGraph graph;
    for( auto _ : state )
        fit.estimate( detection, rigid, graph );
}
BENCHMARK( Fit )->Arg( 0 )->Arg( 1 );
