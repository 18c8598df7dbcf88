/*
 * Matches and writes tags, walks through printf-like formats, guards binary data with a checksum
 * and handles versions for ebs_Fields. The steps ask text() and reading() which form is due, and
 * tags exist in text alone. sealed() puts a stream in memory in place of the current one while the
 * body runs, so the body works as it would without it.
 */
#include "ebs_Fields.h"

#include "ebs_Number.h"
#include "ebs_ObjectArr.h"
#include "esm_MemStream.h"

#include <cstring>
#include <numeric>

// One count for each thread, so that threads loading at the same time don't use up each other's
// depth.
thread_local int32 ebs_DepthGuard::depthE = 0;

static constexpr int32 depthLimit = 256;

ebs_DepthGuard::ebs_DepthGuard( esm_InStream& inA )
{
    // Checked before counting: a constructor that throws gets no destructor call, so a count
    // raised earlier would not be taken back.
    if( depthE == depthLimit )
        inA.parseError( "objects are nested more than %i deep", depthE );
    ++depthE;
}

ebs_DepthGuard::ebs_DepthGuard()
{
    if( depthE == depthLimit )
        ert_raiseError( "objects are nested more than %i deep", depthE );
    ++depthE;
}

static ert_String trimmed( const char* textA, int32 lengthA )
{
    int32 length = lengthA;
    while( length && ( textA[length - 1] == ' ' || textA[length - 1] == '\t' ) )
        --length;
    return ert_String( textA ).substring( 0, length );
}

static ert_String tagOf( const char* tagA )
{
    return trimmed( tagA, int32( std::strlen( tagA ) ) );
}

// The tag without its '='.
static ert_String keyOf( const char* tagA )
{
    // "size = " becomes "size =" and then "size". The last character that isn't blank is cut off
    // unseen, so it has to be the '='.
    const ert_String tag = tagOf( tagA );
    return trimmed( tag.text(), tag.length() - 1 );
}

bool ebs_Fields::begin( const char* tagA )
{
    if( !text() )
        return true;
    // inBlockE is set only while reading text, so inE is there. A key that doesn't match is no
    // error: the body runs again and another field may take it.
    if( inBlockE )
        return inE->acceptKey( keyOf( tagA ).text() );
    if( reading() )
        inE->expect( tagOf( tagA ).text() );
    else
        outE->write( tagA );
    return true;
}

void ebs_Fields::end()
{
    if( !reading() && text() )
        outE->write( "\n" );
}

bool ebs_Fields::isNext( const char* tagA )
{
    return inE->isNext( tagOf( tagA ).text() );
}

void ebs_Fields::line( const char* textA )
{
    if( !text() )
        return;
    if( inBlockE )
        inE->accept( tagOf( textA ).text() );
    else
        begin( textA );
    end();
}

void ebs_Fields::word( const char* textA )
{
    if( !text() )
        return;
    if( reading() )
        inE->expect( tagOf( textA + std::strspn( textA, " " ) ).text() );
    else
        outE->write( textA );
}

bool ebs_Fields::acceptTag( const char*& formatA )
{
    const char* const tag = formatA + std::strspn( formatA, " " );
    // Moves on even if the tag isn't found: " pos=(%+6.2f" leaves "(%+6.2f". The format must
    // contain a '='.
    formatA = std::strchr( tag, '=' ) + 1;
    return inE->accept( trimmed( tag, int32( formatA - tag ) ).text() );
}

const char* ebs_Fields::beginNumber( const char*& formatA )
{
    const char* const number = std::strchr( formatA, '%' );
    word( ert_String( formatA ).substring( 0, int32( number - formatA ) ).text() );
    // Stops behind the letter of the conversion, which must be f, i or s: "(%+6.2f,%+6.2f)" leaves
    // ",%+6.2f)".
    formatA = number + std::strcspn( number, "fis" ) + 1;
    return number;
}

