#include "epi_Module.h"

#include "epi_GeneralModule.h"
#include "epi_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using epi_ModuleTest = exa_CarrierTest;

TEST_F( epi_ModuleTest, ModuleWorksOnApprovedCarriersAndApprovesOnce )
{
    exa_Step step( "a", 0.5f, true );
    carrier.setApproved( false );
    carrier >> step >> carrier;
    EXPECT_EQ( exa_Step::trace( carrier ), "" );
    carrier.setApproved( true );
    epi_CommonDCR result;
    carrier >> step >> result;
    EXPECT_EQ( exa_Step::trace( result ), "a" );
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
    EXPECT_EQ( exa_Step::trace( carrier ), "a" );
}
