#include "vqc_Words.h"

#include "vqc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using evc_testing::Words;
using testing::HasSubstr;

static Words guarded()
{
    Words words( 43 );
    for( size_t i = 0; i < words.size(); ++i )
        words[i] = i == 4 || i == 5 ? 0 : uint32( i * i * 2654435761u );
    vqc_checksumSetup( words.data(), 43, 2 );
    vqc_hammingSetup( words.data(), 43, 4, 5 );
    return words;
}
static int32 repaired( Words& wordsA )
{
    const int32 found = vqc_hammingCheck( wordsA.data(), 43, 4, 5 );
    EXPECT_EQ( vqc_hammingRepair( wordsA.data(), 43, 4, 5 ), found );
    return found;
}

TEST( vqc_WordsTest, MendAnyBitThatFlipped )
{
    const Words sound = guarded();
    EXPECT_EQ( vqc_wordSum( sound.data(), 43 ), ~0u );
    for( size_t i = 0; i < sound.size(); ++i )
        for( uint32 bit = 0; bit < 32; ++bit )
        {
            const bool isCode = i == 4 || i == 5; // the other copy of which is sound
            Words words = sound;
            words[i] ^= 1u << bit;
            if( i == 5 && vqc_wordParity( -words[i] ) == 0 ) // then both copies look sound
                continue;
            EXPECT_EQ( repaired( words ), isCode ? vqc_SOUND : vqc_ONE_BIT ) << i << " " << bit;
            EXPECT_EQ( words, sound ) << i << " " << bit;
        }
}

TEST( vqc_WordsTest, TellOfDamageThatCannotBeMended )
{
    const struct
    {
        std::pair<size_t, uint32> change1, change2;
        int32 result;
    } rows[] = { { { 7, 1 }, { 8, 1 }, vqc_DAMAGED },
                 { { 7, 1 }, { 7, 2 }, vqc_DAMAGED },
                 { { 4, 3 }, { 0, 0 }, vqc_DAMAGED },
                 { { 7, 1 }, { 7, 1 }, vqc_SOUND } };
    for( const auto& row : rows )
    {
        Words words = guarded();
        words[row.change1.first] ^= row.change1.second;
        words[row.change2.first] ^= row.change2.second;
        const Words damaged = words;
        EXPECT_EQ( repaired( words ), row.result );
        EXPECT_EQ( words, damaged );
    }
    Words words = guarded();
    EXPECT_EQ( vqc_hammingCheck( words.data(), 43, 4, 43 ), vqc_OUT_OF_RANGE );
    EXPECT_EQ( vqc_hammingRepair( words.data(), 43, -1, 5 ), vqc_OUT_OF_RANGE );
    for( const size_t i : { 32, 16, 8 } ) // looks like a bit of word 56
        words[i] ^= 1;
    EXPECT_EQ( repaired( words ), vqc_OUT_OF_RANGE );
}

TEST( vqc_WordsTest, RefuseIndexesAndSizesOutOfRange )
{
    EXPECT_EQ( vqc_hammingParity( nullptr, 0, 0, 0 ), 0u );
    EXPECT_THAT( raised( [] { vqc_hammingParity( nullptr, 1 << 25, 0, 1 ); } ),
                 HasSubstr( "Array size (33554432) too large for encoding" ) );
    Words words( 3 );
    EXPECT_THAT( raised( [&] { vqc_checksumSetup( words.data(), 3, 3 ); } ),
                 HasSubstr( "idxA (3) out of range [0, 2].\n" ) );
    EXPECT_THAT( raised( [&] { vqc_hammingSetup( words.data(), 3, -1, 3 ); } ),
                 HasSubstr( "posIdxA (-1) out of range [0, 2].\n" ) );
    EXPECT_THAT( raised( [&] { vqc_hammingSetup( words.data(), 3, 0, 3 ); } ),
                 HasSubstr( "negIdxA (3) out of range [0, 2].\n" ) );
}
