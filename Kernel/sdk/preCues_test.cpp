#include "vcv_ConverterModule.h"
#include "vcv_ModuleParts.h"
#include "vde_faceTesting.h"
#include "vpt_JpvPreCue.h"
#include "vtk_Module.h"
#include "vtp_testing.h"

using namespace ebs_testing;
using namespace vtp_testing;
using vde_testing::with;
using vtk = Library<vtk_initSdk>;

static epi_CommonDCR converted( const epi_CommonDCR& carrierA, int32 modeA )
{
    vcv_ConverterModule module;
    read( module,
          "vcv_ConverterModule epi_Module version = 2.01 module id = 0 process approved only = 1 1.01 preset score = 0 "
          "lm ref = NULL scorer ref = NULL score tag = \"\" cue creator = NULL pre cue creator = " +
              with( written( vpt_JpvPreCueCreator() ), "to NULL", "to " + written( head() ) ) +
              " process mode = " + std::to_string( modeA ) );
    epi_CommonDCR result;
    carrierA >> module >> result;
    return result;
}

// From a picture of a turned head, by way of a few kilobytes, to the same head from the front.
TEST_F( vtk, FacesThatWerePutAsideAreDrawnFromTheFront )
{
    const ets_Float3DVec pose( 8, 20, 12 );
    epi_CommonDCR carrier;
    carrier.set( epi_MAIN_BYTE_IMAGE, photo( pose ) );
    carrier.set( epi_MAIN_SPATIAL_GRAPH, fitted( pose ) );
    carrier.setApproved( true );
    const std::string bytes = written( converted( carrier, vcv_OUT ).record<evc_PreCue>( epi_PRE_CUE ), esm_IO_BINARY );
    EXPECT_LT( bytes.size(), 8000 );

    vpt_JpvPreCue preCue;
    read( preCue, bytes );
    epi_CommonDCR stored;
    stored.set( epi_PRE_CUE, preCue );
    stored.setApproved( true );
    const epi_CommonDCR face = converted( stored, vcv_RESTORE );
    const auto& landmarks = face.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    ets_testing::expectNear( vde_poseVec( landmarks.principalMat, 1 ), pose, 2 );

    eim_ByteImage image, expected;
    frontal().process( face.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ), landmarks, image );
    frontal().process( photo( {} ), posed( {} ), expected );
    EXPECT_LT( meanDifference( image, expected ), 5 );
}
