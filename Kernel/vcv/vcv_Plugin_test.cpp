#include "ebs_ByteArr.h"
#include "ebs_ScalarObj.h"
#include "egp_testing.h"
#include "eim_testing.h"
#include "eim_UVByteImage.h"
#include "evc_testing.h"
#include "vcv_ConverterPluginModule.h"
#include "vcv_RelatorPluginRelator.h"
#include "vcv_testing.h"

#include <numeric>

using namespace ebs_testing;
using evc_testing::eachDamaged;
using evc_testing::exported;
using evc_testing::Words;
using testing::HasSubstr;

namespace
{

// A host that makes a template of the width of each picture.
struct Host
{
    std::vector<int32> widths;
    bool sawColors = false;
    size_t next = 0;

    static void process( void* contextA, const epi_CommonDCR& faceA )
    {
        auto& host = *static_cast<Host*>( contextA );
        host.widths.push_back( faceA.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).width() );
        host.sawColors = faceA.contains( epi_MAIN_UV_IMAGE );
    }
    static float cue( void* contextA, int32& templateIdA, ebs_ByteArr& bodyA )
    {
        auto& host = *static_cast<Host*>( contextA );
        templateIdA = 5;
        bodyA = arrOf<ebs_ByteArr>( { uint8( host.widths[host.next++] ) } );
        return 0.75f;
    }
    static float sim( void*, uint32 templateIdA, const void* body1A, int32 size1A, const void* body2A, int32 size2A )
    {
        const auto sum = []( const void* bodyA, int32 sizeA )
        {
            const auto* const bytes = static_cast<const uint8*>( bodyA );
            return std::accumulate( bytes, bytes + sizeA, 0.0f );
        };
        return float( templateIdA ) + sum( body1A, size1A ) / sum( body2A, size2A );
    }
};

class vcv_PluginTest : public Library<exb_initLib>
{
protected:
    static ebs_ByteArr bytes( int32 sizeA )
    {
        ebs_ByteArr arr;
        arr.size( sizeA );
        std::iota( arr.begin(), arr.end(), uint8( 1 ) );
        return arr;
    }
    static vcv_ConverterPluginModule converter( const char* fieldsA )
    {
        vcv_ConverterPluginModule module;
        module.fromString( ebs_String( "vcv_ConverterPluginModule epi_Module version = 2.01 module id = 0 process "
                                       "approved only = 1 1.00 { %s }",
                                       fieldsA ) );
        return module;
    }
    vcv_RelatorPluginRelator relator( const char* fieldsA )
    {
        vcv_RelatorPluginRelator relator;
        relator.fromString( ebs_String( "vcv_RelatorPluginRelator 1.00 { %s }", fieldsA ) );
        relator.setHost( { &host, &Host::sim, nullptr } );
        return relator;
    }
    static Words templateOf( int32 idA, int32 sizeA, bool isCompactA = false )
    {
        return exported( converter( isCompactA ? "compact header = true" : "" ).createCue( idA, bytes( sizeA ) ) );
    }

    Host host;
};

} // namespace

TEST_F( vcv_PluginTest, PacksTemplates )
{
    const Words words = templateOf( 5, 10 );
    EXPECT_EQ( words, Words( { 32, 0x42E008, 5, 10, words[4], 0x04030201, 0x08070605, 0x0A09 } ) );
    EXPECT_EQ( std::accumulate( words.begin(), words.end(), 0u ), ~0u );
    const Words compact = templateOf( 5, 8, true );
    EXPECT_EQ( compact, Words( { 20, 5, ~( 20 + 5 + 0x04030201u + 0x08070605u ), 0x04030201, 0x08070605 } ) );
    EXPECT_THAT( raised( [] { templateOf( 5, 10, true ); } ),
                 HasSubstr( "the template body size (currently 10 bytes) must be a multiple of 4 bytes." ) );
}

