#include "ebs_ScalarObj.h"
#include "ebs_StringObj.h"
#include "ebs_testing.h"
#include "egp_SpatialGraph.h"
#include "eim_FloatImage.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_testing.h"
#include "epi_GeneralModule.h"
#include "epi_ModuleList.h"
#include "epi_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

namespace
{

class epi_ModuleTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { exa_initLib(); }
    epi_ModuleTest()
    {
        carrier.set( epi_IMAGE_ID, ebs_IntObj( 1 ) );
        carrier.setApproved( true );
    }

    // The names of the steps whose work is in the result.
    static std::string trace( const epi_CommonDCR& carrierA )
    {
        const auto* const text = carrierA.find<ebs_StringObj>( epi_USER1 );
        return text ? text->value().text() : "";
    }

    epi_CommonDCR carrier;
};

} // namespace

TEST_F( epi_ModuleTest, CarrierIsSharedOrCopied )
{
    epi_CommonDCR shared = carrier, copied;
    copied = static_cast<const ebs_Object&>( carrier );
    carrier.set( epi_TOOLKIT_IMAGE, ebs_IntObj( 2 ) );
    carrier.confidence( 0.5f );
    EXPECT_EQ( shared.confidence(), 0.5f );
    EXPECT_TRUE( copied.isApproved() );
    EXPECT_THAT( raised( [&] { copied.confidence(); } ), HasSubstr( "no image info or confidence object available" ) );

    shared.copy( carrier ); // which holds the same records
    EXPECT_FALSE( shared.contains( epi_TOOLKIT_IMAGE ) );
    shared.imageID( 7 );
    EXPECT_EQ( carrier.imageID(), 1 );
    shared.remove( epi_IMAGE_ID );
    EXPECT_EQ( shared.imageID(), 7 ); // from the image information

    copied = carrier;
    copied.free();
    EXPECT_EQ( written( copied ), "epi_CommonDCR status = 0X1000000\nebs_ObjectSet end_of_list\n" );
    EXPECT_EQ( carrier.imageID(), 1 );
}

TEST_F( epi_ModuleTest, CarrierWritesToNoObjectOfOthers )
{
    const auto held = carrier.hold<ebs_IntObj>( epi_IMAGE_ID );
    carrier.change<ebs_IntObj>( epi_IMAGE_ID ) = ebs_IntObj( 2 );
    EXPECT_EQ( held->value(), 1 );

    carrier.setApproved( false );
    epi_CommonDCR branch = carrier.branch();
    EXPECT_TRUE( branch.isApproved() );
    EXPECT_EQ( &branch.object( epi_IMAGE_ID ), &carrier.object( epi_IMAGE_ID ) );
    branch.set<ebs_IntObj>( epi_IMAGE_ID ) = ebs_IntObj( 3 );
    branch.set( epi_USER1, ebs_IntObj( 4 ) );
    EXPECT_EQ( carrier.imageID(), 2 );
    EXPECT_FALSE( carrier.contains( epi_USER1 ) );

    const ebs_Object* const own = &branch.object( epi_IMAGE_ID );
    EXPECT_EQ( &branch.change<ebs_IntObj>( epi_IMAGE_ID ), own );
    EXPECT_THAT( raised( [&] { branch.change<ebs_IntObj>( epi_AGE ); } ), HasSubstr( "is not contained" ) );
}

TEST_F( epi_ModuleTest, CarrierChecksItsRecords )
{
    EXPECT_EQ( raised( [&] { carrier.set( epi_UNUSED ); } ),
               "ert_Error ebs_ObjectRef& epi_CommonDCR::set( uint32 dcrIdA ): attempt to set drc id epi_UNUSED" );
    EXPECT_THAT( raised( [&] { carrier.object( epi_AGE ); } ), HasSubstr( "id '45083' is not contained" ) );
    EXPECT_THAT( raised( [&] { carrier.record<ebs_StringObj>( epi_IMAGE_ID ); } ), HasSubstr( "cannot cast" ) );
    EXPECT_EQ( carrier.find<ebs_StringObj>( epi_IMAGE_ID ), nullptr );
    const ebs_Object* const old = &carrier.object( epi_IMAGE_ID );
    EXPECT_EQ( &carrier.set<ebs_IntObj>( epi_IMAGE_ID ), old );
    EXPECT_EQ( carrier.set<ebs_StringObj>( epi_IMAGE_ID ).value(), "" );
}

