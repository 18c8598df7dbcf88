#include "epi_ModuleList.h"

#include "epi_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using epi_ModuleListTest = exa_CarrierTest;

TEST_F( epi_ModuleListTest, ListKeepsTheResultThatItsModeWants )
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
        EXPECT_EQ( exa_Step::trace( result ), row.trace ) << row.mode;
        EXPECT_EQ( result.contains( epi_TOOLKIT_GRAPH ), row.keepsTemporary ) << row.mode;
    }
}

TEST_F( epi_ModuleListTest, ListPassesRecordsOnWithoutCopies )
{
    epi_ModuleList list;
    for( int32 i = 0; i < 10; ++i )
        list.append( exa_Step( "a", 1, true ) );
    const ebs_Object* const record = &carrier.object( epi_IMAGE_ID );
    carrier >> list >> carrier;
    EXPECT_EQ( exa_Step::trace( carrier ), std::string( 10, 'a' ) );
    EXPECT_EQ( &carrier.object( epi_IMAGE_ID ), record );
}

TEST_F( epi_ModuleListTest, ListFlowsAsItsEndsDo )
{
    exa_Step source( "s", 1, true ), sink( "k" );
    source.setDataFlow( epi_DATA_SOURCE );
    sink.setDataFlow( epi_DATA_SINK );
    epi_ModuleList list;
    list.append( exa_Step( "a", 1, true ) );
    list.append( sink );
    carrier >> list;
    EXPECT_EQ( exa_Step::trace( list.module( 1 ).dcr() ), "ak" );
    EXPECT_EQ( exa_Step::trace( carrier ), "" );
    EXPECT_THAT( raised( [&] { list.output(); } ), HasSubstr( "is epi_DATA_SINK. Module cannot submit data." ) );

    list.free();
    list.append( source );
    list.append( exa_Step( "a", 1, true ) );
    EXPECT_EQ( exa_Step::trace( list.output() ), "sa" );
    EXPECT_THAT( raised( [&] { carrier >> list; } ), HasSubstr( "is epi_DATA_SOURCE. Module cannot receive data." ) );
}

TEST_F( epi_ModuleListTest, ListSharesObjectsAndFindsWhoKnowsACommand )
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

TEST_F( epi_ModuleListTest, ListReadsObjectsAndFiles )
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
