/*
 * Checks the name functions on tables of samples, and the search on a real folder made for the
 * test and removed at its end.
 */
#include "ebs_FileName.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

TEST( ebs_FileName, TellsWhatItNames )
{
    for( const char* file : { "/a", "c:/a", "Z:/" } )
        EXPECT_TRUE( ebs_isAbsolutePath( file ) ) << file;
    for( const char* file : { "", "C:\\a", "1:/a", "ab", "c:" } )
        EXPECT_FALSE( ebs_isAbsolutePath( file ) ) << file;
    EXPECT_STREQ( ebs_fileExtension( "a.b.pgm" ).text(), "pgm" );
    EXPECT_STREQ( ebs_fileExtension( "pgm" ).text(), "" );
    const struct
    {
        const char *extension, *type;
    } rows[] = { { "PGM", "eim_ByteImage" },
                 { "JPG", "eim_RGBByteImage" },
                 { "lst", "ebs_ObjectFList" },
                 { "dat", "ebs_NoClass" },
                 { "", "ebs_NoClass" } };
    for( const auto& row : rows )
        EXPECT_STREQ( ebs_extensionType( row.extension ), row.type );
}

TEST( ebs_FileName, IsSearchedAlongAPath )
{
    // The process id keeps runs that share the temporary directory apart.
    const std::filesystem::path folder = std::filesystem::path( testing::TempDir() ) / std::to_string( getpid() );
    std::filesystem::create_directories( folder / "y/sub" );
    std::ofstream( folder / "y/sub/m.dat" );
    // Holds runs of separators, a directory that does not exist, and y both with and without a
    // closing slash.
    const std::string y = folder / "y", path = "; ;" + std::string( folder / "x" ) + " ;" + y + "/;  " + y;

    // Starts as true, so that the search itself must have cleared it.
    bool found = true;
    EXPECT_STREQ( ebs_searchFile( "m.dat", "ZUK_PATH", R_OK, &found ).text(), "m.dat" );
    EXPECT_FALSE( found );
    setenv( "ZUK_PATH", path.c_str(), 1 );
    // The hit comes from the entry that ends in a slash, which must not be doubled, and the
    // backslash comes back as a slash.
    EXPECT_EQ( ebs_searchFile( "sub\\m.dat", "ZUK_PATH", R_OK, &found ).text(), y + "/sub/m.dat" );
    EXPECT_TRUE( found );
    // The absolute name is not looked for at all, the other fails in every directory; both come
    // back unchanged.
    for( const char* missing : { "/abs/m.dat", "sub/n.dat" } )
    {
        EXPECT_STREQ( ebs_searchFile( missing, "ZUK_PATH", R_OK, &found ).text(), missing );
        EXPECT_FALSE( found );
    }
    unsetenv( "ZUK_PATH" );
    std::filesystem::remove_all( folder );
}
