#include "epi_lib.h"

#define K_LIBRARY epi
#define K_INIT epi_initLib
#include "ebs_ClassTest.h"

using namespace ebs_testing;
using epi = Library<epi_initLib>;

TEST_F( epi, NamesAreReadByEveryAlias )
{
    EXPECT_EQ( ebs_names( epi_DCRID() ).value( "MainImage" ), epi_MAIN_BYTE_IMAGE );
    EXPECT_STREQ( ebs_names( epi_DCRID() ).name( epi_MAIN_BYTE_IMAGE ), "epi_MAIN_BYTE_IMAGE" );
    EXPECT_EQ( ebs_names( epi_DCRID() ).value( "epi_FACE_POSE_INFO" ), 0xB015 );
    EXPECT_STREQ( ebs_names( epi_DCRID() ).name( 0xB015 ), "epi_POSE_INFO" );
    EXPECT_EQ( ebs_names( epi_DCRID() ).value( "TempAlt" ), 0xB217 );
    EXPECT_EQ( ebs_names( epi_DCRID() ).value( "epi_DISP_COR_DATA" ), 0xB224 );
    EXPECT_EQ( epi_dcrId( epi_OldDCRID( 0x1A28 ) ), epi_TEMP_ALT );
    EXPECT_EQ( raised( [] { epi_dcrId( epi_OldDCRID( 0x1A0F ) ); } ),
               "ert_Error epi_DCRID epi_dcrId( epi_OldDCRID idA ): cannot convert old dcr id value '6671' "
               "'epi_OLD_END_REGULAR_IO_DATA'" );
}
