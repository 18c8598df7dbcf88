/*
 * Checks how status bits are merged, copied and assigned, and that the same object is read whether
 * it stands in the text or in a file.
 */
#include "ebs_DataCarrier.h"

#include "ebs_ScalarObj.h"
#include "ebs_testing.h"

#include <cstdio>
#include <fstream>
#include <unistd.h>

using namespace ebs_testing;

using ebs_DataCarrierTest = Library<ebs_initLibrary>;

TEST_F( ebs_DataCarrierTest, TellsWhetherItIsApproved )
{
    const struct
    {
        const char* status;
        const char* combined;
        bool isApproved;
    } rows[] = {
        { "0x80000001", "0X80000001", true }, { "1", "0X40000001", false }, { "0XC0000000", "0X80000000", true } };
    // Approved is bit 31 and refused bit 30. Merging sets the refused bit if the other carrier
    // isn't approved and clears it if it is, while bit 0 passes through.
    for( const auto& row : rows )
    {
        ebs_DataCarrier carrier, other;
        other.fromString( ebs_String( "ebs_DataCarrier status = " ) + row.status );
        EXPECT_EQ( other.isApproved(), row.isApproved );
        carrier.combineStatus( other );
        EXPECT_EQ( written( carrier ), std::string( "ebs_DataCarrier status = " ) + row.combined + "\n" );
        // Copy construction drops the status, whereas the assignment below keeps it.
        EXPECT_EQ( written( ebs_DataCarrier( carrier ) ), "ebs_DataCarrier status = 0X0\n" );
        other = carrier;
        EXPECT_EQ( written( other ), written( carrier ) );
    }
}

TEST_F( ebs_DataCarrierTest, HoldsDataOrNamesTheirFile )
{
    // The process id keeps test runs side by side from using the same file.
    const std::string name = testing::TempDir() + "carrier" + std::to_string( getpid() );
    // The temporary stream closes at the end of this statement, so the text is in the file before
    // it is read.
    std::ofstream( name ) << "ebs_IntObj 1";
    for( const std::string& text :
         { std::string( "data: ebs_IntObj 1" ), std::string( "ebs_IntObj 1" ), "file =  " + name } )
    {
        ebs_ObjectFRPtr data;
        esm_InMemStream in( text.data(), int64( text.size() ), esm_IO_ASCII );
        ebs_DataCarrier::readData( in, data );
        EXPECT_TRUE( *data.object() == ebs_IntObj( 1 ) ) << text;
    }
    std::remove( name.c_str() );
}
