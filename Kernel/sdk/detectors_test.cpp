#include "eim_UVByteImage.h"
#include "vcf_testing.h"
#include "vfr_VdeFaceFinder.h"
#include "vin_faceTesting.h"
#include "vlf_channelTesting.h"
#include "vtk_Module.h"

using namespace ebs_testing;
using namespace vde_testing;
using namespace vlf_testing;
using detectors = Library<vtk_initSdk>;

// A face finder works with whatever detector its data name.
TEST_F( detectors, FindFacesForAModule )
{
    const struct
    {
        std::string text;
        const char* allowsColor;
    } rows[] = {
        { channelDetector( "\"face\" = ( ebs_ObjectRef to " + faceCascade( "vlf_CompactRectFeature" ) + " )",
                           "\"face\" : ( \"reference;\", \"roll 90;\", \"roll 90;\", \"roll 90;\" )" ),
          "false" },
        { advancedDetector( "", faceCascade( "vlf_CompactRectFeature" ) ), "false" },
        { vcf_testing::precisionDetector( "", faceCascade( "vcf_RectFeature" ) ), "true" },
        { written( vin_testing::tiledDetector() ), "false" },
    };
    for( const auto& row : rows )
    {
        vfr_VdeFaceFinder finder;
        read( finder, "vfr_VdeFaceFinder vfr_VdeFaceFinder version = 1.00 detector = ebs_ObjectRef to " + row.text );
        read( finder, with( written( finder ), "allow color =           false",
                            std::string( "allow color = " ) + row.allowsColor ) );
        const float allRolls = 180;
        finder.execute( "set roll", &allRolls );
        for( const float roll : { 0, 90, 180 } )
        {
            epi_CommonDCR carrier;
            carrier.set<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ) = facePicture( 160, 120, 50, 30, 48, roll );
            auto& color = carrier.set<eim_UVByteImage>( epi_MAIN_UV_IMAGE );
            color.size( 160, 120 );
            color.fill( { 110, 150 } );
            carrier.setApproved( true );
            carrier >> finder;
            const epi_CommonDCR face = finder.output();
            ASSERT_TRUE( face.isApproved() ) << row.text.substr( 0, 25 ) << roll;
            const ets_Float2DVec center = face.boundingBox().center();
            EXPECT_NEAR( center.x, 74, 4 );
            EXPECT_NEAR( center.y, 54, 4 );
            EXPECT_FALSE( finder.output().isApproved() );
        }
    }
}
