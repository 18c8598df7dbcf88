/*
 * Checks fused cues and their relator: the similarities of objects, the agreement of templates
 * with the cues they were exported from, the refusal of unfit templates, and the reading of older
 * relator texts. The helpers wrap a list of member cues into a fused cue and build a relator with
 * one member relator for each weight. Where a map is needed, a plain sum stands in, so that the
 * expected numbers can be worked out by hand.
 */
#include "vfr_FusedCue.h"

#include "ets_FloatVec.h"
#include "ets_ScalarMap.h"
#include "evc_testing.h"
#include "vfr_lib.h"

#include <gmock/gmock.h>
#include <numeric>

using namespace ebs_testing;
using namespace evc_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using vfr_FusedCueTest = Library<vfr_initLib>;

namespace
{

vfr_FusedCue fusedOf( const ebs_ObjectArr& cuesA )
{
    vfr_FusedCue cue;
    cue.cueArr = cuesA;
    return cue;
}

template<class Relator = evc_Relator>
vfr_FusedRelator relatorOf( std::initializer_list<float> weightsA )
{
    vfr_FusedRelator relator;
    relator.weightArr = arrOf<ebs_FloatArr>( weightsA );
    // Sized first, because create() is told only the kind of relator and not how many.
    relator.relatorArr.size( relator.weightArr.size() );
    relator.relatorArr.create( Relator::record() );
    return relator;
}

// Adds up what it is given, so the result shows that the weighted similarities reached the map
// undivided and with the negative ones among them.
class Sum : public ets_ScalarMap
{
public:
    using ets_ScalarMap::operator=;
    float map( const ets_FloatVec& vecA ) const override { return vecA.sum(); }
};

} // namespace

TEST_F( vfr_FusedCueTest, MembersAreComparedEachWithItsOwnKind )
{
    const vfr_FusedCue ones = fusedOf( valuesOf( { 1, 1, 1 } ) );
    const vfr_FusedCue cue = fusedOf( valuesOf( { 0.5f, -0.2f, 0.8f } ) ), two = fusedOf( valuesOf( { 0.5f, 0.75f } ) );
    // The members give 0.5, -0.2 and 0.8. The cue's own mean counts the negative one as well,
    // unlike the relator's below.
    EXPECT_FLOAT_EQ( ones.sim( cue ), 1.1f / 3 );
    // Only two pairs exist: ( 0.5 + 0.75 ) / 2.
    EXPECT_EQ( ones.sim( two ), 0.625f );
    EXPECT_EQ( ones.sim( vfr_FusedCue() ), 0 );
    EXPECT_THAT( raised( [&] { ones.sim( Value( 1 ) ); } ), HasSubstr( ":\n cueA (evc_Cue) is not vfr_FusedCue" ) );

    vfr_FusedRelator relator = relatorOf( { 1, 1, 2 } );
    // The second member drops out with its weight: ( 0.5 * 1 + 0.8 * 2 ) / ( 1 + 2 ).
    EXPECT_FLOAT_EQ( relator.sim( ones, cue ), 0.7f );
    // The third weight has no partner in the shorter cue, so it stays out of the divisor too.
    EXPECT_FLOAT_EQ( relator.sim( ones, two ), 0.625f );
    EXPECT_EQ( relator.sim( ones, fusedOf( valuesOf( { -1, -1, -1 } ) ) ), 0 );
    ets_FloatVec vec;
    relator.vec( ones, cue, vec );
    EXPECT_THAT( vec, ElementsAre( 0.5f, -0.2f, 1.6f ) );
    Sum sum;
    relator.sclMap.share( &sum );
    // With the map the negative member counts again: 0.5 - 0.2 + 1.6.
    EXPECT_FLOAT_EQ( relator.sim( ones, cue ), 1.9f );
    // sum is declared after relator and so is destroyed first; the relator lets go of it before
    // that.
    relator.sclMap.release();
    EXPECT_THAT( raised( [&] { relator.sim( Value( 1 ), ones ); } ),
                 HasSubstr( "Cannot compare evc_Cue with vfr_FusedCue" ) );
}

