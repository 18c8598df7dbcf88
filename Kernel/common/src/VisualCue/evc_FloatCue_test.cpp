#include "evc_FloatCue.h"

#include "evc_IdCue.h"
#include "evc_lib.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using evc_FloatCueTest = Library<evc_initLib>;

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
