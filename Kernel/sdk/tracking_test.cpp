#include "egp_testing.h"
#include "eim_ByteImage.h"
#include "vde_TrackerModule.h"
#include "vpf_SatDetector.h"
#include "vpf_testing.h"
#include "vtk_Module.h"

using namespace ebs_testing;
using vtk = Library<vtk_initSdk>;

// The squares that this detector knows stand for faces.
static std::string squareDetector( const egp_SpatialGraph& landmarksA )
{
    vpf_SatSettings settings;
    settings.minContrast = 1;
    settings.feature = vpf_testing::squareFeature();
    settings.refGraph = landmarksA;
    vpf_SatDetector detector;
    detector.setSettings( settings );
    return written( detector );
}

static std::string trackerModule()
{
    const egp_SpatialGraph landmarks =
        egp_testing::graphAt( { { 6, 6, 0 }, { 18, 6, 0 }, { 12, 12, 0 }, { 12, 20, 0 } } );
    const std::string graph = written( landmarks );
    const std::string smooth = "vtr_KalmanScalarFilter 1.00 p init = ( 1, 1, 0 ) q = ( 1, 1, 0 ) r = 0.1 ";
    const std::string filter = "vtr_RigidPlanarFilter 1.00 ref graph = " + graph + "x filter = " + smooth +
                               "y filter = " + smooth + "scale filter = NULL roll filter = NULL smoothness = 1 ";
    const std::string flow =
        "vtr_GaborFlow 1.01 gabor param = egc_GaborParam 1.00 levels = 4 directions = 8 maximum = 1.5708 factor = "
        "0.70711 sigma = 6.2832 precision = 2 ref graph = " +
        graph +
        "ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 20 work width = 64 y offs = 0 init cluster = "
        "ege_Cluster2D 1.00 size = 5 ( 18, 18 ) ( 46, 18 ) ( 32, 32 ) ( 18, 46 ) ( 46, 46 ) disp iterations = 3 "
        "sim thr = 0.7 conf offset = -0.6 track type = ets_RIGID ";
    const std::string revisor =
        "vtr_ScanRevisor 1.01 region = vde_BoxParam 1.01 aspect ratio = 1 scale = 5 offset = ( 0, 0 ) "
        "ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 0 size ratio = 2 roll range = 0 "
        "pan range = 0 sensitivity = 0 ";
    return "vde_TrackerModule epi_Module version = 2.01 module id = 0 process approved only = 1 1.02 tracker = "
           "vtr_MultiTracker 1.00 detector = " +
           squareDetector( landmarks ) + "track = vtr_StdTrack 1.01 revisor = " + revisor + "flow = " + flow +
           "filter = " + filter +
           "graph sim thr = [ 0.8, 0.9 ] revision interval = [ 0.3, 0.3 ] quality = 1 smoothness = 1 "
           "match graph sim thr = 0.5 identity graph sim thr = 0.7 detection interval = [ 1, 1 ] blind region = NULL "
           "scale range = [ 12, 100 ] roll range = [ 0, 0 ] pan range = [ 0, 0 ] tilt range = [ 0, 0 ] "
           "detector sensitivity = 0 detector sensitivity offset = 0 quality = 1 smoothness = 1 frame rate = 25 "
           "pass color image = 0 allow region change = 0 allow roll change = 0 allow pan change = 0 "
           "allow tilt change = 0 allow sensitivity change = 0 allow smoothness change = 0 allow quality change = 0 "
           "box param = vde_BoxParam 1.01 aspect ratio = 1 scale = 2 offset = ( 0, 0 )";
}

TEST_F( vtk, FacesKeepTheirIdsThroughAFilm )
{
    vde_TrackerModule module;
    read( module, trackerModule() );
    epi_CommonDCR carrier;
    carrier.setApproved( true );
    for( int32 frame = 0; frame < 50; ++frame )
    {
        // One moves and grows, the other one moves towards it.
        const int32 x[] = { 20 + frame / 2, 190 - frame }, y[] = { 30, 50 }, size[] = { 48 + frame / 3, 36 };
        eim_ByteImage image = vpf_testing::squarePicture( 240, 120, x[0], y[0], size[0] );
        const eim_ByteImage other = vpf_testing::squarePicture( 240, 120, x[1], y[1], size[1] );
        for( int32 row = 0; row < 120; ++row )
            std::copy_n( other.row( row ) + x[1], size[1], image.row( row ) + x[1] );
        carrier.set( epi_MAIN_BYTE_IMAGE, image );
        carrier.acquisitionTime( frame / 25.0 );
        carrier >> module;
        for( int32 i = 0; i < 2; ++i )
        {
            const epi_CommonDCR face = module.output();
            ASSERT_TRUE( face.isApproved() ) << frame;
            EXPECT_EQ( face.trackID(), i );
            const ets_Float3DVec middle = face.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).node( 2 ).position;
            EXPECT_NEAR( middle.x, float( x[i] ) + float( size[i] ) / 2, 2 ) << frame;
            EXPECT_NEAR( middle.y, float( y[i] ) + float( size[i] ) / 2, 2 ) << frame;
        }
        EXPECT_FALSE( module.output().isApproved() );
    }
}
