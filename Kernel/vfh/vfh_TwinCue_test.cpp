#include "vfh_TwinCue.h"

#include "evc_testing.h"
#include "vfh_lib.h"
#include "vfh_TwinRelators.h"

#include <gmock/gmock.h>
#include <numeric>

using namespace ebs_testing;
using namespace evc_testing;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{

vfh_TwinCue twinOf( const evc_Cue& cue1A )
{
    vfh_TwinCue twin;
    twin.cue1Ref = cue1A;
    return twin;
}
vfh_TwinCue twinOf( const evc_Cue& cue1A, const evc_Cue& cue2A )
{
    vfh_TwinCue twin = twinOf( cue1A );
    twin.cue2Ref = cue2A;
    return twin;
}

// Between 0.4 and 0.6 the second similarity counts as much as the first.
const char fusion[] = "ls 1 bound = 0 us 1 bound = 1 ls 2 bound = 0 us 2 bound = 1 ls 1 thr = 0.4 us 1 thr = 0.6 "
                      "min sim = 0 lth sim = 0.3 uth sim = 0.7 max sim = 1 wgt 1 = 0.5 wgt 2 = 0.5";

vfh_TwinRelator relatorWith( const std::string& membersA, const std::string& fusionA = fusion )
{
    vfh_TwinRelator relator;
    read( relator, "vfh_TwinRelator 1.00 rel 1 ref = " + membersA + " rel 2 ref = " + membersA + ' ' + fusionA );
    return relator;
}

} // namespace

using vfh_TwinCueTest = Library<vfh_initLib>;

TEST_F( vfh_TwinCueTest, TheSecondCueCountsWhereTheFirstIsUnsure )
{
    const vfh_TwinRelator relator = relatorWith( "ebs_ObjectRef to NULL" );
    const auto sim = [&]( float sim1A, float sim2A )
    { return relator.sim( twinOf( Value( 1 ), Value( 1 ) ), twinOf( Value( sim1A ), Value( sim2A ) ) ); };
    EXPECT_FLOAT_EQ( sim( 0.2f, 1 ), 0.15f );
    EXPECT_FLOAT_EQ( sim( -1, 1 ), 0 );
    EXPECT_FLOAT_EQ( sim( 0.8f, 0 ), 0.85f );
    EXPECT_FLOAT_EQ( sim( 2, 0 ), 1 );
    EXPECT_FLOAT_EQ( sim( 0.5f, 1 ), 0.3f + 0.55f / 0.6f * 0.4f );
    EXPECT_FLOAT_EQ( sim( 0.4f, -9 ), 0.3f );
    EXPECT_FLOAT_EQ( sim( 0.6f, 9 ), 0.7f );
    EXPECT_FLOAT_EQ( relator.sim( twinOf( Value( 1 ) ), twinOf( Value( 0.55f ), Value( 0 ) ) ), 0.6f );
    EXPECT_THAT( raised( [&] { relator.sim( vfh_TwinCue(), twinOf( Value( 1 ) ) ); } ),
                 HasSubstr( ":\ncue1 of either vfh_TwinCue is empty" ) );
    EXPECT_THAT( raised( [&] { relator.sim( twinOf( Value( 1 ) ), Value( 1 ) ); } ),
                 HasSubstr( ":\ncue2A (evc_Cue) must be vfh_TwinCue" ) );

    const vfh_TwinFusion narrow;
    for( const float sim1 : { -1, 0, 1 } )
        EXPECT_EQ( narrow.fuse( sim1, {} ), 0 ) << "bands without width";
}

