#include "evc_lib.h"
#include "evc_testing.h"

#include <cmath>
#include <gmock/gmock.h>
#include <random>

using namespace ebs_testing;
using namespace evc_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using evc_CompactCueTest = Library<evc_initLib>;

static evc_FloatCue wave( int32 sizeA, float stepA )
{
    evc_FloatCue cue;
    for( int32 i = 0; i < sizeA; ++i )
        cue.floatVec.append( std::sin( float( i ) * stepA ) );
    cue.floatVec.normalize();
    return cue;
}

static float sim( const Words& words1A, const Words& words2A, evc_SimMapType typeA = evc_SM_STD_FERMI_SIM )
{
    return evc_CompactCue::sim( words1A.data(), int32( words1A.size() ), words2A.data(), int32( words2A.size() ),
                                typeA );
}

TEST_F( evc_CompactCueTest, BecomesATemplate )
{
    evc_FloatCue cue = floatCue( { 1, -0.5f, 0.25f } );
    cue.formatId( 7 );
    cue.fermi = { -0.25f, 4.5f };
    const Words words = exported( compactCue( cue, 8 ) );
    constexpr uint32 invNorm = 132104; // 2^32 / ( 127 * 256 )
    const uint32 sum = 44 + 0x15010 + 7 - 0x4000 + 0x48000 + invNorm + 3 + 8 + 0x0020c07f;
    EXPECT_THAT( words, ElementsAre( 44, 0x15010, 0, 7, uint32( -0x4000 ), 0x48000, invNorm, 3, 8, ~sum, 0x0020c07f ) );

    EXPECT_THAT( exported( compactCue( { 1, -1 }, 16 ) ), testing::SizeIs( 12 ) );
    EXPECT_EQ( exported( evc_CompactCue() ).size(), 11u );
    EXPECT_THAT( raised(
                     [&]
                     {
                         Words small( 10 );
                         compactCue( cue, 8 ).exportArr( small.data(), 10 );
                     } ),
                 HasSubstr( "buffer too small" ) );

    // The largest numbers stand for what does not fit.
    cue.floatVec = arrOf<ets_FloatVec>( { 1e9f } );
    cue.fermi.factor = 1e9f;
    const Words large = exported( compactCue( cue, 8 ) );
    EXPECT_EQ( large[5], 0x7fffffffu );
    EXPECT_EQ( large[6], 0xffffffffu );
}

TEST_F( evc_CompactCueTest, ComesBackFromItsTemplate )
{
    for( const int32 size : { 1, 2, 3, 16 } )
        for( const int32 bits : { 2, 5, 8, 16 } )
        {
            const Words words = exported( compactCue( wave( size, 0.7f ), bits ) );
            evc_CompactCue cue;
            EXPECT_EQ( cue.importArr( words.data(), int32( words.size() ) ), int32( words.size() ) );
            EXPECT_EQ( exported( cue ), words );
            evc_CompactCue stored;
            read( stored, written( cue, esm_IO_BINARY ) );
            EXPECT_EQ( exported( stored ), words );
        }

    const auto refusal = []( size_t indexA, uint32 valueA, bool sumsUpA = true )
    {
        Words words = exported( compactCue( { 1, 2, 3 } ) );
        words[9] -= sumsUpA ? valueA - words[indexA] : 0;
        words[indexA] = valueA;
        return raised( [&] { evc_CompactCue().importArr( words.data(), int32( words.size() ) ); } );
    };
    EXPECT_THAT( refusal( 0, 48 ), HasSubstr( ":\nCorrupt data" ) );
    EXPECT_THAT( refusal( 9, 0, false ), HasSubstr( ":\nChecksum error" ) );
    EXPECT_THAT( refusal( 1, 0x15007 ), HasSubstr( ":\nFormat Error (Different object associated)" ) );
    EXPECT_THAT( refusal( 2, 1 ), HasSubstr( ":\nFormat Error (Unsupported export format number)" ) );
    EXPECT_THAT( refusal( 7, 40 ), HasSubstr( ":\nCorrupt data" ) );
    EXPECT_THAT( refusal( 8, 0 ), HasSubstr( ":\nCorrupt data" ) );
}

TEST_F( evc_CompactCueTest, RefusesCodesThatAreIncomplete )
{
    const auto refusal = []( int32 sizeA, int32 bitsA, const char* dataA )
    {
        evc_CompactCue cue;
        const ebs_String text( "evc_CompactCue 1.02 format id = 0 fermi center = 0 fermi factor = 20 size = %i bits = "
                               "%i inv norm = 1 data arr = ebs_ShortArr size = %s",
                               sizeA, bitsA, dataA );
        return raised( [&] { read( cue, text.text() ); } );
    };
    EXPECT_EQ( refusal( 0, 8, "0 ()" ), "nothing" );
    EXPECT_EQ( refusal( 3, 8, "2 ( 1, 2 )" ), "nothing" );
    EXPECT_EQ( refusal( 2, 8, "2 ( 1, 2 )" ), "nothing" );
    EXPECT_THAT( refusal( 3, 8, "3 ( 1, 2, 3 )" ), HasSubstr( "incomplete" ) );
    EXPECT_THAT( refusal( 3, 8, "1 ( 1 )" ), HasSubstr( "incomplete" ) );
    EXPECT_THAT( refusal( 1, 17, "2 ( 1, 2 )" ), HasSubstr( "2 to 16 bits" ) );
    EXPECT_THAT( refusal( -1, 8, "0 ()" ), HasSubstr( "4096 codes" ) );
}