TEST_F( vcv_PluginTest, HandsFacesToTheHostAndTemplatesBack )
{
    epi_CommonDCR carrier;
    carrier.set( epi_MAIN_BYTE_IMAGE, eim_testing::picture( 40, 30 ) );
    carrier.set<eim_UVByteImage>( epi_MAIN_UV_IMAGE ).size( 40, 30 );
    carrier.set( epi_MAIN_SPATIAL_GRAPH, egp_testing::graphAt( { { 10, 20, 0 } } ) );
    carrier.setApproved( true );
    vcv_ConverterPluginModule module = converter( "" ),
                              trafo = converter( "image trafo ref = vde_DownscaleImageTrafo 1.00 { factor = 2 }" );
    EXPECT_THAT( raised( [&] { carrier >> module; } ), HasSubstr( "no connection to a parent" ) );
    EXPECT_THAT( raised( [&] { module.output(); } ), HasSubstr( "cue callback not set" ) );

    const vcv_ConverterHost connection = { &host, &Host::process, &Host::cue };
    trafo.setHost( connection );
    carrier >> trafo;
    EXPECT_EQ( host.widths, std::vector<int32>( { 20 } ) );
    EXPECT_FALSE( host.sawColors ) << "they do not fit the smaller picture";
    host = {};

    module.setHost( connection );
    carrier >> module;
    EXPECT_TRUE( host.sawColors );
    carrier.set( epi_MAIN_BYTE_IMAGE, eim_testing::picture( 20, 30 ) );
    carrier >> module;
    epi_CommonDCR() >> module; // not approved: the host doesn't see it
    for( const int32 width : { 40, 20 } )
    {
        const epi_CommonDCR result = module.output();
        EXPECT_TRUE( result.isApproved() );
        EXPECT_EQ( exported( result.record<vcv_SdkCue>( epi_MAIN_VISUAL_CUE ) )[5], uint32( width ) );
        EXPECT_EQ( result.record<ebs_FloatObj>( epi_CONFIDENCE ).value(), 0.75f );
        EXPECT_EQ( result.contains( epi_MAIN_BYTE_IMAGE ), width == 20 ) << "the records of the last one are there";
    }
    const epi_CommonDCR none = module.output();
    EXPECT_FALSE( none.isApproved() );
    EXPECT_EQ( none.records().size(), 0 );
    EXPECT_FALSE( carrier.contains( epi_MAIN_VISUAL_CUE ) );
}

TEST_F( vcv_PluginTest, ComparesTemplates )
{
    const Words cue = templateOf( 0x10005, 2 ), compact = templateOf( 0x10005, 8, true );
    const struct
    {
        const char* fields;
        Words words1, words2;
        const char* message; // or the similarity
    } rows[] = {
        { "", cue, templateOf( 0x10005, 3 ), "65541.5" },
        { "sim map ref = exb_Half", cue, cue, "32771" },
        { "", cue, templateOf( 0x10006, 2 ), "Cues are not comparable. Cue IDs differ (65541 vs. 65542)" },
        { "id mask = 0xFFFF0000", cue, templateOf( 0x10006, 2 ), "65542" },
        { "id mask = 0xFFFF0000", cue, templateOf( 6, 2 ), "Cue IDs differ" },
        { "", compact, compact, "class id mismatch" },
        { "compact header = true", compact, compact, "65542" },
        { "compact header = true", cue, cue, "Template id (4382728) appears to be incorrect." },
        { "", { 16, 0x42E008, 5, 0 }, cue, "Incorrect cue formet" },
        { "", cue, { 24, 0x42E008, 5, 0, 0 }, "Corrupt cue data (size mismatch)" },
        { "", cue, { 20, 0x42E008, 0x10005, ~0u, 0 }, "cue 2 body size exceeds allocated size" },
    };
    for( const auto& row : rows )
    {
        float sim = 0;
        const std::string text =
            raised( [&] { sim = evc_testing::sim( relator( row.fields ), row.words1, row.words2 ); } );
        EXPECT_THAT( text == "nothing" ? std::to_string( sim ) : text, HasSubstr( row.message ) ) << row.fields;
    }
}

TEST_F( vcv_PluginTest, SurvivesDamagedTemplates )
{
    for( const bool isCompact : { false, true } )
    {
        const vcv_RelatorPluginRelator relator = this->relator( isCompact ? "compact header = true" : "" );
        const Words good = templateOf( 5, 8, isCompact );
        eachDamaged( good,
                     [&]( const Words& badA )
                     {
                         raised( [&] { evc_testing::sim( relator, good, badA ); } );
                         vcv_SdkCue cue;
                         cue.importArr( badA.data(), int32( badA.size() ) );
                         cue.formatId();
                         exported( cue );
                     } );
    }
}

TEST_F( vcv_PluginTest, GetsItsHostFromAParent )
{
    vcv_RelatorPluginRelator child;
    EXPECT_TRUE( child.needsParent() );
    EXPECT_THAT( raised( [&] { child.query( nullptr, nullptr ); } ), HasSubstr( "no connection to a parent" ) );
    EXPECT_THAT( raised( [&] { child.setParent( nullptr ); } ), HasSubstr( "objectPtrA == NULL" ) );
    const evc_Relator other;
    EXPECT_THAT( raised( [&] { child.setParent( &other ); } ), HasSubstr( "object is 'evc_Relator' but must be" ) );
    const vcv_RelatorPluginRelator parent = relator( "" );
    child.setParent( &parent );
    EXPECT_FALSE( child.needsParent() );
    const vcv_SdkCue cue = converter( "" ).createCue( 1, bytes( 4 ) );
    EXPECT_EQ( child.sim( cue, cue ), 2 );
    EXPECT_THAT( raised( [&] { child.query( nullptr, nullptr ); } ), HasSubstr( "no connection to a parent" ) );
}