TEST_F( vfh_TwinCueTest, PairsCanBeComparedAlone )
{
    const vfh_TwinCue both = twinOf( Value( 1 ), Value( 1 ) ), other = twinOf( Value( 0.5f ), Value( 0.25f ) ),
                      first = twinOf( Value( 0.5f ) );
    EXPECT_EQ( both.sim( other ), 0.375f );
    EXPECT_EQ( both.sim( first ), 0.5f );
    EXPECT_EQ( first.sim( both ), 0.5f );
    EXPECT_EQ( vfh_TwinCue1Relator().sim( both, other ), 0.5f );
    EXPECT_EQ( vfh_TwinCue2Relator().sim( both, other ), 0.25f );
    EXPECT_EQ( vfh_TwinCue2Relator().sim( both, first ), -1 );
    EXPECT_THAT( raised( [&] { vfh_TwinCue().sim( both ); } ), HasSubstr( "no object is referenced" ) );

    vfh_TwinArrRelator arrRelator;
    read( arrRelator, std::string( "vfh_TwinArrRelator 1.00 1.00 rel 1 ref = vfh_TwinCue1Relator 1.00 relator = "
                                   "ebs_ObjectRef to NULL sim normer 1 ref = ebs_ObjectRef to NULL rel 2 ref = "
                                   "vfh_TwinCue2Relator 1.00 relator = ebs_ObjectRef to NULL sim normer 2 ref = "
                                   "ebs_ObjectRef to NULL " ) +
                          fusion );
    ebs_ObjectArr cues;
    cues.append() = other;
    cues.append() = first;
    cues.append() = both;
    ebs_FloatArr sims;
    arrRelator.sim( both, cues, sims );
    EXPECT_THAT( sims, ElementsAre( testing::FloatEq( 0.3f + 0.175f / 0.6f * 0.4f ), testing::FloatEq( 0.5f ), 1 ) );
    EXPECT_THAT( raised( [&] { vfh_TwinArrRelator().sim( both, cues, sims ); } ),
                 HasSubstr( ":\n: rel1RefE must either be evc_Relator or evc_ArrRelator" ) );
}

TEST_F( vfh_TwinCueTest, TemplatesCompareAsTheirCues )
{
    const evc_CompactCue a = compactCue( { 3, 4, -1, 2 } ), b = compactCue( { 1, 4, 1, 2 } ),
                         c = compactCue( { 1 }, 16 );
    const std::string both =
        "ls 1 bound = 0 us 1 bound = 1 ls 2 bound = 0 us 2 bound = 1 ls 1 thr = 0 us 1 thr = 1 min "
        "sim = 0 lth sim = 0 uth sim = 1 max sim = 1 wgt 1 = 0.5 wgt 2 = 0.5"; // always count
    const vfh_TwinRelator relator = relatorWith( written( evc_CompactCueRelator() ), both );
    const vfh_TwinCue twins[] = { twinOf( a, c ), twinOf( b, c ), twinOf( b ) };
    for( const vfh_TwinCue& twin1 : twins )
        for( const vfh_TwinCue& twin2 : twins )
            EXPECT_FLOAT_EQ( sim( relator, exported( twin1 ), exported( twin2 ) ), relator.sim( twin1, twin2 ) );

    const Words words = exported( twins[0] ), lone = exported( twins[2] );
    EXPECT_EQ( words.size(), size_t( a.exportSize() + c.exportSize() + 3 ) );
    EXPECT_EQ( lone.size(), size_t( b.exportSize() + 4 ) );
    EXPECT_EQ( std::accumulate( words.begin(), words.end(), 0u ), ~0u );
    EXPECT_EQ( std::accumulate( lone.begin(), lone.end(), 0u ), ~0u );
    EXPECT_THAT( raised( [&] { sim( relator, words, exported( vfh_TwinCue() ) ); } ),
                 HasSubstr( ":\ncue1 of either twin cue is empty" ) );
    EXPECT_THAT( raised( [&] { sim( relator, exported( a ), words ); } ),
                 HasSubstr( ":\ncues have incorrect class id" ) );
    EXPECT_THAT( raised( [&] { vfh_TwinRelator().sim( words.data(), words.data() ); } ),
                 HasSubstr( ":\nno relator 1 assigned" ) );

    eachDamaged( words,
                 [&]( const Words& damagedA )
                 {
                     raised( [&] { sim( relator, damagedA, words ); } );
                     raised( [&] { sim( relator, words, damagedA ); } );
                 } );
}
