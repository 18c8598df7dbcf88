#include "vcv_ConverterModule.h"

#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "egp_testing.h"
#include "eim_testing.h"
#include "epi_testing.h"
#include "vcv_ModuleParts.h"
#include "vcv_testing.h"

using namespace ebs_testing;
using egp_testing::graphAt;
using eim_testing::picture;
using testing::HasSubstr;

namespace
{

class vcv_ConverterModuleTest : public Library<exb_initLib>
{
protected:
    vcv_ConverterModuleTest()
    {
        carrier.set( epi_MAIN_BYTE_IMAGE, picture( 40, 30 ) );
        carrier.set<eim_UVByteImage>( epi_MAIN_UV_IMAGE ).size( 20, 15 );
        carrier.set( epi_MAIN_SPATIAL_GRAPH, graphAt( { { 10, 20, 0 } } ) );
        carrier.setApproved( true );

        // The landmarker moves the first landmark to the right.
        exa_Hook::in = []( epi_CommonDCR& carrierA )
        {
            carrierA.change<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).translate( { 1, 0, 0 } );
            carrierA.confidence( 0.25f );
        };
    }

    static vcv_ConverterModule converter( const std::string& partsA, int32 modeA = vcv_OFF )
    {
        const auto part = [&]( const char* nameA, const char* textA )
        { return partsA.find( nameA ) == std::string::npos ? "NULL" : textA; };
        const char* const base = "epi_Module version = 2.01 module id = 0 process approved only = 1";
        vcv_ConverterModule module;
        module.fromString( ebs_String(
            "vcv_ConverterModule %s 1.01 preset score = 0.5 lm ref = %s scorer ref = %s score tag = \"%s\" cue creator "
            "= %s pre cue creator = %s process mode = %i",
            base, part( "landmarks", ebs_String( "exa_Hook %s", base ).text() ),
            part( "scorer", ebs_String( "exa_Step %s name = \"\" confidence = 0.75 approves = 1 data flow = "
                                        "epi_DATA_PROCESS",
                                        base )
                                .text() ),
            partsA.find( "tag" ) == std::string::npos ? "" : "joy", part( "creator", "exb_CueCreator" ),
            part( "storage", "exb_PreCueCreator" ), modeA ) );
        return module;
    }

    epi_CommonDCR run( vcv_ConverterModule moduleA ) const
    {
        epi_CommonDCR result;
        carrier >> moduleA >> result;
        return result;
    }
    static std::string cueOf( const epi_CommonDCR& carrierA )
    {
        const ets_FloatVec& vec = carrierA.record<evc_FloatCue>( epi_MAIN_VISUAL_CUE ).floatVec;
        return ebs_String( "%g %g %g", vec[0], vec[1], vec[2] ).text();
    }

    epi_CommonDCR carrier;
};

} // namespace

TEST_F( vcv_ConverterModuleTest, MakesACueAndItsScore )
{
    const struct
    {
        const char* parts;
        float score;
        float attribute; // 0 when there are none, below 0 when there are others
        const char* cue;
    } rows[] = { { "creator", 0.5f, 0, "40 2 10" },
                 { "creator landmarks", 0.25f, 0, "40 2 11" },
                 { "creator landmarks scorer tag", 0.75f, 1, "40 2 11" },
                 { "creator landmarks tag", 0.25f, 0, "40 2 11" },
                 { "creator landmarks tag", 0.5f, -1, "40 2 11" },
                 { "creator landmarks tag", 0.875f, 0.875f, "40 2 11" } };
    for( const auto& row : rows )
    {
        carrier.remove( epi_ATTRIBUTES );
        if( row.attribute != 0 )
            carrier.set<ebs_ObjectSSet>( epi_ATTRIBUTES )
                .set( row.attribute < 0 ? "anger" : "joy", ebs_FloatObj( row.attribute ) );
        const epi_CommonDCR result = run( converter( row.parts ) );
        EXPECT_EQ( result.confidence(), row.score ) << row.parts;
        EXPECT_EQ( cueOf( result ), row.cue ) << row.parts;
        EXPECT_TRUE( result.isApproved() );
    }
    EXPECT_FALSE( carrier.contains( epi_MAIN_VISUAL_CUE ) );
}

