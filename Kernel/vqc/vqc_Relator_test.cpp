/*
 * Tests the relators from the plain sum of products up to damaged templates. Most expectations
 * come from productSum(), a slow and simple form of the comparison, or from numbers that can be
 * worked out by hand. Training builds a relator from weights and options, and exported() turns a
 * cue into the words of a template, so that the comparison of objects and that of templates can be
 * held against each other. Errors are caught by raised() and compared by parts of their text.
 */
#include "vqc_Relator.h"

#include "vqc_testing.h"
#include "vqc_Words.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vqc_testing;
using evc_testing::exported;
using evc_testing::sim;
using evc_testing::Words;
using testing::HasSubstr;

using vqc_RelatorTest = Library<vqc_initLib>;

static std::vector<float> ones( int32 countA )
{
    return std::vector<float>( size_t( countA ), 1.0f );
}
// Works on a copy, so the cue of the caller keeps its words.
static vqc_Cue withWord( vqc_Cue cueA, int32 formatIdA, uint32 stampA )
{
    cueA.formatId( formatIdA );
    cueA.imageStamp( stampA );
    return cueA;
}

// The sum over all values, each as its distance from the middle, from the first up to one of them.
static double productSum( const Values& values1A, const Values& values2A, int32 bitsA,
                          const std::vector<float>& weightsA, size_t endA )
{
    // The middle of the range: 7.5 for 4 bits, 0.5 for 1 bit.
    const double middle = ( ( 1 << bitsA ) - 1 ) / 2.0;
    double sum = 0;
    for( size_t i = 0; i < endA; ++i )
        sum += ( values1A[i] - middle ) * ( values2A[i] - middle ) * weightsA[i];
    return sum;
}

TEST_F( vqc_RelatorTest, AddsUpTheProductsOfTheValues )
{
    const Values high( 256, 15 ), low( 256, 0 );
    const vqc_Relator relator = Training{ ones( 256 ) }.relator();
    // 256 values at 7.5 from the middle give 256 * 56.25 = 14400. Opposite ends give the same with
    // a minus. These numbers are exact in float, hence the strict comparison.
    EXPECT_EQ( relator.sim( cueOf( high ), cueOf( high ) ), 14400 );
    EXPECT_EQ( relator.sim( cueOf( high ), cueOf( low ) ), -14400 );
    EXPECT_EQ( sim( relator, exported( cueOf( high ) ), exported( cueOf( low ) ) ), -14400 );

    // The sizes reach different paths. 88 values of 4 bits are 11 words, a full block and a padded
    // one; 128 are two full blocks, and 8 only a padded one. The other widths go value by value: 3
    // bits put 10 values into a word, 1 bit 32, and 13 bits only 2, with 6 bits left idle.
    for( const auto& [size, bits] : { std::pair( 88, 4 ), { 128, 4 }, { 8, 4 }, { 50, 3 }, { 64, 1 }, { 6, 13 } } )
    {
        const Values values1 = noise( size, 1, bits ), values2 = noise( size, 2, bits );
        std::vector<float> weights;
        for( const int32 value : noise( size, 3, 8 ) )
            weights.push_back( float( value + 1 ) / 64 );
        const double sum = productSum( values1, values2, bits, weights, size_t( size ) );
        const vqc_Relator weighted = Training{ weights, bits }.relator();
        const vqc_Cue cue1 = cueOf( values1, bits ), cue2 = cueOf( values2, bits );
        EXPECT_NEAR( weighted.sim( cue1, cue2 ), sum, 1e-5 * std::abs( sum ) ) << size << " " << bits;
        // Objects and templates must agree exactly, as both end in the same sum.
        EXPECT_EQ( sim( weighted, exported( cue1 ), exported( cue2 ) ), weighted.sim( cue1, cue2 ) );
    }
}

