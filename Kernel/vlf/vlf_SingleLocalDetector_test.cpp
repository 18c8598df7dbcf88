#include "vlf_SingleLocalDetector.h"

#include "egp_testing.h"
#include "vde_ImageTrafo.h"
#include "vlf_lib.h"
#include "vlf_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vlf_testing::halves;

using vlf_SingleLocalDetectorTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_SingleLocalDetectorTest, VotesForPlaceAndScale )
{
    eim_ByteImage image( 150, 140 );
    image.fill( 100 );
    for( int32 y = 60; y < 90; ++y )
        for( int32 x = 50; x < 80; ++x )
            image.row( y )[x] = x < 65 ? 160 : 40;
    const auto detector = []( const char* scalesA )
    {
        return "vlf_SingleLocalDetector 1.00 image trafo = ebs_ObjectRef to " + written( vde_DownscaleImageTrafo() ) +
               " feature = ebs_ObjectRef to " + halves( "2" ) + " stage base = 0 " + scalesA +
               " ref graph = ebs_ObjectRef to " + written( egp_testing::graphAt( { { 10, 10, 0 }, { 0, 10, 0 } } ) ) +
               " conf map = ebs_ObjectRef to NULL";
    };
    const egp_SpatialGraph region = egp_testing::graphAt( { { 0, 0, 0 }, { 100, 0, 0 } } );
    vlf_SingleLocalDetector finder;
    for( const char* const scales :
         { "min scale = 1 max scale = 2.3 scale step = 1.1 stride = 1",
           "min scale = 1 max scale = 2.3 scale step = 1.1 stride = 3 dense stage drop = 0" } )
    {
        read( finder, detector( scales ) );
        egp_SpatialGraph found;
        EXPECT_GT( finder.process( image, region, found ), 0 );
        EXPECT_NEAR( found.node( 0 ).position.x, 65, 1.5 );
        EXPECT_NEAR( found.node( 0 ).position.y, 75, 1.5 );
        EXPECT_NEAR( found.node( 1 ).position.x, 50, 4 );
    }
    read( finder, detector( "min scale = 1 max scale = 2 scale step = 1 stride = 1" ) );
    egp_SpatialGraph found;
    EXPECT_NE( raised( [&] { finder.process( image, region, found ); } ).find( "never ends" ), std::string::npos );
}
