/*
 * Checks the packed cue against regions whose bits are easy to count. regions builds a vfr_SivCue
 * in which the first so many bits of each region are set, so two regions differ in as many bits as
 * their ends lie apart. The tests look at the words of a template, at the refusals, at the
 * similarity of cues and of their templates, and at templates with damaged words.
 */
#include "vfh_BitVecArrCue.h"

#include "evc_testing.h"
#include "vfh_BitCue.h"
#include "vfh_lib.h"
#include "vfr_SivCue.h"

#include <gmock/gmock.h>
#include <numeric>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using vfh_BitVecArrCueTest = Library<vfh_initLib>;

namespace
{

// Regions of so many bits, each of them set up to a place of its own.
vfr_SivCue regions( int32 bitsA, std::initializer_list<int32> endsA )
{
    vfr_SivCue cue;
    for( const int32 end : endsA )
    {
        ets_FloatVec vec;
        vec.size( bitsA );
        for( int32 i = 0; i < bitsA; ++i )
            vec[i] = i < end ? 1 : -1;
        cue.vecArr.append() = vfh_BitCue( vec );
        // Equal weights that add up to 1, unless a test replaces them.
        cue.wgtArr.append( 1 / float( endsA.size() ) );
    }
    return cue;
}

float simOf( const Words& words1A, const Words& words2A )
{
    return sim( vfh_BitVecArrCueRelator(), words1A, words2A );
}

} // namespace

TEST_F( vfh_BitVecArrCueTest, TakesTheBitsOfRegionsThatAreAlike )
{
    const Words words = exported( vfh_BitVecArrCue( regions( 100, { 3 } ) ) );
    // There are 8 header words, 1 weight, 4 words for 100 bits and the sum word, which makes 14
    // words or 56 bytes. Three set bits give the word 7, as the first bit is the lowest.
    EXPECT_THAT( words, testing::ElementsAre( 56, vfh_BitVecArrCue::record().id(), 0, 1, 100, 4, 32818, 262544, 1 << 30,
                                              7, 0, 0, 0, words.back() ) );
    EXPECT_EQ( std::accumulate( words.begin(), words.end(), 0u ), ~0u );
    // One word less than the template needs.
    Words room( 13 );
    EXPECT_THAT( raised( [&] { vfh_BitVecArrCue( regions( 100, { 3 } ) ).exportArr( room.data(), 13 ); } ),
                 HasSubstr( ":\narrSizeA < exportArrSize()" ) );

    const auto refusal = []( const vfr_SivCue& cueA ) { return raised( [&] { vfh_BitVecArrCue cue( cueA ); } ); };
    EXPECT_THAT( refusal( {} ), HasSubstr( ":\nobjectA (vfr_SivCue) contains no cues" ) );
    // The defects pile up on one cue: import looks at the weights first, then at the classes and
    // last at the sizes, so each new defect is reported before the older ones. 63 and 64 bits fill
    // equally many words, so only the number of bits tells them apart.
    vfr_SivCue cue = regions( 64, { 1, 2 } );
    cue.vecArr[1] = regions( 63, { 1 } ).vecArr[0];
    EXPECT_THAT( refusal( cue ), HasSubstr( "sub-cues have no uniform size" ) );
    cue.vecArr[1] = ets_FloatVec();
    EXPECT_THAT( refusal( cue ), HasSubstr( "contains unhandled cues (vfh_BitCue expected)" ) );
    cue.wgtArr.size( 1 );
    EXPECT_THAT( refusal( cue ), HasSubstr( "inconsistent weight array" ) );
}

TEST_F( vfh_BitVecArrCueTest, TemplatesCompareAsTheirCues )
{
    vfr_SivCue regions1 = regions( 40, { 10, 20, 40 } ), regions2 = regions( 40, { 20, 40, 40 } );
    // Of 40 bits, 10, 20 and 0 differ, so the regions agree to 0.75, 0.5 and 1. Weighted, this
    // gives 0.375 + 0.125 + 0.25. The second cue keeps its equal weights, which must not count.
    regions1.wgtArr = arrOf<ebs_FloatArr>( { 0.5f, 0.25f, 0.25f } );
    // The negative center shows that its sign survives in the template.
    for( const float center : { 0.5f, -0.5f } )
    {
        regions1.fermi = regions2.fermi = { center, 2 };
        const vfh_BitVecArrCue cue1( regions1 ), cue2( regions2 );
        const float sim = fastFermi( ( 0.375f + 0.125f + 0.25f - center ) * 2 );
        EXPECT_FLOAT_EQ( cue1.sim( cue2 ), sim );
        // Not compared exactly, because the template holds weights and fermi values as fixed-point
        // numbers.
        EXPECT_NEAR( simOf( exported( cue1 ), exported( cue2 ) ), sim, 1e-3 );
    }

    const vfh_BitVecArrCue cue( regions1 );
    EXPECT_THAT( raised( [&] { cue.sim( evc_Cue() ); } ), HasSubstr( ":\n cueA (evc_Cue) must be vfh_BitVecArrCue" ) );
    EXPECT_THAT( raised(
                     [&] {
                         cue.sim( vfh_BitVecArrCue( regions( 41, { 1, 2, 3 } ) ) );
                     } ),
                 HasSubstr( ":\n sub size of both cues differ" ) );
    EXPECT_THAT( raised(
                     [&] {
                         // Two regions do not have the data that the three of the first cue ask
                         // for.
                         cue.sim( vfh_BitVecArrCue( regions( 40, { 1, 2 } ) ) );
                     } ),
                 HasSubstr( ":\n cueL.dataE is inconsistent" ) );
}

TEST_F( vfh_BitVecArrCueTest, DamagedTemplatesDoNoHarm )
{
    const Words words = exported( vfh_BitVecArrCue( regions( 40, { 10, 20 } ) ) );
    // A single word, which claims 56 bytes.
    EXPECT_THAT( raised( [&] { simOf( words, { 56 } ); } ), HasSubstr( ":\ninconsistent cue data" ) );
    EXPECT_THAT( raised( [&] { simOf( words, exported( vfh_BitVecArrCue( regions( 40, { 10 } ) ) ) ); } ),
                 HasSubstr( ":\ncues have different size" ) );
    const char* const refusals[] = {
        "cues have different format ids",          "cues have different size values",
        "cues have different sub size values",     "cues have different block size values",
        "cues have different fermi center values", "cues have different fermi factor values" };
    for( size_t i = 0; i < std::size( refusals ); ++i )
    {
        // Changes one header word at a time, from word 2 on, in the order in which the relator
        // compares them.
        Words other = words;
        ++other[2 + i];
        EXPECT_THAT( raised( [&] { simOf( words, other ); } ), HasSubstr( refusals[i] ) );
    }
    // What is raised does not matter here, only that each call comes to an end. A damaged template
    // compared with itself gets past the comparison of the headers and so reaches the checks of
    // its lengths.
    eachDamaged( words,
                 [&]( const Words& damagedA )
                 {
                     raised( [&] { simOf( damagedA, damagedA ); } );
                     raised( [&] { simOf( words, damagedA ); } );
                 } );
}
