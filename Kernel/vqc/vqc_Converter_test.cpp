#include "vqc_Converter.h"

#include "egp_testing.h"
#include "eim_testing.h"
#include "vcv_ModuleParts.h"
#include "vcv_testing.h"
#include "vfr_Image.h"
#include "vqc_calibratedMasterGraph.h"
#include "vqc_CueCreator.h"
#include "vqc_testing.h"
#include "vqc_Words.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vqc_testing;
using egp_testing::graphAt;
using eim_testing::picture;
using testing::HasSubstr;

static void init()
{
    vqc_initLib();
    exb_initLib();
}

namespace
{

// A face whose feature vector is 3, which becomes 8 values of 3.
class vqc_ConverterTest : public Library<init>
{
protected:
    vqc_ConverterTest()
    {
        carrier.set( epi_MAIN_BYTE_IMAGE, picture( 40, 30 ) );
        egp_SpatialGraph graph = vqc_calibratedMasterGraph();
        graph.scale( 5, {}, graph );
        graph.translate( { 20, 14, 0 } );
        carrier.set( epi_MAIN_SPATIAL_GRAPH, graph );
        carrier.setApproved( true );
    }
    void TearDown() override { exa_Hook::in = nullptr; }

    static std::string quantizer( int32 bitsA = 4 )
    {
        std::string thresholds;
        for( int32 i = 0; i < 8 * ( ( 1 << bitsA ) - 1 ); ++i )
            thresholds += ( i ? ", " : "" ) + std::to_string( i % ( ( 1 << bitsA ) - 1 ) + 1 );
        return "vqc_Quantizer 1.00 vec map = NULL qtm exp = " + std::to_string( bitsA ) +
               " idx arr = ebs_IntArr size = 8 ( 0, 0, 0, 0, 0, 0, 0, 0 ) thr arr = ebs_FloatArr size = " +
               std::to_string( 8 * ( ( 1 << bitsA ) - 1 ) ) + " ( " + thresholds + " )";
    }

    static vqc_Converter converter( const std::string& relatorA = "NULL", int32 modeA = vcv_OFF,
                                    const std::string& creatorA = "exb_Vector value = 3" )
    {
        const std::string base = "epi_Module version = 2.01 module id = 0 process approved only = 1";
        vqc_Converter module;
        module.fromString( ( "vqc_Converter " + base + " 1.02 lm ref = exa_Hook " + base +
                             " feature vector creator ref = " + creatorA + " qtz ref = " + quantizer() +
                             " cue format id = 7 norm relator ref = " + relatorA +
                             " set confidence = true pre cue mode = " + std::to_string( modeA ) +
                             " pre cue creator = " + ( modeA == vcv_OUT ? "exb_PreCueCreator" : "NULL" ) )
                               .c_str() );
        return module;
    }
    epi_CommonDCR run( vqc_Converter moduleA ) const
    {
        epi_CommonDCR result;
        carrier >> moduleA >> result;
        return result;
    }

    epi_CommonDCR carrier;
    const std::string relator = Training{ std::vector<float>( 8, 1.0f ) }.text( "vqc_Relator" );
    const float selfSim = 0.25f * 8 * 81; // 3 is 4.5 below the middle
};

} // namespace