TEST_F( epi_ModuleTest, CarrierTakesAnImage )
{
    eim_ImagePtr image;
    image.adopt( new eim_ByteImage( 4, 3 ) );
    carrier.set( epi_MAIN_UV_IMAGE );
    carrier.setApproved( false );
    image >> carrier;
    EXPECT_EQ( &carrier.object( epi_MAIN_BYTE_IMAGE ), image );
    EXPECT_FALSE( carrier.contains( epi_MAIN_UV_IMAGE ) );
    EXPECT_TRUE( carrier.isApproved() );
    EXPECT_EQ( carrier.imageID(), 1 );
    *image >> carrier;
    EXPECT_NE( &carrier.object( epi_MAIN_BYTE_IMAGE ), image );
    EXPECT_EQ( carrier.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).width(), 4 );

    eim_RGBByteImage red;
    red.size( 2, 2 );
    std::fill_n( red.row( 0 ), 4, ebs_RGBByte{ 255, 0, 0 } );
    red >> carrier;
    EXPECT_EQ( carrier.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).width(), 2 );
    EXPECT_NE( carrier.record<eim_UVByteImage>( epi_MAIN_UV_IMAGE ).row( 0 )->v, 128 );
    EXPECT_THAT( raised( [&] { eim_FloatImage() >> carrier; } ), HasSubstr( "unhandled image type 'eim_FloatImage'" ) );
    EXPECT_THAT( raised( [&] { eim_ImagePtr() >> carrier; } ), HasSubstr( "cannot assign 'ebs_NoClass'" ) );
}

TEST_F( epi_ModuleTest, CarrierConvertsOldNumbers )
{
    ebs_ObjectSet old;
    old.set( 257, eim_testing::picture( 2, 2 ) );
    egp_SpatialGraph graph;
    for( const ets_Float3DVec& position : { ets_Float3DVec( 1, 2, 0 ), ets_Float3DVec( 5, 4, 0 ) } )
        graph.addNode().position = position;
    old.set( 1024, graph );
    old.set( 6669, ebs_IntObj( 3 ) );
    std::string bytes = written( carrier, esm_IO_BINARY ).substr( 0, 6 ) + std::string( 4, 0 );
    bytes += written( old, esm_IO_BINARY );
    epi_CommonDCR sharing = carrier;
    read( carrier, bytes );
    EXPECT_TRUE( carrier.find<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ) );
    EXPECT_TRUE( carrier.find<ebs_IntObj>( epi_USER3 ) );
    EXPECT_TRUE( carrier.boundingBox() == ets_FloatRect( 1, 2, 5, 4 ) );
    EXPECT_TRUE( carrier.find<egp_SpatialGraph>( epi_TOOLKIT_GRAPH ) );
    EXPECT_EQ( written( carrier ).substr( 0, 33 ), "epi_CommonDCR status = 0X1000000\n" );
    EXPECT_EQ( sharing.imageID(), 1 ); // reading leaves it its records
}

TEST_F( epi_ModuleTest, ModuleWorksOnApprovedCarriersAndApprovesOnce )
{
    exa_Step step( "a", 0.5f, true );
    carrier.setApproved( false );
    carrier >> step >> carrier;
    EXPECT_EQ( trace( carrier ), "" );
    carrier.setApproved( true );
    epi_CommonDCR result;
    carrier >> step >> result;
    EXPECT_EQ( trace( result ), "a" );
    EXPECT_TRUE( result.isApproved() );
    EXPECT_FALSE( step.isApproved() );
    EXPECT_FALSE( step.output().isApproved() );
}

