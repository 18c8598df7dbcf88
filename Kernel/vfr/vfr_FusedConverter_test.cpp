/*
 * Puts hooks in the place of real converters, so each test decides what a converter stores and
 * whether it approves. The hooks count their runs and look at the carrier they are given. The
 * tests then check the fused cue, the approval, and that a refusal stops the row.
 */
#include "vfr_FusedConverter.h"

#include "ebs_ScalarObj.h"
#include "epi_testing.h"
#include "evc_IdCue.h"
#include "evc_testing.h"
#include "vfr_FusedCue.h"
#include "vfr_lib.h"
#include "vfr_ModuleParts.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

namespace
{

class vfr_FusedConverterTest : public Library<exa_initLib>
{
protected:
    vfr_FusedConverterTest()
    {
        vfr_initLib();
        carrier.imageID( 5 );
        carrier.setApproved( true );
        // An older cue is already there, so the tests can tell whether converters get to see it.
        carrier.set( epi_MAIN_VISUAL_CUE, floatCue( { 9 } ) );
    }
    // The hook is static and captures a local variable of the test by reference, so it must not
    // outlive the test.
    ~vfr_FusedConverterTest() override { exa_Hook::in = nullptr; }

    static std::string fusedText( const char* convertersA )
    {
        return std::string( "vfr_FusedConverter epi_Module version = 2.01 module id = 0 process approved only = true "
                            "1.00 converter list = ebs_ObjectList " ) +
               convertersA + " end_of_list";
    }
    epi_CommonDCR converted( const char* convertersA ) const
    {
        vfr_FusedConverter module;
        read( module, fusedText( convertersA ) );
        epi_CommonDCR result;
        carrier >> module >> result;
        return result;
    }

    epi_CommonDCR carrier;
};

} // namespace

TEST_F( vfr_FusedConverterTest, GathersTheCuesOfItsConverters )
{
    int32 run = 0;
    exa_Hook::in = [&run]( epi_CommonDCR& carrierA )
    {
        EXPECT_TRUE( carrierA.isApproved() );
        // The older cue must be out of sight, or a converter that stores nothing would seem to
        // have made it.
        EXPECT_FALSE( carrierA.contains( epi_MAIN_VISUAL_CUE ) );
        // One cue is stored through vfr_storeCue and the other set directly. The fused cue must
        // hold the plain float cue in both cases.
        if( ++run == 1 )
            vfr_storeCue( carrierA, floatCue( { 1 } ) );
        else
            carrierA.set( epi_MAIN_VISUAL_CUE, floatCue( { 2, 3 } ) );
        // The first run leaves the carrier unapproved. The second must still find it approved, and
        // its own cue is counted as well as the first.
        carrierA.setApproved( run == 2 );
    };
    const epi_CommonDCR result = converted( "exa_Hook exa_Hook" );
    EXPECT_TRUE( result.isApproved() );
    // The fused cue is stored inside an id cue that carries the image id 5 of the carrier.
    const auto& idCue = result.record<evc_IdCue>( epi_MAIN_VISUAL_CUE );
    EXPECT_EQ( idCue.id(), 5 );
    const auto& fused = dynamic_cast<const vfr_FusedCue&>( idCue.cue() );
    ASSERT_EQ( fused.cueArr.size(), 2 );
    EXPECT_EQ( dynamic_cast<const evc_FloatCue&>( fused.cue( 0 ) ).floatVec[0], 1 );
    EXPECT_EQ( dynamic_cast<const evc_FloatCue&>( fused.cue( 1 ) ).floatVec[1], 3 );
    // The carrier that was sent in still has its own cue, so the module worked on another one.
    EXPECT_TRUE( carrier.find<evc_FloatCue>( epi_MAIN_VISUAL_CUE ) );
}

TEST_F( vfr_FusedConverterTest, AFaceThatOneRefusesGetsNone )
{
    int32 run = 0;
    exa_Hook::in = [&run]( epi_CommonDCR& carrierA )
    {
        if( ++run == 1 )
            vfr_storeCue( carrierA, floatCue( { 1 } ) );
        else
            carrierA.setApproved( false );
    };
    // Of three converters the second refuses. The count of 2 below shows that the third was not
    // run, and the cue of the first is not left behind.
    const epi_CommonDCR result = converted( "exa_Hook exa_Hook exa_Hook" );
    EXPECT_FALSE( result.contains( epi_MAIN_VISUAL_CUE ) );
    EXPECT_FALSE( result.isApproved() );
    EXPECT_EQ( run, 2 );
    EXPECT_THAT( raised( [&] { converted( "ebs_IntObj 5" ); } ),
                 HasSubstr( "incorrect converter attached (ebs_IntObj)" ) );
}
