#include "vfr_VbfLandmarker.h"

#include "ebs_ObjectList.h"
#include "vbf_landmarkTesting.h"
#include "vfr_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using vfr_VbfLandmarkerTest = Library<vfr_initLib>;

TEST_F( vfr_VbfLandmarkerTest, MovesTheLandmarksOneDetectorAfterTheOther )
{
    const auto moduleOf = []( const std::string& detectorA )
    {
        return objectOf( "vfr_VbfLandmarker epi_Module version = 2.01 module id = 0 process approved only = 1 1.00 "
                         "detector = " +
                         detectorA + " sdk graph = " + written( vde_testing::model() ) );
    };
    epi_CommonDCR carrier;
    const std::string detector = vbf_testing::detector( { vbf_BitParam( 3, 0 ) }, 0, "false" );
    ebs_ObjectList detectors;
    detectors.append() = objectOf( detector );
    detectors.append() = objectOf( detector );
    for( const std::string& text : { detector, written( detectors ) } )
    {
        vbf_testing::picture() >> carrier;
        carrier.set( epi_MAIN_SPATIAL_GRAPH, vde_testing::rough() );
        carrier >> moduleOf( text ).object<epi_Module>() >> carrier;
        EXPECT_GT( carrier.confidence(), 0.75 );
        EXPECT_LT( vde_testing::error( carrier.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ) ), 1.6 );
        EXPECT_LT( vde_testing::error( carrier.record<egp_SpatialGraph>( epi_TOOLKIT_GRAPH ) ), 1.6 );
    }
    for( const std::string& text : { written( ebs_ObjectList() ), std::string( "NULL" ) } )
        EXPECT_THAT( raised( [&] { carrier >> moduleOf( text ).object<epi_Module>(); } ),
                     HasSubstr( "Incorrect detector attached" ) );
}