// 128 values are 16 words. A group fraction of 0.75 leaves 4 words, or 32 values, with weights of
// their own, and each of the other 12 words has one weight for its 8 values.
TEST_F( vqc_RelatorTest, ComparesTheLastWordsWithOneWeightEachAndInSteps )
{
    const Values values1 = noise( 128, 1 ), values2 = noise( 128, 2 );
    std::vector<float> weights, grouped;
    for( int32 i = 0; i < 128; ++i )
    {
        weights.push_back( 1 + 0.125f * float( i % 11 ) );
        // A grouped word takes the weight of its first value: value 37 gets that of value 32,
        // which is 2.25 instead of its own 1.5.
        grouped.push_back( i < 32 ? weights.back() : weights[size_t( i ) / 8 * 8] );
    }
    // With n thresholds the sum is tested after 16 >> n words, then after twice as many each time,
    // up to half of them. No sum here reaches 1e6, since 128 * 225 * 2.25 = 64800, so 1e6 stops at
    // its stage and -1e6 lets pass. Two thresholds are thus tested after 4 and 8 words, which are
    // 32 and 64 values.
    const struct
    {
        std::vector<float> thresholds;
        size_t end; // of the values that count, of 16 words
    } rows[] = { { {}, 128 },
                 { { 1e6f }, 64 },
                 { { 1e6f, 0 }, 32 },
                 { { -1e6f, 1e6f }, 64 },
                 { { 1e6f, 0, 0, 0 }, 32 }, // those with weights of their own are done by then
                 { { -1e6f, -1e6f, -1e6f }, 128 } };
    for( const auto& row : rows )
    {
        Training training{ weights, 4, row.thresholds };
        training.groupFraction = "0.75";
        const double sum = productSum( values1, values2, 4, grouped, row.end );
        EXPECT_NEAR( training.relator().sim( cueOf( values1 ), cueOf( values2 ) ), sum, 1e-4 * std::abs( sum ) );
        // Both kinds of relator run through the same sum of nibbles, so their results must be
        // equal to the last bit, early ends included.
        EXPECT_EQ(
            training.advancedRelator().sim( vqc_AdvancedCue( cueOf( values1 ) ), vqc_AdvancedCue( cueOf( values2 ) ) ),
            training.relator().sim( cueOf( values1 ), cueOf( values2 ) ) );
    }
}

TEST_F( vqc_RelatorTest, LevelsTheWeights )
{
    Training training{ { 1, 2, 3, 4, 5, 6, 7, 8 } };
    const vqc_Cue cue = cueOf( { 15, 8, 8, 8, 8, 8, 8, 8 } );
    // Distances count twice and the sum a quarter. The value 15 gives 15 * 15 = 225 at weight 1,
    // and each 8 gives 1 at the weights 2 to 8, together 35.
    EXPECT_FLOAT_EQ( training.relator().sim( cue, cue ), 0.25f * ( 225 + 35 ) );
    training.unbiasExp = "0";
    // The power 0 makes all weights 1, and the old mean of 4.5 is then put back on them.
    EXPECT_FLOAT_EQ( training.relator().sim( cue, cue ), 0.25f * 4.5f * ( 225 + 7 ) );
    // A mean of 0 cannot be restored by scaling, so the weights stay as the power left them: 225
    // for the first value, -1 for the second.
    training.weights = { 1, -1, 0, 0, 0, 0, 0, 0 }; // their mean is 0
    training.unbiasExp = "1";
    EXPECT_FLOAT_EQ( training.relator().sim( cue, cue ), 0.25f * ( 225 - 1 ) );
}

TEST_F( vqc_RelatorTest, MapsSimilaritiesAndCountsThoseOfOnePictureLess )
{
    const Values values( 256, 15 );
    // Gives the similarity of the cue objects first and that of their templates second, for two
    // cues that differ at most in their stamps.
    const auto sims = [&]( const char* simFactorA, uint32 stamp1A, uint32 stamp2A )
    {
        Training training{ ones( 256 ) };
        training.simFactor = simFactorA;
        training.logisticMap = "true";
        training.imageStampFactor = "0.5";
        const vqc_Relator relator = training.relator();
        const vqc_Cue cue1 = withWord( cueOf( values ), 0, stamp1A ), cue2 = withWord( cueOf( values ), 0, stamp2A );
        EXPECT_EQ( relator.imageStamp( cue1 ), stamp1A );
        // 43 words are 11 of the header and 32 with 8 values each.
        EXPECT_EQ( relator.imageStamp( exported( cue1 ).data(), 43 ), stamp1A );
        return std::pair( relator.sim( cue1, cue2 ), sim( relator, exported( cue1 ), exported( cue2 ) ) );
    };
    const char* const two = "0.000138889"; // times 14400
    // The factor turns 14400 into 2, and the logistic function of 2 is about 0.8808. That lies
    // below the threshold, so with equal stamps objects and templates both give half of it,
    // 0.4404.
    const float whole = float( 1 / ( 1 + std::exp( -2 ) ) );
    EXPECT_NEAR( sims( two, 1, 2 ).first, whole, 1e-5 );
    EXPECT_NEAR( sims( two, 1, 2 ).second, whole, 1e-5 );
    EXPECT_NEAR( sims( two, 3, 3 ).first, whole / 2, 1e-5 );
    EXPECT_NEAR( sims( two, 3, 3 ).second, whole / 2, 1e-5 );
    // Here the map is at its upper end. Objects keep the 0.99999, as it is not below the
    // threshold, but templates know no threshold and are halved.
    EXPECT_FLOAT_EQ( sims( "1", 3, 3 ).first, 0.99999f ) << "from the threshold on it stays";
    EXPECT_FLOAT_EQ( sims( "1", 3, 3 ).second, 0.99999f / 2 );

    // An inverse norm that is no number makes no match.
    vqc_Cue cue = withWord( cueOf( values ), 0, 1 );
    // The norm spoils the product whatever the values are. Without the map the result must be 0,
    // with it the lowest value that the map gives.
    cue.invNorm( std::nanf( "" ) );
    Training training{ ones( 256 ) };
    EXPECT_EQ( training.relator().sim( cue, cue ), 0 );
    training.logisticMap = "true";
    EXPECT_FLOAT_EQ( sim( training.relator(), exported( cue ), exported( cue ) ), 0.00001f );
}

