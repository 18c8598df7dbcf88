/*
 * Tests that jets keep their values on the way into 16-bit numbers, words and fewer bits, and that
 * comparing them in integers agrees with comparing the floating-point cues. The helpers build
 * arrays from cues or from raw numbers, reduce them to given bits and send them through their
 * templates. The tests then check exact words, rounding, the bank an array takes over,
 * similarities of objects and of templates, and damaged templates. Some objects are set up from
 * text, which also reaches private fields.
 */
#include "egc_APhCompactCueArrRelator.h"
#include "egc_APhReducedCueArr.h"
#include "egc_DispCueArrThrRelator.h"
#include "egc_lib.h"
#include "egc_testing.h"
#include "evc_testing.h"

using namespace ebs_testing;
using namespace evc_testing;
using egc_testing::arrOfJets;
using egc_testing::bank;
using egc_testing::jet;
using egc_testing::moved;
using testing::ElementsAre;
using testing::HasSubstr;
using egc_APhCompactCueArrTest = Library<egc_initLib>;

static egc_APhCompactCueArr compact( const std::vector<egc_APhCue>& jetsA )
{
    egc_APhCompactCueArr arr;
    arr.import( arrOfJets( jetsA ) );
    return arr;
}

// A single jet with these numbers, and what keeps it in codes of so many bits.
static egc_APhCompactCueArr compact( std::initializer_list<int16> dataA )
{
    egc_APhCompactCueArr arr;
    const auto size = int32( dataA.size() );
    // One level with half as many directions as there are numbers satisfies the check in fields().
    // Reading from text goes around setCue(), so the numbers are not normalized.
    std::string text( ebs_String( "egc_APhCompactCueArr 1.00 block size = %i cues = 1 levels = 1 directions = %i "
                                  "maximum = 1 factor = 1 sigma = 6 precision = 2 data = ",
                                  size / 2, size / 2 )
                          .text() );
    read( arr, text + written( arrOf<ebs_ShortArr>( dataA ) ) );
    return arr;
}
static egc_APhReducedCueArr reduced( const egc_APhCompactCueArr& arrA, int32 absBitsA, int32 phsBitsA )
{
    // The bits come in with the text of an empty array; import() then packs the jets with them.
    egc_APhReducedCueArr arr;
    read( arr,
          ebs_String( "egc_APhReducedCueArr 1.00 abs bits = %i phs bits = %i levels = 0 directions = 0 maximum = 0 "
                      "factor = 0 sigma = 0 cues = 0 precision = 0 data = ebs_IntArr size = 0 ()",
                      absBitsA, phsBitsA )
              .text() );
    arr.import( arrA );
    return arr;
}
static egc_APhCompactCueArr expanded( const evc_Cue& cueA )
{
    // Goes through the template and back; importArr() must report that it used all the words.
    const Words words = exported( cueA );
    egc_APhCompactCueArr arr;
    EXPECT_EQ( arr.importArr( words.data(), int32( words.size() ) ), int32( words.size() ) );
    return arr;
}
static std::vector<int16> dataOf( const egc_APhCompactCueArr& arrA )
{
    return { arrA.data().begin(), arrA.data().end() };
}

TEST_F( egc_APhCompactCueArrTest, CompactJetsBecomeWords )
{
    egc_GaborParam gaborParam;
    gaborParam.init( 1, 2, 1.5, 0.5, 6, 2 );
    egc_APhCue cue = jet( gaborParam, 1 );
    // Magnitudes 6 and 8 make a length of 10, so 0.6 and 0.8 are stored: 9830 = 0x2666 and 13107 =
    // 0x3333.
    cue.jet[0] = { 6, ebs_Phase( 0x4000 ) };
    cue.jet[1] = { 8, ebs_Phase( -1 ) };
    const egc_APhCompactCueArr arr = compact( { cue } );
    // 12 words of header and one per wavelet make 14. The magnitude is in the lower half of a
    // word, the phase in the upper.
    EXPECT_THAT( exported( arr ), ElementsAre( 14, 0x16020, 100, 2, 1, 1, 2, 0x3fc00000, 0x3f000000, 0x40c00000,
                                               0x40000000, 4, 0x40002666, 0xffff3333 ) );
    EXPECT_EQ( written( expanded( arr ) ), written( arr ) );
    // The 14 + 16 bits of a wavelet run across words: the second magnitude has its two low bits at
    // the top of one word and the other 12 at the bottom of the next. Two words hold the 60 bits.
    EXPECT_EQ( exported( reduced( arr, 14, 16 ) ),
               ( Words{ 13, 0x16022, 100, 0x10000e, 0x20001, 0x3fc00000, 0x3f000000, 0x40c00000, 0x40000000, 1, 2,
                        0x2666 | 0x4000 << 14 | 0x3333u << 30, 0x3333 >> 2 | 0xffff << 12 } ) );

    // A jet of length 0 cannot be brought to length 1; its magnitudes stay 0 and its phases are
    // kept.
    cue.jet[0].magnitude = cue.jet[1].magnitude = 0;
    EXPECT_THAT( dataOf( compact( { cue } ) ), ElementsAre( 0, 0x4000, 0, -1 ) );
    Words small( 13 );
    EXPECT_THAT( raised( [&] { arr.exportArr( small.data(), 13 ); } ), HasSubstr( "buffer too small" ) );
}

