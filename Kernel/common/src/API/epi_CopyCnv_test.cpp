/*
 * Configures the module from text, runs it on the fixture's carrier and checks the records by
 * address as well as by content.
 */
#include "epi_CopyCnv.h"

#include "epi_converterTesting.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using epi_CopyCnvTest = epi_ConverterTest;

TEST_F( epi_CopyCnvTest, CopiesSharesAndRemovesRecords )
{
    epi_CopyCnv copy;
    // Mixes names with and without the epi_ prefix, and lines with and without "to"; all of them
    // must be understood.
    copy.fromString( "epi_CopyCnv epi_CopyCnv version = 2.00\ncopy MainByteImage TempImage\n"
                     "reference epi_MAIN_BYTE_IMAGE to epi_ALPHA_MASK\nremove MainImageInfo\nend_of_list" );
    carrier >> copy >> carrier;
    // A shared record has the same address, a copied one only the same content.
    EXPECT_EQ( &carrier.object( epi_ALPHA_MASK ), &carrier.object( epi_MAIN_BYTE_IMAGE ) );
    EXPECT_NE( &carrier.object( epi_TEMP_IMAGE ), &carrier.object( epi_MAIN_BYTE_IMAGE ) );
    EXPECT_TRUE( carrier.object( epi_TEMP_IMAGE ) == carrier.object( epi_MAIN_BYTE_IMAGE ) );
    EXPECT_FALSE( carrier.contains( epi_MAIN_IMAGE_INFO ) );

    carrier.set( epi_USER1 ); // a record without an object
    copy.fromString( "epi_CopyCnv epi_CopyCnv version = 2.00\ncopy User1 TempImage\nend_of_list" );
    carrier >> copy >> carrier;
    // Copying an empty record must also empty the destination, which held an image until now.
    EXPECT_FALSE( carrier.find<ebs_Object>( epi_TEMP_IMAGE ) );
    EXPECT_THAT( raised( [&] { copy.fromString( "epi_CopyCnv epi_CopyCnv version = 2.00\nmove a b" ); } ),
                 HasSubstr( "unhandled command 'move'" ) );
}
