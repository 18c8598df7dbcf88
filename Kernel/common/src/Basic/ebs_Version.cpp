/*
 * Reads and writes version numbers, as "1.50" in text and as the bare integer 150 in binary data.
 * ebs_writeVersion() and ebs_version() handle the header before a class's data and must be given
 * the same bareA for text. Data newer than the class raises an error; older data passes, and its
 * version is returned to the caller.
 */
#include "ebs_Version.h"

#include "ebs_Number.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <cmath>
#include <cstdlib>

esm_OutStream& ebs_Version::write( esm_OutStream& outA ) const
{
    // The blank ends the token that read() takes.
    if( outA.isText() )
        outA.write( ( text() + " " ).text() );
    else
        outA.write( numberE );
    return outA;
}

esm_InStream& ebs_Version::read( esm_InStream& inA )
{
    if( !inA.isText() )
    {
        inA.read( numberE );
        return inA;
    }
    ebs_String token;
    token.readToken( inA );
    int32 point;
    // Sets the position of the point, behind which the minor part begins.
    if( !token.find( ".", point ) )
        ert_raiseError( "ebs_Version& ebs_Version::read( esm_InStream& inA ): could not parse version number '%s'",
                        token.text() );
    // The first strtol stops at the point: "12.07" gives 1200 + 7 = 1207. Base 10 is given so that
    // a leading zero does not mean octal.
    numberE =
        int32( 100 * std::strtol( token.text(), nullptr, 10 ) + std::strtol( token.text() + point + 1, nullptr, 10 ) );
    return inA;
}

void ebs_Version::checkNewer( const ebs_Version& versionA, const ebs_ClassId& classIdA ) const
{
    if( versionA.numberE > numberE )
        ert_raiseError(
            "void ebs_Version::checkNewer( const ebs_Version& versionA, ebs_ClassId classIdA ) const: in class "
            "'%s' of version '%s':\nDetected data block with higher version number '%s'.\nProbably an update "
            "of the ZUK library is required.",
            classIdA.name(), text().text(), versionA.text().text() );
}

void ebs_writeVersion( esm_OutStream& outA, const ebs_ClassId& classA, int32 versionA, bool bareA )
{
    // Binary data holds the number alone, without a class name, whatever bareA says.
    if( !outA.isText() )
    {
        outA.write( versionA );
        return;
    }
    if( !bareA )
        outA.write( ebs_String( "%s version = ", classA.name() ).text() );
    outA.write( ( ebs_Version( versionA ).text() + "\n" ).text() );
}

int32 ebs_version( esm_InStream& inA, const ebs_ClassId& classA, int32 versionA, bool bareA )
{
    int32 version;
    if( inA.isText() )
    {
        if( !bareA )
        {
            inA.expect( classA.name() );
            inA.expect( "version =" );
        }
        // Rounds to the nearest number, as 0.29 * 100 comes out just below 29 in doubles and would
        // be cut to 28.
        version = ebs_toInt32( std::floor( 0.5 + inA.readDouble() * 100 ) );
    }
    else
        inA.read( version );

    const char* const signature = "int32 ebs_version( ebs_InStream& inA, const ebs_ClassId& cidA, int32 versionA )";
    // Names the file when the stream has one; otherwise the next check raises the error without
    // it.
    if( version > versionA && inA.fileName() )
        ert_raiseError(
            "%s:\nreading file '%s' into class '%s'\nversion number '%i' of file is newer than version number "
            "'%i' of class",
            signature, inA.fileName(), classA.name(), version, versionA );
    if( version > versionA )
        ert_raiseError( "%s:\nreading stream data into class '%s'\nversion number '%i' of stream data is newer than "
                        "version number '%i' of class",
                        signature, classA.name(), version, versionA );
    return version;
}