TEST_F( epi_ModuleTest, ModuleReadsOlderForms )
{
    static std::string warning;
    const struct
    {
        const char *text, *approvedOnly, *warning;
    } rows[] = { { "", "false", "" },
                 { "epi_Module version = 2.00 module id = 3 input process mask = 0x80000001 output process mask = 0",
                   "true", "" },
                 { "epi_Module version = 2.00 module id = 3 input process mask = 2 output process mask = 0", "false",
                   "incompatible bits in inprocess mask '2'" } };
    ert_messageFunction = []( const char* textA ) { warning = textA; };
    for( const auto& row : rows )
    {
        warning.clear();
        exa_Step step;
        step.fromString( ebs_String( "exa_Step %s name = \"\" confidence = 0 approves = 0 data flow = epi_DATA_PROCESS",
                                     row.text ) );
        EXPECT_THAT( written( step ), HasSubstr( ebs_String( "only = %s\n", row.approvedOnly ).text() ) );
        EXPECT_THAT( warning, HasSubstr( row.warning ) );
    }
    ert_messageFunction = nullptr;
    EXPECT_THAT( raised( [] { exa_Step().fromString( "exa_Step epi_Module version = 2.02" ); } ),
                 HasSubstr( "newer" ) );
}

TEST_F( epi_ModuleTest, ModulePointersAndGeneralModulesTakeModulesOnly )
{
    epi_ModulePtr pointer;
    EXPECT_THAT( raised( [&] { pointer.create( ebs_IntObj::record() ); } ),
                 HasSubstr( "'ebs_IntObj' is not derived" ) );
    EXPECT_THAT( raised( [&] { pointer = ebs_IntObj().clone(); } ), HasSubstr( "is not an 'epi_Module'" ) );

    epi_GeneralModule general, other;
    EXPECT_THAT( raised( [&] { general.execute( "a", nullptr ); } ), HasSubstr( "no function matches command 'a'" ) );
    general = exa_Step( "a", 0.5f, true );
    for( const esm_IOType ioType : { esm_IO_ASCII, esm_IO_BINARY } )
    {
        read( other, written( general, ioType ) );
        EXPECT_EQ( written( other ), written( exa_Step( "a", 0.5f, true ) ) );
    }
    carrier >> other >> carrier;
    EXPECT_EQ( trace( carrier ), "a" );
}

TEST_F( epi_ModuleTest, ListKeepsTheResultThatItsModeWants )
{
    const struct
    {
        epi_ModuleListMode mode;
        const char* trace;
        bool keepsTemporary;
    } rows[] = { { epi_SEQUENTIAL_PROCESSING, "a", true },      // the others want approved data
                 { epi_SELECT_HIGHEST_CONFIDENCE, "c", false }, // the later one of two that are equal
                 { epi_SELECT_FIRST_APPROVAL, "b", true },
                 { epi_SELECT_HIGHEST_CONFIDENCE_MEMORY_EFFICIENT, "b", true } };
    for( const auto& row : rows )
    {
        epi_ModuleList list;
        list.setMode( row.mode );
        list.append( exa_Step( "a", std::nanf( "" ), false ) );
        list.append( exa_Step( "b", 0.7f, true ) );
        list.append( exa_Step( "c", 0.7f, true ) );
        epi_CommonDCR input, result;
        input.copy( carrier );
        input >> list >> result;
        EXPECT_EQ( trace( result ), row.trace ) << row.mode;
        EXPECT_EQ( result.contains( epi_TOOLKIT_GRAPH ), row.keepsTemporary ) << row.mode;
    }
}

TEST_F( epi_ModuleTest, ListPassesRecordsOnWithoutCopies )
{
    epi_ModuleList list;
    for( int32 i = 0; i < 10; ++i )
        list.append( exa_Step( "a", 1, true ) );
    const ebs_Object* const record = &carrier.object( epi_IMAGE_ID );
    carrier >> list >> carrier;
    EXPECT_EQ( trace( carrier ), std::string( 10, 'a' ) );
    EXPECT_EQ( &carrier.object( epi_IMAGE_ID ), record );
}

