#include "ebs_Fields.h"

#include <cstring>

thread_local int32 ebs_DepthGuard::depthE = 0;

static constexpr int32 depthLimit = 256;

ebs_DepthGuard::ebs_DepthGuard( esm_InStream& inA )
{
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
    while( length && textA[length - 1] == ' ' )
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
    const ert_String tag = tagOf( tagA );
    return trimmed( tag.text(), tag.length() - 1 );
}

bool ebs_Fields::begin( const char* tagA )
{
    if( !text() )
        return true;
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
    if( reading() )
        ebs_Version( versionA ).checkNewer( data, classIdA );
    return data.number();
}