void ebs_Fields::writeNumber( const char* numberA, double valueA )
{
    char* point;
    // "%+6.2f" gives the width 6 and leaves point at the '.', behind which the 2 digits are read.
    const int32 width = int32( std::strtol( numberA + 1, &point, 10 ) ); // a '+' is its sign
    const int32 digits = int32( std::strtol( point + 1, nullptr, 10 ) );
    outE->write( ebs_fixed( valueA, width, digits, numberA[1] == '+' ).text() );
}

void ebs_Fields::writeJoined( const ebs_Object* objectA )
{
    ebs_String lines = "NULL";
    if( objectA )
        objectA->toString( lines );
    // A line break inside the object would end the line that it shares with other fields.
    lines.replace( "\n", " " );
    outE->write( lines.text() );
}

static uint32 sumOf( const uint8* bytesA, int64 sizeA )
{
    return std::accumulate( bytesA, bytesA + sizeA, uint32( 0 ) );
}

void ebs_Fields::sealed( const char* signatureA, const std::function<void()>& bodyA )
{
    if( text() )
        bodyA();
    else if( reading() )
    {
        ert_TmplArr<uint8> bytes;
        bytes.size( inE->count( 1 ) );
        inE->readBytes( bytes.data(), bytes.size() );
        uint32 sum;
        inE->read( sum );
        // Compared before the body runs, so that a wrong sum changes no members. An empty block is
        // refused as well.
        if( !bytes.size() || sum != sumOf( bytes.data(), bytes.size() ) )
            ert_raiseError( "%s:\nchecksum test failed", signatureA );
        esm_InMemStream memory( bytes.data(), bytes.size(), inE->ioType() );
        const Scoped<esm_InStream*> inner( inE, &memory );
        bodyA();
    }
    else
    {
        esm_OutMemStream memory( outE->ioType() );
        {
            // This scope has to end before the length is written, or the length would go into the
            // memory stream itself.
            const Scoped<esm_OutStream*> inner( outE, &memory );
            bodyA();
        }
        outE->write( int32( memory.length() ) );
        outE->writeBytes( memory.data(), memory.length() );
        outE->write( sumOf( memory.data(), memory.length() ) );
    }
}

void ebs_Fields::readBraced( ebs_Object& arrA )
{
    ebs_ObjectArr objects;
    // The body reads one object in each run until the '}' comes. arrA is assigned only afterwards,
    // so an error thrown on the way leaves it as it was.
    block( [&] { objects.append().read( *inE ); } );
    arrA = objects;
}

int32 ebs_Fields::version( const ebs_ClassId& classIdA, int32 versionA, ebs_VersionForm formA, ebs_VersionKind kindA )
{
    if( kindA == ebs_VALUE )
    {
        if( formA == ebs_INLINE )
            return versionValue( classIdA, versionA );
        const ebs_String name = formA == ebs_NAMED ? ebs_String( "%s version = ", classIdA.name() ) : "";
        return version( classIdA, versionA, name.text(), kindA );
    }
    if( reading() )
        return ebs_version( *inE, classIdA, versionA, formA != ebs_NAMED );
    if( formA == ebs_INLINE )
        ebs_Version( versionA ).write( *outE );
    else
        ebs_writeVersion( *outE, classIdA, versionA, formA == ebs_BARE );
    return versionA;
}

int32 ebs_Fields::version( const ebs_ClassId& classIdA, int32 versionA, const char* labelA, ebs_VersionKind kindA )
{
    begin( labelA );
    // The overload called here gets ebs_NUMBER by default, so it doesn't come back to this one.
    if( kindA == ebs_NUMBER )
        return version( classIdA, versionA );
    const int32 version = versionValue( classIdA, versionA );
    end();
    return version;
}

int32 ebs_Fields::versionValue( const ebs_ClassId& classIdA, int32 versionA )
{
    ebs_Version data( versionA );
    value( data );
    // When writing there is nothing to compare: data still holds versionA, whose number is the
    // result.
    if( reading() )
        ebs_Version( versionA ).checkNewer( data, classIdA );
    return data.number();
}