TEST_F( epi_ModuleTest, ListFlowsAsItsEndsDo )
{
    exa_Step source( "s", 1, true ), sink( "k" );
    source.setDataFlow( epi_DATA_SOURCE );
    sink.setDataFlow( epi_DATA_SINK );
    epi_ModuleList list;
    list.append( exa_Step( "a", 1, true ) );
    list.append( sink );
    carrier >> list;
    EXPECT_EQ( trace( list.module( 1 ).dcr() ), "ak" );
    EXPECT_EQ( trace( carrier ), "" );
    EXPECT_THAT( raised( [&] { list.output(); } ), HasSubstr( "is epi_DATA_SINK. Module cannot submit data." ) );

    list.free();
    list.append( source );
    list.append( exa_Step( "a", 1, true ) );
    EXPECT_EQ( trace( list.output() ), "sa" );
    EXPECT_THAT( raised( [&] { carrier >> list; } ), HasSubstr( "is epi_DATA_SOURCE. Module cannot receive data." ) );
}

TEST_F( epi_ModuleTest, ListSharesObjectsAndFindsWhoKnowsACommand )
{
    epi_ModuleList outer, inner;
    inner.append( exa_Step( "a" ) );
    outer.append( inner );
    std::string text = written( outer );
    const std::string noItems = "shared item list = ebs_ObjectList \n";
    text.insert( text.rfind( noItems ) + noItems.size(), "epi_SharedItem epi_SharedItem version = 1.00 name = \"net\" "
                                                         "maintenance name = \"\" shared ref = ebs_IntObj 5\n" );
    read( outer, text );
    const epi_ModulePtr step = &ebs_as<epi_ModuleList>( &outer.module( 0 ) )->module( 0 );
    EXPECT_TRUE( *step->sharedObject( "net" ) == ebs_IntObj( 5 ) );
    EXPECT_FALSE( step->sharedObject( "Net" ) );

    EXPECT_EQ( outer.execute( "a", &text ), &text );
    EXPECT_THAT( raised( [&] { outer.execute( "b", nullptr ); } ), HasSubstr( "no function matches" ) );
    outer = outer.module( 0 ); // a module of its own
    EXPECT_EQ( outer.size(), 1 );
    EXPECT_FALSE( step->sharedObject( "net" ) ); // it outlives its list
    const auto* const copy = ebs_as<epi_ModuleList>( &outer.append( outer ) );
    EXPECT_EQ( copy->size(), 1 );
    outer = outer.module( 1 );
    outer.append( exa_Step( "a" ) );
    EXPECT_THAT( raised( [&] { outer.execute( "a", nullptr ); } ), HasSubstr( "Ambiguous command 'a'" ) );
}

TEST_F( epi_ModuleTest, ListReadsObjectsAndFiles )
{
    epi_ModuleList list;
    list.fromString( "ebs_ObjectList ebs_StringObj \"\" exa_Step name = \"a\" confidence = 0 approves "
                     "= 0 data flow = epi_DATA_PROCESS end_of_list" );
    EXPECT_EQ( list.size(), 1 );
    EXPECT_THAT( written( list ), HasSubstr( "process approved only = false" ) );
    list.fromString( "epi_ModuleList via epi_ModuleList epi_ModuleList version = 2.00 module list mode = "
                     "SelectFirstApproval end_of_list" );
    EXPECT_THAT( written( list ), HasSubstr( "module list mode = epi_SELECT_FIRST_APPROVAL" ) );

    const char* const start = "epi_ModuleList epi_ModuleList version = 2.01 module list mode = SequentialProcessing ";
    const struct
    {
        const char *text, *message;
    } rows[] = { { "", "unexpected end of file; 'end_of_list' expected" },
                 { "ebs_IntObj 5 end_of_list", "referenced class 'ebs_IntObj' is not" },
                 { "ebs_ObjectFRef to NULL end_of_list", "a module expected" } };
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { list.fromString( ebs_String( start ) + row.text ); } ), HasSubstr( row.message ) );
}