TEST_F( vfr_FusedCueTest, TemplatesCompareAsTheirCues )
{
    const evc_CompactCue a = compactCue( { 3, 4, -1, 2 } ), b = compactCue( { 1, 4, 1, 2 } ),
                         c = compactCue( { 1 }, 16 );
    const vfr_FusedCue cue1 = fusedOf( arrOfCues( { &a, &c } ).arr() ), cue2 = fusedOf( arrOfCues( { &b, &c } ).arr() );
    Words words1 = exported( cue1 );
    const Words words2 = exported( cue2 );
    const int32 size = 5 + a.exportSize() + c.exportSize();
    EXPECT_EQ( int32( words1.size() ), size );
    EXPECT_EQ( words1[0], uint32( size ) * 4 );
    EXPECT_EQ( words1[3], 2u );
    // The start value 0u keeps the addition unsigned, so it wraps around; the sum word in the
    // header brings the total to all ones.
    EXPECT_EQ( std::accumulate( words1.begin(), words1.end(), 0u ), ~0u );
    // One word short, so the message must show 4 bytes less than required.
    EXPECT_THAT( raised( [&] { cue1.exportArr( words1.data(), size - 1 ); } ),
                 HasSubstr( std::to_string( size * 4 ) + " bytes required\n" + std::to_string( size * 4 - 4 ) +
                            " bytes allocated" ) );

    vfr_FusedRelator relator = relatorOf<evc_CompactCueRelator>( { 1, 3 } );
    EXPECT_FLOAT_EQ( relator.sim( words1.data(), words2.data() ), relator.sim( cue1, cue2 ) );
    Sum sum;
    relator.sclMap.share( &sum );
    EXPECT_FLOAT_EQ( relator.sim( words1.data(), words2.data() ), relator.sim( cue1, cue2 ) );
    relator.sclMap.release();

    // The first template is good throughout. The second one, or the relator, is wrong in one way
    // at a time, and each case passes the checks that come before the one it is meant for.
    const auto refusal = [&]( const vfr_FusedRelator& relatorA, const Words& wordsA )
    { return raised( [&] { relatorA.sim( words1.data(), size, wordsA.data(), int32( wordsA.size() ) ); } ); };
    EXPECT_THAT( refusal( relator, { 8 } ), HasSubstr( ":\nIncorrect cue formet" ) );
    // Announces 12 bytes, which are 3 words, where only 2 are given.
    EXPECT_THAT( refusal( relator, { 12, words1[1] } ), HasSubstr( ":\nCorrupt cue data" ) );
    // A complete template, but of a single member cue, so its class differs.
    EXPECT_THAT( refusal( relator, exported( a ) ), HasSubstr( ":\nCue relates to different object" ) );
    EXPECT_THAT( refusal( relator, exported( fusedOf( arrOfCues( { &a } ).arr() ) ) ),
                 HasSubstr( ":\nNumber of fused cues differ" ) );
    EXPECT_THAT( refusal( relatorOf( { 1 } ), words2 ), HasSubstr( ":\nImproper amount of weights" ) );
    // Leaves two weights with one relator, so the check of the weights still passes.
    relator.relatorArr.size( 1, true );
    EXPECT_THAT( refusal( relator, words2 ), HasSubstr( ":\nImproper amount of relators" ) );
}

TEST_F( vfr_FusedCueTest, DamagedTemplatesDoNoHarm )
{
    const evc_CompactCue a = compactCue( { 3, 4, -1, 2 } ), b = compactCue( { 1 }, 16 );
    const Words words = exported( fusedOf( arrOfCues( { &a, &b } ).arr() ) );
    const vfr_FusedRelator relator = relatorOf<evc_CompactCueRelator>( { 1, 3 } );
    // The results are not looked at: a damaged template may give an error or a similarity. Each
    // one is tried on both sides, since the relator unpacks its two templates separately.
    eachDamaged( words,
                 [&]( const Words& damagedA )
                 {
                     const int32 size = int32( words.size() ), damagedSize = int32( damagedA.size() );
                     raised( [&] { relator.sim( words.data(), size, damagedA.data(), damagedSize ); } );
                     raised( [&] { relator.sim( damagedA.data(), damagedSize, words.data(), size ); } );
                 } );
}

TEST_F( vfr_FusedCueTest, OldRelatorsHeldTheSettingsOfClusterers )
{
    vfr_FusedRelator relator;
    const std::string fields = "relator arr = ebs_ObjectArr size = 0 weight arr = ebs_FloatArr size = 1 ( 0.5 ) ";
    // An integer object serves as the map here, since reading does not ask for an ets_ScalarMap.
    // All eight settings follow it, and each must be read past under its own tag.
    read( relator, "vfr_FusedRelator 1.02 " + fields +
                       "scl map = ebs_IntObj 5 sim thr = 1 max sim thr = 2 fuse thr = 3 create clusters pairs cap = 4 "
                       "assign clusters pairs cap = 5 compare clusters pairs cap = 6 compare clusters norm = "
                       "vfr_SIM_NORM_AVG compare to cluster norm = vfr_SIM_NORM_RMS" );
    EXPECT_THAT( written( relator ), HasSubstr( "scl map = ebs_ObjectRef to ebs_IntObj 5 \n" ) );
    // Version 1.00 ends after the weights, so asking for a map would find nothing to read.
    read( relator, "vfr_FusedRelator 1.00 " + fields );
}