TEST_F( egc_APhCompactCueArrTest, ReducedJetsAreRounded )
{
    // Magnitude and phase in turn. With 14 bits the largest magnitude is 16383, so 16384 is cut to
    // that.
    const egc_APhCompactCueArr arr = compact( { 100, -1, 95, 127, 16383, 128, 16384, 0x4000 } );
    EXPECT_THAT( dataOf( expanded( reduced( arr, 14, 16 ) ) ),
                 ElementsAre( 100, -1, 95, 127, 16383, 128, 16383, 0x4000 ) );
    // The steps are 64 for magnitudes and 256 for phases. 100 / 64 rounds to 2 and gives 128, 95 /
    // 64 rounds to 1 and gives 64, and 16384 would need code 256, so it gets 255. Phase 127 goes
    // down to 0 and 128 up to 256.
    EXPECT_THAT( dataOf( expanded( reduced( arr, 8, 8 ) ) ),
                 ElementsAre( 128, 0, 64, 0, 255 << 6, 256, 255 << 6, 0x4000 ) );
    // With one bit each the steps are 8192 and 32768. Phase 0x4000 is half a step, goes up to
    // 32768 and wraps to -32768.
    EXPECT_THAT( dataOf( expanded( reduced( arr, 1, 1 ) ) ), ElementsAre( 0, 0, 0, 0, 8192, 0, 8192, -32768 ) );
    // Four wavelets of 16 bits fill two words exactly; with 17 bits the 68 need a third.
    EXPECT_EQ( reduced( arr, 8, 8 ).exportSize(), 11 + 2 ) << "without an empty word";
    EXPECT_EQ( reduced( arr, 8, 9 ).exportSize(), 11 + 3 );

    egc_APhCompactCueArr copy;
    copy = static_cast<const ebs_Object&>( reduced( arr, 8, 9 ) );
    EXPECT_EQ( dataOf( copy ), dataOf( expanded( reduced( arr, 8, 9 ) ) ) );
    int16 values[8];
    reduced( arr, 8, 9 ).extractCues( values, 8 );
    EXPECT_TRUE( std::equal( values, values + 8, copy.data().begin() ) );
    EXPECT_THAT( raised( [&] { reduced( arr, 8, 9 ).extractCues( values, 7 ); } ), HasSubstr( "(8 required)" ) );
}

TEST_F( egc_APhCompactCueArrTest, CompactJetsBelongToOneBank )
{
    egc_GaborParam plain = bank();
    // The wavelets are set one at a time, yet the array must name the levels, directions, maximum
    // and factor that they make up.
    for( int32 i = 0; i < plain.size(); ++i )
        plain.set( i, bank().kArr()[i], float( 2 * M_PI ), 2 );
    const egc_APhCompactCueArr arr = compact( { jet( plain, 1 ) } );
    EXPECT_EQ( arr.info().levels, 5 );
    EXPECT_EQ( arr.info().directions, 8 );
    EXPECT_NEAR( arr.info().maximum, M_PI / 2, 1e-6 );
    EXPECT_NEAR( arr.info().factor, std::sqrt( 0.5 ), 1e-6 );
    EXPECT_EQ( compact( { jet( egc_testing::bank( 1, 3 ), 1 ) } ).info().jetSize(), 3 );

    egc_APhCompactCueArr target;
    target.init( 1, bank() );
    EXPECT_THAT( raised( [&] { target.setCue( 0, jet( bank( 4, 8 ), 1 ) ); } ),
                 HasSubstr( "(egc_APhCue) has incorrect gabor parameter" ) );
    EXPECT_THAT( raised( [&] { target.setCue( 1, jet( bank(), 1 ) ); } ), HasSubstr( "(1) is out of range [ 0, 0 ]" ) );
    EXPECT_THAT( raised( [&] { target.setCue( 0, arr ); } ), HasSubstr( "must be egc_APhCue" ) );
    EXPECT_THAT( raised( [&] { target.cue( 0 ); } ), HasSubstr( "Function is not implemented" ) );
}