TEST_F( vqc_ConverterTest, MakesACueOfAFace )
{
    const epi_CommonDCR result = run( converter( relator ) );
    const auto& cue = result.record<vqc_Cue>( epi_MAIN_VISUAL_CUE );
    EXPECT_EQ( cue.size(), 8 );
    EXPECT_EQ( cue.data()[0], 0x33333333u );
    EXPECT_EQ( cue.formatId(), 7 );
    EXPECT_EQ( cue.imageStamp(), uint32( vfr_imageStamp( picture( 40, 30 ), 32000 ) ) );
    EXPECT_FLOAT_EQ( cue.invNorm(), 1 / std::sqrt( selfSim ) );
    EXPECT_EQ( result.confidence(), 3 );
    EXPECT_FALSE( carrier.contains( epi_MAIN_VISUAL_CUE ) );

    const std::string deaf = Training{ std::vector<float>( 8, 0.0f ) }.text( "vqc_Relator" );
    for( const std::string& other : { std::string( "NULL" ), deaf } )
        EXPECT_EQ( run( converter( other ) ).record<vqc_Cue>( epi_MAIN_VISUAL_CUE ).invNorm(), 1 );
    EXPECT_THAT( raised( [&] { run( converter( "exb_Half" ) ); } ),
                 HasSubstr( "normRelatorRefE must be NULL or vqc_Relator" ) );
    EXPECT_THAT( raised( [&] { run( converter( "NULL", vcv_OFF, "exb_Half" ) ); } ),
                 HasSubstr( "wrong or missing feature vector creator" ) );
}

TEST_F( vqc_ConverterTest, PutsAFaceAsideAndTakesItOutAgain )
{
    int32 searches = 0;
    exa_Hook::in = [&]( epi_CommonDCR& ) { ++searches; };
    const epi_CommonDCR stored = run( converter( "NULL", vcv_OUT ) );
    EXPECT_EQ( stored.record<exb_PreCue>( epi_PRE_CUE ).id(), 7 );
    EXPECT_EQ( searches, 1 );

    carrier.newRecordSet();
    carrier.set( epi_PRE_CUE, stored.object( epi_PRE_CUE ) );
    const epi_CommonDCR converted = run( converter() );
    EXPECT_EQ( converted.record<vqc_Cue>( epi_MAIN_VISUAL_CUE ).data()[0], 0x33333333u );
    EXPECT_FALSE( converted.contains( epi_PRE_CUE ) );
    EXPECT_EQ( searches, 1 ) << "these landmarks are of its own";
    carrier.change<exb_PreCue>( epi_PRE_CUE ).idE = 8;
    run( converter( "NULL", vcv_IN ) );
    EXPECT_EQ( searches, 2 );
    EXPECT_EQ( run( converter( "NULL", vcv_RESTORE ) ).record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ),
               picture( 40, 30 ) );

    carrier.set( epi_MAIN_BYTE_IMAGE, picture( 40, 30 ) );
    EXPECT_THAT( raised( [&] { run( converter() ); } ), HasSubstr( "no useful information for this module" ) );
    carrier.remove( epi_PRE_CUE );
    EXPECT_THAT( raised( [&] { run( converter( "NULL", vcv_IN ) ); } ), HasSubstr( "pretemplate expected" ) );
}

TEST_F( vqc_ConverterTest, TakesCommands )
{
    vqc_Converter module = converter();
    EXPECT_EQ( *static_cast<const int32*>( module.execute( "get template id", nullptr ) ), 7 );
    EXPECT_THAT( raised( [&] { module.execute( "set pretemplate mode", "RESTOREall" ); } ),
                 HasSubstr( "command = set pretemplate mode\nInvalid argument (restorea), \"in\"|\"out\"|\"off\" "
                            "expected." ) );
    EXPECT_THAT( raised( [&] { module.execute( "set pretemplate mode", nullptr ); } ),
                 HasSubstr( "no function matches command" ) );

    EXPECT_EQ( raised( [&] { module.execute( "set pretemplate mode", "OUT" ); } ), "nothing" );
    ASSERT_THAT( written( module ), HasSubstr( "pre cue mode =               1" ) );
    const epi_CommonDCR stored = run( module );
    EXPECT_STREQ( stored.object( epi_PRE_CUE ).classId().name(), "vpt_SclPreCue" );
    EXPECT_GT( stored.record<evc_PreCue>( epi_PRE_CUE ).width(), 10 );
}