TEST_F( vcv_ConverterModuleTest, PutsAFaceAsideAndTakesItOutAgain )
{
    const auto graph = carrier.hold<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    carrier.set( epi_MAIN_VISUAL_CUE, evc_FloatCue() );
    const epi_CommonDCR stored = run( converter( "creator storage", vcv_OUT ) );
    const auto& preCue = stored.record<exb_PreCue>( epi_PRE_CUE );
    EXPECT_EQ( preCue.id(), 7 );
    EXPECT_TRUE( preCue.hasUVByteImage() );
    EXPECT_FALSE( stored.contains( epi_MAIN_VISUAL_CUE ) );
    EXPECT_EQ( run( converter( "storage", vcv_OUT ) ).record<evc_PreCue>( epi_PRE_CUE ).id(), 0 );

    // A carrier that holds nothing else: the landmarks are fit for cues of this kind, unless there is a scorer.
    carrier.newRecordSet();
    carrier.set( epi_PRE_CUE, preCue );
    EXPECT_EQ( cueOf( run( converter( "creator landmarks" ) ) ), "40 2 10" );
    EXPECT_EQ( cueOf( run( converter( "creator landmarks scorer", vcv_IN ) ) ), "40 2 11" );
    carrier.change<exb_PreCue>( epi_PRE_CUE ).idE = 8;
    const epi_CommonDCR converted = run( converter( "creator landmarks", vcv_IN ) );
    EXPECT_EQ( cueOf( converted ), "40 2 11" );
    EXPECT_FALSE( converted.contains( epi_PRE_CUE ) );
    EXPECT_TRUE( carrier.contains( epi_PRE_CUE ) ) << "the caller's carrier can be converted again";

    // A grey face takes the place of a coloured one.
    carrier.change<exb_PreCue>( epi_PRE_CUE ).chrominance.size( 0, 0 );
    carrier.set( epi_MAIN_BYTE_IMAGE, picture( 8, 8 ) );
    carrier.set<eim_UVByteImage>( epi_MAIN_UV_IMAGE ).size( 8, 8 );
    const epi_CommonDCR restored = run( converter( "", vcv_RESTORE ) );
    EXPECT_EQ( restored.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ), picture( 40, 30 ) );
    EXPECT_EQ( restored.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ), *graph );
    EXPECT_FALSE( restored.contains( epi_MAIN_UV_IMAGE ) );
    EXPECT_FALSE( restored.contains( epi_PRE_CUE ) );
}

TEST_F( vcv_ConverterModuleTest, TellsWhatIsMissing )
{
    EXPECT_THAT( raised( [&] { run( converter( "" ) ); } ), HasSubstr( "inProcess() const:\ncue creator missing" ) );
    EXPECT_THAT( raised( [&] { run( converter( "", vcv_OUT ) ); } ), HasSubstr( "pre cue creator missing" ) );
    EXPECT_THAT( raised( [&] { run( converter( "creator", vcv_IN ) ); } ), HasSubstr( "pretemplate expected" ) );
    carrier.set( epi_PRE_CUE, exb_PreCue() );
    carrier.remove( epi_MAIN_SPATIAL_GRAPH );
    EXPECT_THAT( raised( [&] { run( converter( "creator" ) ); } ), HasSubstr( "no useful information" ) );
}

TEST_F( vcv_ConverterModuleTest, TakesCommands )
{
    vcv_ConverterModule module = converter( "creator" );
    EXPECT_EQ( *static_cast<const int32*>( module.execute( "get template id", nullptr ) ), 7 );
    vcv_ConverterModule empty;
    EXPECT_EQ( *static_cast<const int32*>( empty.execute( "get template id", nullptr ) ), -1 );

    const auto refusal = [&]( const void* argumentA )
    { return raised( [&] { module.execute( "set pretemplate mode", argumentA ); } ); };
    EXPECT_THAT( refusal( "Out" ), HasSubstr( "command = out\nThis mode is not supported by this converter module." ) );
    EXPECT_THAT( refusal( "RESTOREall" ),
                 HasSubstr( "command = restorea\nInvalid argument (restorea), \"in\"|\"out\"" ) );
    EXPECT_THAT( refusal( nullptr ), HasSubstr( "no function matches command" ) );
    EXPECT_EQ( refusal( "IN" ), "nothing" );
    EXPECT_THAT( written( module ), HasSubstr( "process mode =    2" ) );
}
