/*
 * Checks how versions are read, written and compared, with the text of the errors for newer data.
 */
#include "ebs_Version.h"

#include "ebs_ScalarObj.h"
#include "ebs_testing.h"

using ebs_testing::raised;

using ebs_VersionTest = ebs_testing::Library<ebs_initLibrary>;

TEST_F( ebs_VersionTest, ChecksVersions )
{
    const auto read = []( const char* textA )
    {
        esm_InMemStream in( textA, int64( strlen( textA ) ), esm_IO_ASCII );
        // The class has version 1.50, and the text holds the number without a class name.
        return ebs_version( in, ebs_IntObj::record(), 150, true );
    };
    EXPECT_EQ( read( "0.99" ), 99 );
    // The text is read as a decimal number, so "1.5" is 150. That equals the class's version and
    // passes; 151 is the first to fail.
    EXPECT_EQ( read( "1.5" ), 150 );
    EXPECT_EQ(
        raised( [&] { read( "1.51" ); } ),
        "ert_Error int32 ebs_version( ebs_InStream& inA, const ebs_ClassId& cidA, int32 versionA ):\nreading stream "
        "data into class 'ebs_IntObj'\nversion number '151' of stream data is newer than version number '150' of "
        "class" );
    // The minor part always has two digits.
    EXPECT_STREQ( ebs_Version( 7 ).text().text(), "0.07" );
    EXPECT_STREQ( ebs_Version( 1234 ).text().text(), "12.34" );
    EXPECT_NE(
        raised( [] { ebs_Version( 100 ).checkNewer( 101, ebs_IntObj::record() ); } )
            .find( "class 'ebs_IntObj' of version '1.00':\nDetected data block with higher version number '1.01'" ),
        std::string::npos );
}