TEST_F( evc_CompactCueTest, ApproximatesTheProductOfTheVectors )
{
    const evc_FloatCue first = wave( 300, 0.7f ), second = wave( 300, 0.72f );
    double product = 0;
    for( int32 i = 0; i < 300; ++i )
        product += double( first.floatVec[i] ) * second.floatVec[i];
    for( const int32 bits : { 6, 8, 12, 16 } )
    {
        const evc_CompactCue cue1 = compactCue( first, bits ), cue2 = compactCue( second, 8 );
        EXPECT_NEAR( cue1.rawSim( cue2 ), product, 0.02 ) << bits;
        EXPECT_NEAR( cue1.rawSim( cue1 ), 1, 0.02 ) << bits;
        EXPECT_NEAR( cue1.sim( cue2 ), fastFermi( 20 * cue1.rawSim( cue2 ) ), 1e-6 ) << bits;
        EXPECT_NEAR( sim( exported( cue1 ), exported( cue2 ) ), cue1.sim( cue2 ), 1e-4 ) << bits;
    }

    // Halves are rounded up, and the widths may differ.
    const uint16 ones[] = { 0x0101, 0 }, wide[] = { 8, uint16( -8 ), 0 };
    EXPECT_EQ( evc_CompactCue::rawCorrl( ones, 2, 8, wide, 2, 16 ), 1 );
    EXPECT_THAT( raised( [&] { evc_CompactCue::rawCorrl( ones, 2, 8, wide, 1, 16 ); } ),
                 HasSubstr( "different sizes" ) );
    EXPECT_THAT( raised( [] { compactCue( { 1 }, 17 ); } ), HasSubstr( "not supported" ) );
    EXPECT_THAT( raised( [] { compactCue( wave( 4097, 1 ), 8 ); } ), HasSubstr( "cueA is too large" ) );
    EXPECT_EQ( compactCue( { 0, 0 } ).rawSim( compactCue( { 1, 2 } ) ), 0 );
}

// A bit at a time.
static int32 codeAt( const std::vector<uint16>& wordsA, int32 indexA, int32 bitsA )
{
    uint32 code = 0;
    for( int32 i = 0; i < bitsA; ++i )
    {
        const int32 position = indexA * bitsA + i;
        code |= uint32( wordsA[size_t( position / 16 )] >> position % 16 & 1 ) << ( 16 - bitsA + i );
    }
    return int16( code );
}

TEST_F( evc_CompactCueTest, RoundsEachProductOfCodesOfAnyWidth )
{
    std::minstd_rand random;
    const auto words = [&]( int32 sizeA, int32 bitsA )
    {
        std::vector<uint16> words( size_t( sizeA * bitsA / 16 + 1 ) );
        std::generate( words.begin(), words.end(), [&] { return uint16( random() >> 8 ); } );
        return words;
    };
    for( const int32 size : { 1, 16, 47, 1100, 4096 } )
        for( int32 bits = 2; bits <= 16; ++bits )
            for( const int32 otherBits : { bits, 18 - bits } )
            {
                const std::vector<uint16> codes = words( size, bits ), others = words( size, otherBits );
                int32 sum = 0;
                for( int32 i = 0; i < size; ++i )
                    sum += ( codeAt( codes, i, bits ) * codeAt( others, i, otherBits ) + 2048 ) >> 12;
                EXPECT_EQ( evc_CompactCue::rawCorrl( codes.data(), uint32( size ), uint32( bits ), others.data(),
                                                     uint32( size ), uint32( otherBits ) ),
                           sum )
                    << size << " codes of " << bits << " and " << otherBits << " bits";
            }
}

TEST_F( evc_CompactCueTest, MapsProductsToSimilarities )
{
    evc_FloatCue cue = floatCue( { 1, 0.5f } );
    cue.fermi = { 1, 2 };
    const evc_CompactCue first = compactCue( cue, 16 );
    cue.fermi = { 0.5f, 4 };
    const evc_CompactCue second = compactCue( cue, 16 );
    const float fermi = fastFermi( ( 1.25f - 0.75f ) * 3 );
    const struct
    {
        int32 type;
        float sim;
    } rows[] = { { evc_SM_RAW_SIM, 1 },
                 { evc_SM_STD_FERMI_SIM, fermi },
                 { evc_SM_SOFT_FERMI_SIM, 0.05f + 0.05f * 1.25f + 0.9f * fermi },
                 { 7, 0 } };
    for( const auto& row : rows )
    {
        EXPECT_NEAR( first.sim( second, evc_SimMapType( row.type ) ), row.sim, 1e-4 ) << row.type;
        EXPECT_NEAR( sim( exported( first ), exported( second ), evc_SimMapType( row.type ) ), row.sim, 1e-4 );
    }

    evc_CompactCueRelator relator;
    read( relator, "evc_CompactCueRelator 1.00 sim map = evc_SM_RAW_SIM" );
    EXPECT_EQ( relator.sim( first, second ), 1 );
    EXPECT_EQ( relator.evc_Relator::sim( exported( first ).data(), exported( second ).data() ), 1 );

    cue.fermi.factor = NAN;
    EXPECT_LT( compactCue( cue, 8 ).sim( first ), 1e-4 ) << "no number is no match";
    cue.formatId( 5 );
    EXPECT_THAT( raised( [&] { first.sim( compactCue( cue, 8 ) ); } ), HasSubstr( "Cues have incompatible formats" ) );
    EXPECT_THAT( raised( [&] { sim( exported( first ), exported( compactCue( cue, 8 ) ) ); } ),
                 HasSubstr( "Cues are not comparable" ) );
    EXPECT_THAT( raised( [&] { relator.sim( cue, first ); } ), HasSubstr( "cannot compare with evc_FloatCue" ) );
}