TEST_F( vqc_RelatorTest, RefusesTemplatesThatDoNotFit )
{
    Training training{ ones( 256 ) };
    // The first relator takes only cues with format id 5; -1 in the second lets any id pass as
    // long as both cues have the same.
    training.formatId = 5;
    const vqc_Relator particular = training.relator();
    training.formatId = -1;
    const vqc_Relator relator = training.relator();
    const Words sound = exported( withWord( cueOf( noise( 256, 1 ) ), 7, 0 ) );
    const auto refusal = [&]( const Words& words1A, const Words& words2A, const vqc_Relator& relatorA )
    { return raised( [&] { sim( relatorA, words1A, words2A ); } ); };

    // A single word cannot even tell the class. Words that are missing are no finding of
    // isSound(), so the general text comes out and names neither cue.
    EXPECT_THAT( refusal( sound, Words( sound.begin(), sound.begin() + 1 ), relator ),
                 HasSubstr( "const:\nIncorrect cue formet" ) );
    // The header still tells 43 words while 42 are there.
    EXPECT_THAT( refusal( sound, Words( sound.begin(), sound.end() - 1 ), relator ),
                 HasSubstr( "const:\nCorrupt cue data" ) );
    EXPECT_THAT( refusal( sound, exported( withWord( cueOf( noise( 256, 1 ) ), 8, 0 ) ), relator ),
                 HasSubstr( "const:\nCues are not comparable" ) );
    // Once a cue has a finding of its own, the report on that cue replaces the general text.
    EXPECT_THAT( refusal( sound, sound, particular ),
                 HasSubstr( "Cue 1 has errors:\nCue format id 7 is not supported by this relator. Expected was 5\n" ) );
    EXPECT_THAT( refusal( sound, exported( withWord( cueOf( noise( 264, 1 ) ), 7, 0 ) ), relator ),
                 HasSubstr( "const:\nCues differ in size" ) );
    EXPECT_THAT( refusal( sound, exported( withWord( cueOf( noise( 256, 1, 3 ), 3 ), 7, 0 ) ), relator ),
                 HasSubstr( "Cue 2 has errors:\nQuantum exponent 3 is incorrect. Expected was 4\n" ) );
    // 248 values are 31 words, 42 with the header, but the weights cover 32. Both templates agree
    // in size, so only the comparison with the table can find this.
    const Words brief = exported( cueOf( noise( 248, 1 ) ) );
    EXPECT_THAT( refusal( brief, brief, relator ),
                 HasSubstr( "Cue 1 has errors:\nTemplate has 42 words. Expected were at least 43\n" ) );
    // Cue objects do not pass through the template checks; here rawSim() finds that the data are
    // too short.
    EXPECT_THAT( raised( [&] { relator.sim( cueOf( noise( 248, 1 ) ), cueOf( noise( 256, 1 ) ) ); } ),
                 HasSubstr( "Corrupt cue data" ) );
    EXPECT_THAT( raised( [&] { relator.sim( cueOf( {} ), evc_Cue() ); } ),
                 HasSubstr( "cue2A (evc_Cue) is not vqc_Cue" ) );
    EXPECT_THAT( raised( [] { vqc_Relator().sim( cueOf( {} ), cueOf( {} ) ); } ),
                 HasSubstr( "relator was not initialized" ) );
}

