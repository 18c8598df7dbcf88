#include "vqc_Cue.h"

#include "vqc_testing.h"
#include "vqc_Words.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vqc_testing;
using evc_testing::exported;
using evc_testing::Words;
using testing::ElementsAre;
using testing::HasSubstr;

using vqc_CueTest = Library<vqc_initLib>;

static vqc_Cue sample()
{
    vqc_Cue cue = cueOf( { 1, 2, 3, 4, 5, 6, 7, 8, 9 } );
    cue.formatId( 7 );
    cue.invNorm( 0.5f );
    cue.imageStamp( 1234 );
    return cue;
}

TEST_F( vqc_CueTest, BecomesATemplateAndComesBack )
{
    const uint32 header[] = { 52, 0x423002, 0, 7, 9, 4, 8, 0x3f000000, 1234, 2 };
    const uint32 data[] = { 0x87654321, 9 };
    uint32 sum = data[0] + data[1];
    for( const uint32 word : header )
        sum += word;
    Words words( std::begin( header ), std::end( header ) );
    words.insert( words.end(), { ~sum, data[0], data[1] } );
    EXPECT_EQ( exported( sample() ), words );
    vqc_Cue cue;
    EXPECT_EQ( cue.importArr( words.data(), 20 ), 13 );
    EXPECT_EQ( written( cue ), written( sample() ) );

    const Words empty = exported( vqc_Cue() );
    EXPECT_EQ( empty.size(), 11u );
    EXPECT_EQ( cue.importArr( empty.data(), 11 ), 11 );
    EXPECT_EQ( written( cue ), written( vqc_Cue() ) );
    EXPECT_THAT( raised( [&] { sample().exportArr( words.data(), 12 ); } ),
                 HasSubstr( "cue-memory allocated\n52 bytes required\n48 bytes allocated\n" ) );
}

TEST_F( vqc_CueTest, RefusesDamagedTemplates )
{
    const struct
    {
        size_t index;
        uint32 value;
        bool sumsUp;
        const char* message;
    } rows[] = { { 0, 56, true, "Corrupt data" },
                 { 0, 16, true, "Checksum error" },
                 { 1, 0x423010, false, "Checksum error" },
                 { 1, 0x423010, true, "Format Error (Different object associated)" },
                 { 2, 1, true, "Format Error (Unsupported export format number)" },
                 { 4, 17, true, "Corrupt data" },
                 { 5, 0, true, "Corrupt data" },
                 { 6, 0, true, "Corrupt data" },
                 { 9, 1000, true, "Corrupt data" } };
    for( const auto& row : rows )
    {
        Words words = exported( sample() );
        words[10] -= row.sumsUp ? row.value - words[row.index] : 0;
        words[row.index] = row.value;
        EXPECT_THAT( raised( [&] { vqc_Cue().importArr( words.data(), 13 ); } ), HasSubstr( row.message ) )
            << row.index;
    }
    Words brief = { 16, vqc_Cue::record().id(), 0, 0 }; // in order as far as it goes
    brief[3] = evc_sumWord( brief.data(), 4 );
    EXPECT_THAT( raised( [&] { vqc_Cue().importArr( brief.data(), 4 ); } ), HasSubstr( "Corrupt data" ) );
    EXPECT_THAT( raised(
                     []
                     {
                         vqc_Cue().fromString( "vqc_Cue 1.00 size = 9 bits = 4 pack size = 8 data = ebs_IntArr size = "
                                               "1 ( 1 ) format id = 0 inv norm = 1 image stamp = 0" );
                     } ),
                 HasSubstr( "do not hold so many values" ) );
}

TEST_F( vqc_CueTest, BecomesAdvanced )
{
    vqc_Cue plain = cueOf( noise( 256, 1 ) );
    plain.formatId( 7 );
    plain.invNorm( 0.5f );
    vqc_AdvancedCue cue( plain );
    const Words words = exported( cue );
    EXPECT_THAT( Words( words.begin() + 6, words.begin() + 11 ),
                 ElementsAre( uint32( -268435456 ), 256, 0x3f000000, 0, 0 ) );
    EXPECT_THAT( words, testing::SizeIs( 43 ) );
    EXPECT_THAT( Words( words.begin(), words.begin() + 2 ), ElementsAre( 172, 0x423010 ) );
    EXPECT_EQ( ( evc_Words{ words.data(), 43 }.sum() ), ~0u );
    EXPECT_EQ( cue.formatId(), 7 );
    EXPECT_EQ( cue.score(), -1 );

    cue.score( 0.5f );
    EXPECT_EQ( cue.score(), 0.5f );
    EXPECT_EQ( exported( cue )[6], 134217728u );
    EXPECT_THAT( raised( [&] { cue.checkConsistency(); } ), HasSubstr( "parity error" ) );
    cue.finalize();
    vqc_AdvancedCue copy;
    EXPECT_EQ( copy.importArr( exported( cue ).data(), 43 ), 43 );
    EXPECT_EQ( exported( copy ), exported( cue ) );

    EXPECT_THAT( raised(
                     [] {
                         vqc_AdvancedCue( cueOf( { 1, 2 }, 2 ) );
                     } ),
                 HasSubstr( "cueL.bits() == 2, 4 expected" ) );
    EXPECT_THAT( raised( [] { vqc_AdvancedCue( cueOf( noise( 100, 1 ) ) ); } ),
                 HasSubstr( "cueSizeA (100) must be mutiple of 8" ) );
}

TEST_F( vqc_CueTest, MayBeAdvancedAndEmpty )
{
    vqc_AdvancedCue cue;
    EXPECT_EQ( cue.exportSize(), 0 );
    EXPECT_EQ( cue.formatId(), -1 );
    EXPECT_EQ( cue.score(), -1 );
    EXPECT_THAT( raised( [&] { cue.score( 1 ); } ), HasSubstr( "cue is empty" ) );
    EXPECT_THAT( raised( [&] { cue.checkConsistency(); } ), HasSubstr( "cue is empty" ) );
}

TEST_F( vqc_CueTest, TellsWhatIsWrongWithAnAdvancedTemplate )
{
    const Words sound = exported( vqc_AdvancedCue( cueOf( noise( 64, 1 ) ) ) );
    const auto refusal = []( Words wordsA, bool isSealedA )
    {
        if( isSealedA )
            vqc_hammingSetup( wordsA.data(), int32( wordsA.size() ), 4, 5 );
        return raised( [&] { vqc_AdvancedCue().importArr( wordsA.data(), int32( wordsA.size() ) ); } );
    };
    Words words = sound;
    words[12] ^= 1;
    EXPECT_THAT( refusal( words, false ), HasSubstr( "Correctable parity error." ) );
    EXPECT_THAT( refusal( words, true ), HasSubstr( "Checksum error." ) );
    words[13] ^= 1;
    EXPECT_THAT( refusal( words, false ), HasSubstr( "Double parity error." ) );
    words = sound;
    words[7] += 8;
    words[2] -= 8;
    EXPECT_THAT( refusal( words, true ), HasSubstr( "Inconsistent size values." ) );
    words = sound;
    words[0] += 4;
    EXPECT_THAT( refusal( words, false ), HasSubstr( "Corrupt data" ) );
}
