/*
 * Reads and writes strings, either as text between double quotes or as binary data that ends with
 * a NUL. write() and read() are counterparts and must agree on these end marks. The reading
 * methods first empty the string, then append one character at a time up to their own end mark or
 * the end of the stream.
 */
#include "ebs_String.h"

#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <cstring>

const ebs_ClassId& ebs_String::classId() const
{
    return ebs_classIdRecord( 14 );
}

ebs_String ebs_String::operator+( const char* textA ) const
{
    ebs_String sum = *this;
    sum += textA;
    return sum;
}

// Text has no sign for a double quote within double quotes, so those become single ones.
esm_OutStream& ebs_String::write( esm_OutStream& outA ) const
{
    // Binary data includes the NUL, by which read() finds the end: "ab" takes 3 bytes there, but 2
    // between the quotes.
    const int64 size = outA.isText() ? length() : length() + 1;
    // Quotes are replaced in a copy, so the string itself stays as it is.
    ebs_String stored = *this;
    if( outA.isText() )
    {
        stored.replace( '"', '\'' );
        outA.write( "\"" );
    }
    if( outA.writeBytes( stored.text(), size ) != size ) // past the indentation, which is not part of the text
        ert_raiseError( "esm_OutStream& ebs_String::write( esm_OutStream& outA ) const: could not write '%s'", text() );
    if( outA.isText() )
        outA.write( "\"" );
    return outA;
}

// Appends what comes before endA, which is taken too.
static void readUntil( esm_InStream& inA, char endA, ebs_String& textA )
{
    for( char c; inA.get( c ) && c != endA; )
        textA += c;
}

esm_InStream& ebs_String::read( esm_InStream& inA )
{
    assign( "" );
    if( inA.isText() )
        inA.expect( "\"" );
    readUntil( inA, inA.isText() ? '"' : 0, *this );
    return inA;
}

esm_OutStream& ebs_String::writeRaw( esm_OutStream& outA ) const
{
    outA.write( text() );
    return outA;
}

esm_InStream& ebs_String::readLine( esm_InStream& inA )
{
    assign( "" );
    // Drops a '\r' wherever it stands, so "a\r\n" gives "a". The line end is taken but not stored.
    for( char c; inA.get( c ) && c != '\n'; )
        if( c != '\r' )
            *this += c;
    return inA;
}

esm_InStream& ebs_String::readToken( esm_InStream& inA )
{
    assign( "" );
    inA.skipSpace();
    // The loop's last part appends: continue reaches it, break does not, so the ending white space
    // is never added.
    for( char c; inA.get( c ); *this += c )
    {
        if( c != ' ' && c != '\n' && c != '\t' && c != '\r' )
            continue;
        // The next reader still finds the white space that ended the token.
        inA.putBack( uint8( c ) );
        break;
    }
    return inA;
}

bool ebs_strEqual( const char* text1A, const char* text2A )
{
    return std::strcmp( text1A, text2A ) == 0;
}
void ebs_toLower( ebs_String& textA )
{
    textA.toLower();
}
