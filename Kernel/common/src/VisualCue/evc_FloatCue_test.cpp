#include "ebs_FloatArr.h"
#include "ebs_ObjectArr.h"
#include "evc_ArrRelator.h"
#include "evc_DispSimRelator.h"
#include "evc_IdCue.h"
#include "evc_lib.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using evc_FloatCueTest = Library<evc_initLib>;
using evc_IdCueTest = evc_FloatCueTest;

TEST_F( evc_FloatCueTest, ComparesVectorsOfAnyLength )
{
    const evc_FloatCue cue = floatCue( { 0.3f, 0, 0.4f } );
    EXPECT_EQ( cue.sim( floatCue( { 0, 1, 0 } ) ), 0.5f );

    evc_FloatCue longer = floatCue( { 0, 0, 2, 5, 5 } );
    longer.fermi = { 0.2f, 4 };
    const float expected = fastFermi( ( 0.4f - 0.1f ) * 12 ); // its beginning has length 2
    EXPECT_NEAR( cue.sim( longer ), expected, 1e-6 );
    EXPECT_NEAR( longer.sim( cue ), expected, 1e-6 );
    EXPECT_EQ( cue.sim( floatCue( { 0, 0, 0, 1 } ) ), 0 );

    ets_FloatVec products;
    cue.vec( longer, products );
    EXPECT_TRUE( products.nearlyEqual( arrOf<ets_FloatVec>( { 0, 0, 0.8f } ) ) );

    longer.formatId( 1 );
    EXPECT_THAT( raised( [&] { cue.sim( longer ); } ), HasSubstr( "incompatible formats" ) );
    EXPECT_THAT( raised( [&] { cue.vec( evc_IdCue(), products ); } ), HasSubstr( "cannot compare with evc_IdCue" ) );
}

TEST_F( evc_FloatCueTest, ReadsWhatOldOnesStored )
{
    const auto restored = []( const char* textA )
    {
        evc_FloatCue cue;
        read( cue, ebs_String( "evc_FloatCue %s", textA ).text() );
        return written( cue );
    };
    const std::string vec = "evc_FloatCue 1.02\nvec = ets_FloatVec size = 1 ( 5 )\n";
    const std::string fermi = "fermi center = 0\nfermi factor = 20\n";
    EXPECT_EQ( restored( "1.00 vec = ets_FloatVec size = 1 ( 5 )" ), vec + "format id = 0\n" + fermi );
    EXPECT_EQ( restored( "1.01 vec = ets_FloatVec size = 1 ( 5 ) format id = 3" ), vec + "format id = 3\n" + fermi );
}

TEST_F( evc_IdCueTest, TakesOverAnyCue )
{
    const evc_FloatCue cue = floatCue( { 1 } );
    evc_IdCue idCue;
    idCue.id( 5 );
    static_cast<evc_Cue&>( idCue ) = cue;
    EXPECT_EQ( idCue.id(), 5 );
    EXPECT_EQ( written( idCue.cue() ), written( cue ) );
    EXPECT_EQ( idCue.sim( cue ), cue.sim( cue ) );
    EXPECT_THAT( raised( [&] { static_cast<ebs_Object&>( idCue ) = evc_CompactCueRelator(); } ),
                 HasSubstr( "'evc_CompactCueRelator&' into 'evc_IdCue&'" ) );
}

TEST_F( evc_FloatCueTest, IsComparedWithMany )
{
    const evc_FloatCue cue = floatCue( { 1 } );
    ebs_ObjectArr cues;
    ebs_FloatArr sims = arrOf<ebs_FloatArr>( { 7 } );
    evc_ArrRelator().sim( cue, cues, sims );
    EXPECT_EQ( sims.size(), 0 );
    cues.size( 2 );
    cues[0] = floatCue( { 0 } );
    cues[1] = cue;
    evc_ArrRelator().sim( cue, cues, sims );
    EXPECT_TRUE( sims.isEqual( arrOf<ebs_FloatArr>( { 0.5f, 0.99999f } ) ) );
    cues[1] = cues;
    EXPECT_THAT( raised( [&] { evc_ArrRelator().sim( cue, cues, sims ); } ),
                 HasSubstr( "'ebs_ObjectArr' and no cue" ) );
}

TEST_F( evc_FloatCueTest, IsComparedWhereItFitsBest )
{
    class Cue : public evc_FloatCue
    {
    public:
        using evc_FloatCue::operator=;
        float disp( const evc_Cue&, ets_Float2DVec& vecA ) const override
        {
            vecA = { 1, 2 };
            return 0.75f;
        }
    } cue;
    EXPECT_EQ( evc_DispSimRelator().sim( cue, evc_FloatCue() ), 0.75f );
}