TEST_F( vqc_ConverterTest, KnowsAnAverageFace )
{
    const egp_SpatialGraph graph = vqc_calibratedMasterGraph();
    EXPECT_EQ( graph.nodeCount(), 68 );
    EXPECT_EQ( graph.edgeCount(), 0 );
    EXPECT_EQ( graph.node( 7 ).id, 9 );
    EXPECT_EQ( graph.node( 7 ).position, ets_Float3DVec( -0.000666778f, 0.180059f, -1.26071f ) );
    EXPECT_NEAR( vfr_eyeDistance( graph ), 2, 1e-5 );
}

TEST_F( vqc_ConverterTest, MayBeACreatorOfEitherKindOfCue )
{
    const auto creator = []( const std::string& relatorA, const std::string& cueA, int32 bitsA = 4 )
    {
        return objectOf( "vqc_CueCreator 1.01 fvc = exb_Vector value = 3 qtz = " + quantizer( bitsA ) +
                         " rel = " + relatorA + " cue format id = 7 cue pid = " + cueA );
    };
    const auto create = [&]( const ebs_ObjectRef& creatorA )
    { return creatorA.object<vcv_CueCreator>().create( picture( 40, 30 ), graphAt( {} ), 0.25f ); };

    const ebs_ObjectRef plain = create( creator( relator, "vqc_Cue" ) );
    EXPECT_EQ( written( *plain.get() ), written( run( converter( relator ) ).object( epi_MAIN_VISUAL_CUE ) ) );

    const std::string advancedRelator = Training{ std::vector<float>( 8, 1.0f ) }.text( "vqc_AdvancedRelator" );
    for( const auto& [rel, sim] : { std::pair( advancedRelator, selfSim ), { "NULL", 1.0f } } )
    {
        const ebs_ObjectRef ref = create( creator( rel, "vqc_AdvancedCue" ) );
        const auto& advanced = ref.object<vqc_AdvancedCue>();
        advanced.checkConsistency();
        EXPECT_EQ( advanced.formatId(), 7 );
        EXPECT_EQ( advanced.words()[6], 67108864u );
        EXPECT_FLOAT_EQ( vqc_toFloat( advanced.words()[8] ), 1 / std::sqrt( sim ) );
        EXPECT_EQ( advanced.data()[0], 0x33333333u );
    }

    const auto refusal = [&]( const ebs_ObjectRef& creatorA ) { return raised( [&] { create( creatorA ); } ); };
    EXPECT_THAT( refusal( creator( advancedRelator, "vqc_Cue" ) ), HasSubstr( "relE must be NULL or vqc_Relator" ) );
    EXPECT_THAT( refusal( creator( relator, "vqc_AdvancedCue" ) ),
                 HasSubstr( "relE must be NULL or vqc_AdvancedRelator" ) );
    EXPECT_THAT( refusal( creator( "NULL", "vqc_AdvancedCue", 3 ) ), HasSubstr( "cueL.bits() == 3, 4 expected" ) );
    EXPECT_THAT( refusal( creator( "NULL", "evc_FloatCue" ) ), HasSubstr( "Unhandled cue type 'evc_FloatCue'" ) );
    EXPECT_THAT( refusal( ebs_ObjectRef( vqc_CueCreator() ) ), HasSubstr( "missing or incorrect fvcE" ) );
    EXPECT_THAT( raised( [&] { creator( "NULL", "ebs_IntObj" ); } ), HasSubstr( "must be that of a cue" ) );
    vqc_AdvancedCue other;
    const auto refill = [&]( const ebs_ObjectRef& creatorA ) {
        return raised( [&]
                       { creatorA.object<vcv_CueCreator>().process( picture( 40, 30 ), graphAt( {} ), 1, other ); } );
    };
    EXPECT_THAT( refill( creator( "NULL", "vqc_Cue" ) ), HasSubstr( "cueA (vqc_AdvancedCue) must be vqc_Cue" ) );
    EXPECT_THAT( refill( creator( relator, "vqc_AdvancedCue" ) ), HasSubstr( "relE must be" ) );
    EXPECT_EQ( other.exportSize(), 0 ) << "a refusal leaves the cue as it was";
}