static egc_APhCompactCueArrRelator relator( float thresholdA, bool useDispSimA )
{
    egc_APhCompactCueArrRelator relator;
    read( relator, ebs_String( "egc_APhCompactCueArrRelator 1.01 threshold = %g use disp sim = %s", thresholdA,
                               useDispSimA ? "true" : "false" )
                       .text() );
    return relator;
}

TEST_F( egc_APhCompactCueArrTest, CompactJetsCompareAsTheJetsDo )
{
    ets_Float2DVec vec;
    for( const egc_GaborParam& gaborParam : { bank(), bank( 3, 6 ) } )
        for( uint32 seed = 1; seed < 20; ++seed )
        {
            const egc_APhCue jet1 = jet( gaborParam, seed );
            egc_APhCue jet2 = moved( jet1, { float( seed % 4 ), 1 } );
            // A changed phase and a doubled magnitude keep the second jet from being a mere shift
            // of the first.
            jet2.jet[seed % 7].phase = ebs_Phase( 0 );
            jet2.jet[seed % 9].magnitude *= 2;
            jet2.normalize();
            EXPECT_NEAR( relator( 0, true ).sim( compact( { jet1 } ), compact( { jet2 } ) ), jet1.disp( jet2, vec ),
                         0.02 );
            EXPECT_NEAR( relator( 0, false ).sim( compact( { jet1 } ), compact( { jet2 } ) ), jet1.sim( jet2 ), 1e-3 );
        }

    const egc_APhCue face = jet( bank(), 1 );
    egc_APhCue other = face;
    // The first eight wavelets are one level of this bank, so the jets differ but stay partly
    // alike.
    for( int32 i = 0; i < 8; ++i )
        other.jet[i].phase = ebs_Phase( 0 );
    const egc_APhCompactCueArr faces = compact( { face, face } ), mixed = compact( { face, other } );
    const float same = relator( 0, true ).sim( compact( { face } ), compact( { face } ) );
    EXPECT_NEAR( same, 1, 0.01 );
    // The equal pair alone gives a mean of same / 2, so the other must add something. With a
    // threshold of 0.9 it counts as 0 and exactly same / 2 is left.
    EXPECT_GT( relator( 0, true ).sim( faces, mixed ), same / 2 );
    EXPECT_EQ( relator( 0.9f, true ).sim( faces, mixed ), same / 2 );
    EXPECT_EQ( relator( 0, true ).sim( compact( std::vector<egc_APhCue>() ), faces ), 0 );

    // The waves follow the bank, also when only its values change.
    egc_GaborParam finer;
    // Levels and directions are those of bank(), while the maximum is pi in place of pi / 2.
    finer.init( 5, 8, M_PI, std::sqrt( 0.5 ), 2 * M_PI, 2 );
    const egc_APhCue fine = jet( finer, 1 );
    const egc_APhCompactCueArr fine1 = compact( { fine } ), fine2 = compact( { moved( fine, { 1, 0.5f } ) } );
    const egc_APhCompactCueArrRelator used = relator( 0, true );
    // Fills the waves for bank(), so that stale ones would show in the next comparison.
    used.sim( faces, mixed );
    EXPECT_EQ( used.sim( fine1, fine2 ), relator( 0, true ).sim( fine1, fine2 ) );

    EXPECT_THAT( raised( [&] { used.sim( faces, compact( { face } ) ); } ), HasSubstr( "cannot compare 2 jets" ) );
    // 8 x 5 has 40 wavelets just as 5 x 8 has, but the shape must agree and not only the size.
    EXPECT_THAT( raised( [&] { used.sim( compact( { jet( bank( 8, 5 ), 1 ) } ), faces ); } ), HasSubstr( "cannot" ) );
    EXPECT_THAT( raised( [&] { used.sim( face, faces ); } ), HasSubstr( "cue1A 'egc_APhCue' is incompatible" ) );
    EXPECT_THAT( raised( [&] { used.sim( faces, face ); } ), HasSubstr( "cue2A 'egc_APhCue' is incompatible" ) );

    egc_APhCompactCueArrRelator taken = relator( 0, false );
    egc_DispCueArrThrRelator source;
    read( source, "egc_DispCueArrThrRelator 1.00 threshold = 0.5" );
    taken = static_cast<const ebs_Object&>( source );
    EXPECT_EQ( written( taken ), written( relator( 0.5f, false ) ) );
    // Version 1.00 brings a threshold only, so useDispSimE stays false from before.
    read( taken, "egc_APhCompactCueArrRelator 1.00 threshold = 0.25" );
    EXPECT_EQ( written( taken ), written( relator( 0.25f, false ) ) ) << "old data do not tell how to compare";
}