TEST_F( vqc_RelatorTest, ReportsWhatIsWrongWithATemplate )
{
    const vqc_AdvancedRelator relator = Training{ ones( 256 ) }.advancedRelator();
    const Words sound = exported( vqc_AdvancedCue( cueOf( noise( 256, 1 ) ) ) );
    // Besides giving the text, this holds three rules for every template it gets: the old text is
    // replaced, an empty text means consistent, and the verdict is the same without a place for
    // the report.
    const auto report = [&]( const void* templateA )
    {
        ebs_String text = "old";
        const bool isFine = relator.isConsistent( templateA, &text );
        EXPECT_EQ( text == "", isFine );
        EXPECT_EQ( relator.isConsistent( templateA, nullptr ), isFine );
        return std::string( text.text() );
    };
    EXPECT_EQ( report( nullptr ), "Template pointer is NULL\n" );
    EXPECT_EQ( report( sound.data() ), "" );
    Words words = sound;
    // 130 is no multiple of 4, so only the header is looked at. It tells more words than that, and
    // the checksum, which needs them all, is left out of the report.
    words[0] = 130;
    EXPECT_EQ( report( words.data() ), "Template header contains incorrect size value (130).\n" );
    words = sound;
    // The class id is part of the sum, so one changed word gives two findings. That is too few for
    // the alignment test.
    words[1] = 12;
    EXPECT_EQ( report( words.data() ), "Checksum test failed\nClass ID (12) of cue is invalid\n" );
    words = sound;
    words[8] = 0; // the norm
    // What word 8 loses is added to word 2. The checksum holds, and only the comparison of the
    // template with itself can notice the norm of 0.
    words[2] += sound[8];
    EXPECT_EQ( report( words.data() ), "Self comparison similarity 0.000000 is too low\n" );

    // Places the template 3 bytes into the buffer. Read from its true beginning it is fine at an
    // odd address; read from the buffer's, size, checksum and class are all wrong, and these three
    // findings start the search for the offset.
    std::vector<uint8> bytes( 3 + 4 * sound.size() );
    std::memcpy( bytes.data() + 3, sound.data(), 4 * sound.size() );
    EXPECT_EQ( report( bytes.data() + 3 ), "" );
    EXPECT_THAT( report( bytes.data() ), HasSubstr( "Alignment test discovered an offset of 3 bytes\n" ) );
}

TEST_F( vqc_RelatorTest, MendsAdvancedTemplates )
{
    const vqc_AdvancedRelator relator;
    const Words sound = exported( vqc_AdvancedCue( cueOf( noise( 256, 1 ) ) ) );
    Words words = sound;
    // These three return on the size alone, so it does no harm that the last one tells far more
    // bytes than there are.
    EXPECT_EQ( relator.repair( words.data(), 174 ), 4 );
    EXPECT_EQ( relator.repair( words.data(), 40 ), 5 );
    EXPECT_EQ( relator.repair( words.data(), 400004 ), 6 );
    EXPECT_THAT( raised( [&] { relator.repair( nullptr ); } ), HasSubstr( "templatePtrA == NULL" ) );

    // One flipped bit is found and put back in place, so a second call has nothing left to do.
    words[20] ^= 32;
    EXPECT_EQ( relator.repair( words.data() ), vqc_ONE_BIT );
    EXPECT_EQ( words, sound );
    EXPECT_EQ( relator.repair( words.data() ), vqc_SOUND );

    // 172 becomes 1196, which no longer fits the number of values. The call without a size gives
    // up, while the one that is told 172 mends the word.
    words[0] ^= 1024; // alone it would lead behind the end
    EXPECT_EQ( relator.repair( words.data() ), vqc_DAMAGED );
    EXPECT_EQ( relator.repair( words.data(), 172 ), vqc_ONE_BIT );
    EXPECT_EQ( words, sound );
    // A foreign class id is turned away before any bit is mended.
    words[1] = 0x423002;
    EXPECT_EQ( relator.repair( words.data(), 172 ), 7 );
}

TEST_F( vqc_RelatorTest, BecomesAdvanced )
{
    const Training training{ ones( 64 ) };
    const vqc_AdvancedRelator relator( training.relator() );
    // The written text is compared, so every field that is written must have come over.
    EXPECT_EQ( written( relator ), written( training.advancedRelator() ) );
    EXPECT_THAT( raised(
                     [] {
                         // The plain relator accepts 3 bits, so it is the conversion that raises
                         // the error.
                         vqc_AdvancedRelator( Training{ ones( 60 ), 3 }.relator() );
                     } ),
                 HasSubstr( "quantum exponent '3' must be 4" ) );
}

