#include "vfh_TwinConverter.h"

#include "epi_testing.h"
#include "evc_testing.h"
#include "vfh_lib.h"
#include "vfh_TwinCue.h"
#include "vfr_ModuleParts.h"

using namespace ebs_testing;
using evc_testing::floatCue;

using vfh_TwinConverterTest = Library<vfh_initLib>;

TEST_F( vfh_TwinConverterTest, MakesBothCues )
{
    exa_initLib();
    vfh_TwinConverter converter;
    read( converter, "vfh_TwinConverter epi_Module version = 2.01 module id = 0 process approved only = true 1.00 "
                     "cnv 1 ref = exa_Hook cnv 2 ref = exa_Hook" );
    epi_CommonDCR carrier;
    carrier.imageID( 5 );
    carrier.setApproved( true );
    carrier.set( epi_MAIN_VISUAL_CUE, floatCue( { 9 } ) );
    for( const int32 refused : { 0, 1, 2 } )
    {
        int32 run = 0;
        exa_Hook::in = [&]( epi_CommonDCR& carrierA )
        {
            EXPECT_TRUE( carrierA.isApproved() );
            if( ++run != refused )
                vfr_storeCue( carrierA, floatCue( { float( run ) } ) );
        };
        epi_CommonDCR result;
        carrier >> converter >> result;
        EXPECT_EQ( run, refused == 1 ? 1 : 2 );
        ASSERT_EQ( result.contains( epi_MAIN_VISUAL_CUE ), refused != 1 );
        if( refused == 1 )
            continue;
        const auto& idCue = result.record<evc_IdCue>( epi_MAIN_VISUAL_CUE );
        EXPECT_EQ( idCue.id(), 5 );
        const auto& twin = dynamic_cast<const vfh_TwinCue&>( idCue.cue() );
        EXPECT_EQ( twin.cue1Ref.object<evc_FloatCue>().floatVec[0], 1 );
        EXPECT_EQ( bool( twin.cue2Ref ), refused == 0 );
    }
    exa_Hook::in = nullptr;
}
