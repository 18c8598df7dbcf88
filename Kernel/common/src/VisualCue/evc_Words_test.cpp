#include "evc_lib.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using evc_WordsTest = Library<evc_initLib>;

// A template of that many words whose checksum holds.
static Words sound( uint32 sizeA )
{
    Words words( sizeA );
    words[0] = sizeA * 4;
    words[1] = evc_sumWord( words.data(), int32( sizeA ) );
    return words;
}

TEST_F( evc_WordsTest, AreCheckedByTheirSum )
{
    EXPECT_FALSE( evc_checkTemplate( nullptr ) );
    for( const uint32 size : { 0u, 3u, 262144u, ~0u } ) // in bytes; the last two are not even looked at
        EXPECT_FALSE( evc_checkTemplate( &size ) ) << size;

    const evc_Relator relator;
    const auto finding = [&]( const uint32* wordsA )
    {
        ebs_String report = "fine";
        EXPECT_EQ( relator.isConsistent( wordsA, nullptr ), relator.isConsistent( wordsA, &report ) );
        return std::string( report.text() );
    };
    Words small = sound( 100 ), large = sound( 128 );
    EXPECT_EQ( relator.repair( small.data() ), 0 );
    EXPECT_EQ( finding( small.data() ), "Suspect corruption: Template header contains incorrect size value.\n" );
    EXPECT_EQ( finding( large.data() ), "fine" );
    EXPECT_EQ( finding( nullptr ), "Template pointer is NULL\n" );
    EXPECT_EQ( relator.repair( large.data(), 511 ), 10 ) << "the end is missing";
    large[50] = 1;
    const Words damaged = large;
    EXPECT_EQ( relator.repair( large.data() ), 10 );
    EXPECT_EQ( large, damaged );
    EXPECT_EQ( finding( large.data() ), "Suspect corruption: Checksum test failed\n" );
}

TEST_F( evc_WordsTest, OfAnArrayAreAsGoodAsTheBest )
{
    const evc_CompactCue face = compactCue( { 0.6f, 0.8f } ), same = compactCue( { 0.8f, 0.6f } ),
                         other = compactCue( { -0.6f, 0.8f } );
    const evc_CueArr none, others = arrOfCues( { &other, &same } ), nested = arrOfCues( { &none, &others } );
    const float best = sim( evc_Relator(), exported( face ), exported( same ) );
    EXPECT_GT( best, 0.9f );
    EXPECT_EQ( best, evc_sim( exported( face ).data(), exported( same ).data() ) );
    EXPECT_LT( sim( evc_Relator(), exported( face ), exported( other ) ), best );
    for( const evc_CueArr* arr : { &others, &nested } )
    {
        EXPECT_EQ( sim( evc_Relator(), exported( face ), exported( *arr ) ), best );
        EXPECT_EQ( sim( evc_Relator(), exported( *arr ), exported( face ) ), best );
    }
    EXPECT_EQ( sim( evc_Relator(), exported( face ), exported( none ) ), 0 );

    EXPECT_TRUE( evc_checkTemplate( exported( nested ).data() ) );
    Words foreign = sound( 11 );
    for( const evc_Cue* cue : { static_cast<const evc_Cue*>( &face ), static_cast<const evc_Cue*>( &none ) } )
        EXPECT_THAT( raised( [&] { sim( evc_Relator(), foreign, exported( *cue ) ); } ),
                     HasSubstr( "unsupported format" ) );
}

TEST_F( evc_WordsTest, MayBeDamaged )
{
    const evc_CompactCue face = compactCue( { 0.6f, 0.8f, 0.1f } ), same = compactCue( { 0.8f, 0.6f, 0.1f }, 5 );
    const evc_CueArr faces = arrOfCues( { &face, &same } ), nested = arrOfCues( { &faces, &same } );
    const evc_Relator plain;
    const evc_CompactCueRelator compact;
    for( const evc_Cue* cue : std::initializer_list<const evc_Cue*>{ &face, &faces, &nested } )
    {
        const Words good = exported( *cue );
        const auto readDamaged = [&]( const Words& wordsA )
        {
            const auto attempt = [&]( const auto& workA )
            {
                float sim = 0;
                std::string text;
                const bool isRead = ert_attempt( [&] { sim = workA(); }, text );
                EXPECT_TRUE( !isRead || wordsA.size() == good.size() );
                EXPECT_TRUE( sim >= 0 && sim <= 1 );
            };
            for( const evc_Relator* relator : std::initializer_list<const evc_Relator*>{ &plain, &compact } )
            {
                attempt( [&] { return sim( *relator, wordsA, good ); } );
                attempt( [&] { return sim( *relator, good, wordsA ); } );
            }
            const auto import = [&]
            {
                ebs_ObjectRef copy( *cue );
                copy.object<evc_Cue>().importArr( wordsA.data(), int32( wordsA.size() ) );
                exported( copy.object<evc_Cue>() );
                return 0.0f;
            };
            attempt( import );
        };
        eachDamaged( good, readDamaged );
    }
}