TEST_F( vqc_RelatorTest, RefusesTablesThatCannotBe )
{
    const auto refusal = []( const Training& trainingA ) { return raised( [&] { trainingA.relator(); } ); };
    Training training{ ones( 64 ), 0 };
    EXPECT_THAT( refusal( training ), HasSubstr( "void vqc_Relator::init() const:\nthe quantum exponent must be 1" ) );
    training.bits = 3;
    // Only the sum for 4 bits knows words with a single weight, so the same fraction is refused at
    // 3 bits and passes at 4.
    training.groupFraction = "0.5";
    EXPECT_THAT( refusal( training ), HasSubstr( "group fraction" ) );
    training.bits = 4;
    // This is what raised() gives when there is no error.
    EXPECT_EQ( refusal( training ), "nothing" );
    training.groupFraction = "1.5";
    EXPECT_THAT( refusal( training ), HasSubstr( "group fraction" ) );
    // The number of thresholds is used as a shift of an int32, which must stay below 32.
    training = { ones( 64 ), 4, ones( 32 ) };
    EXPECT_THAT( refusal( training ), HasSubstr( "more than 31" ) );

    const auto dataRefusal = []( const std::string& dataA )
    {
        return raised(
            [&]
            {
                // The internal delta is switched on so that the set needs all three entries:
                // weights, exponent and delta. The cases below add one at a time, and each fails
                // at the next one missing.
                vqc_AdvancedRelator().fromString(
                    ( "vqc_AdvancedRelator 1.00 { apply internal delta = true data = " + dataA + " }" ).c_str() );
            } );
    };
    const std::string weights = "ebs_ObjectSet id = 0 ebs_FloatArr size = 1 ( 1 ) ";
    EXPECT_THAT( dataRefusal( "NULL" ), HasSubstr( "dataE must be ebs_ObjectSet" ) );
    EXPECT_THAT( dataRefusal( "ebs_ObjectSet end_of_list" ), HasSubstr( "weight array missing" ) );
    EXPECT_THAT( dataRefusal( weights + "end_of_list" ), HasSubstr( "quantum exponent missing" ) );
    EXPECT_THAT( dataRefusal( weights + "id = 1 ebs_IntObj 4 end_of_list" ), HasSubstr( "delta term missing" ) );
    // An entry of the wrong type is refused too, though its value would fit.
    EXPECT_THAT( dataRefusal( weights + "id = 1 ebs_FloatObj 4 end_of_list" ), HasSubstr( "ebs_IntObj" ) );
}

TEST_F( vqc_RelatorTest, SurvivesDamagedTemplates )
{
    // 168 values are 21 words, 32 with the header. That makes 128 bytes, the least that
    // isConsistent() takes for a size.
    Training training{ ones( 168 ) };
    training.logisticMap = "true";
    const vqc_Relator plain = training.relator();
    const vqc_AdvancedRelator advanced = training.advancedRelator();
    const vqc_Cue cue = cueOf( noise( 168, 1 ) );
    const auto attack = []( const evc_Relator& relatorA, const evc_Cue& cueA )
    {
        const Words sound = exported( cueA );
        const auto readDamaged = [&]( const Words& wordsA )
        {
            std::string text;
            float found = 0;
            // An error is a good answer to a damaged template, and found then keeps what it had.
            // Any result must lie in 0 to 1 for each direction, which the logistic map ensures;
            // one that is no number would fail the test below.
            ert_attempt( [&] { found = sim( relatorA, wordsA, sound ); }, text );
            ert_attempt( [&] { found += sim( relatorA, sound, wordsA ); }, text );
            EXPECT_TRUE( found >= 0 && found <= 2 );
            ert_attempt(
                [&]
                {
                    // Imports into a copy, so that the cue stays whole for the next damaged
                    // template. If the import accepts the words, the cue must also bear being
                    // exported again.
                    ebs_ObjectRef copy( cueA );
                    copy.object<evc_Cue>().importArr( wordsA.data(), int32( wordsA.size() ) );
                    exported( copy.object<evc_Cue>() );
                },
                text );
            Words words = wordsA;
            if( words.size() > 0 )
                relatorA.repair( words.data(), int32( words.size() ) * 4 );
            // The calls below get no size and go by the header, so they need at least the whole
            // template behind the pointer.
            if( words.size() < sound.size() )
                return;
            words = wordsA;
            if( ebs_as<vqc_AdvancedRelator>( &relatorA ) )
                relatorA.repair( words.data() );
            // 8192 words are 32768 bytes, the largest size that isConsistent() believes, so it
            // cannot read behind the end.
            words.resize( 8192 ); // what the first word may tell
            relatorA.isConsistent( words.data(), nullptr );
        };
        evc_testing::eachDamaged( sound, readDamaged );
    };
    attack( plain, cue );
    attack( advanced, vqc_AdvancedCue( cue ) );
}