TEST_F( egc_APhCompactCueArrTest, CompactJetsCompareByTheirWords )
{
    const egc_APhCompactCueArrRelator relator;
    const egc_APhCue face = jet( bank(), 1 );
    const egc_APhCompactCueArr arr = compact( { face } ), near = compact( { moved( face, { 1, 1 } ) } ),
                               other = compact( { jet( bank(), 5 ) } );
    const egc_APhReducedCueArr small = reduced( near, 8, 8 );
    // The best jet is that of small, which lies one level down in others and two in nested, so one
    // value is right for all three cues below.
    const evc_CueArr others = arrOfCues( { &other, &small } ), nested = arrOfCues( { &others, &other } );
    const float best = relator.sim( arr, small );
    EXPECT_GT( best, 0.9f );
    EXPECT_LT( relator.sim( arr, other ), best );
    // Both ways expand to the same integers, so the values must be equal and not just near.
    EXPECT_EQ( relator.sim( arr, expanded( small ) ), best );
    for( const evc_Cue* cue : std::initializer_list<const evc_Cue*>{ &small, &others, &nested } )
    {
        EXPECT_EQ( relator.sim( arr, *cue ), best );
        EXPECT_EQ( sim( relator, exported( arr ), exported( *cue ) ), best );
        // With the sides swapped, rounding may change the value, so it is held against the other
        // path and a bound, not against best.
        EXPECT_EQ( relator.sim( *cue, arr ), sim( relator, exported( *cue ), exported( arr ) ) );
        EXPECT_GT( relator.sim( *cue, arr ), 0.9f );
    }
    EXPECT_THAT( raised( [&] { sim( relator, exported( arr ), exported( compactCue( { 1 } ) ) ); } ),
                 HasSubstr( "Cannot handle object evc_CompactCue" ) );
    egc_APhReducedCueArr target;
    const Words words = exported( arr );
    // The other way round is refused: the reduced class does not read compact templates, though
    // the compact class reads both.
    EXPECT_THAT( raised( [&] { target.importArr( words.data(), int32( words.size() ) ); } ),
                 HasSubstr( "Object id mismatch (detected id is of object egc_APhCompactCueArr)" ) );
}

TEST_F( egc_APhCompactCueArrTest, TemplatesOfJetsMayBeDamaged )
{
    const egc_APhCompactCueArrRelator relator;
    const egc_APhCompactCueArr arr = compact( { jet( bank( 2, 2 ), 1 ), jet( bank( 2, 2 ), 2 ) } );
    const egc_APhReducedCueArr small = reduced( arr, 7, 7 );
    const evc_CueArr both = arrOfCues( { &arr, &small } );
    for( const evc_Cue* cue : std::initializer_list<const evc_Cue*>{ &arr, &small, &both } )
    {
        const Words good = exported( *cue );
        const auto readDamaged = [&]( const Words& wordsA )
        {
            std::string text;
            // Errors may be raised in these calls, and nothing is asked of text or of the values:
            // what counts is that each call ends in a result or a raised error.
            ert_attempt( [&] { sim( relator, wordsA, good ); }, text );
            ert_attempt( [&] { sim( relator, good, wordsA ); }, text );
            ert_attempt( [&] { sim( evc_Relator(), wordsA, good ); }, text );
            ert_attempt(
                [&]
                {
                    // The copy has the class of the cue, so its own importArr() meets the damage,
                    // and what it accepts is exported again.
                    ebs_ObjectRef copy( *cue );
                    copy.object<evc_Cue>().importArr( wordsA.data(), int32( wordsA.size() ) );
                    exported( copy.object<evc_Cue>() );
                },
                text );
        };
        eachDamaged( good, readDamaged );
    }
}
