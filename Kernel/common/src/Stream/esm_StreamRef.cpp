#include "esm_StreamRef.h"

esm_InStreamRef esm_cin;
esm_OutStreamRef esm_cout;
esm_OutStreamRef esm_cerr;
esm_OutStreamRef esm_cmsg;

static void esm_initStandardStreams()
{
    esm_cout.setHandle( 1 );
    esm_cerr.setHandle( 2 );
    esm_cin.setHandle( 0 );
    esm_cmsg = esm_cout;
}

void esm_initLibrary()
{
    static bool isStarted = false;
    if( isStarted )
        return;
    isStarted = true;
    ert_initRuntime();
    esm_initStandardStreams();
}

static void checkAttachable( int32 handleA, int32 unattachedA, const char* signatureA )
{
    if( handleA == unattachedA )
        esm_raiseError( "%s: no output stream attached (forgot to initialize library ?)", signatureA );
}

esm_InStream& esm_InStreamRef::attach( const char* signatureA )
{
    if( !streamE )
    {
        checkAttachable( handleE, unattached, signatureA );
        streamE.adopt( new esm_InFStream( handleE, esm_IO_ASCII ) );
    }
    return *streamE;
}

esm_InStreamRef& esm_InStreamRef::operator=( const esm_InStreamRef& otherA )
{
    streamE = otherA.streamE;
    handleE = otherA.handleE;
    return *this;
}

uint8 esm_InStreamRef::_get()
{
    return attach( "uint8 esm_InStreamRef::_get()" ).get();
}
uint8 esm_InStreamRef::_peek()
{
    return attach( "uint8 esm_InStreamRef::_peek()" ).peek();
}
void esm_InStreamRef::_putBack( uint8 byteA )
{
    attach( "void esm_InStreamRef::_putBack( uint8 byteA )" ).putBack( byteA );
}
int64 esm_InStreamRef::_read( void* bufA, int64 sizeA )
{
    return attach( "int64 esm_InStreamRef::_read( void* bufA, int64 sizeA )" )._read( bufA, sizeA );
}
int64 esm_InStreamRef::_peek( void* bufA, int64 sizeA )
{
    return attach( "int64 esm_InStreamRef::_peek( void* bufA, int64 sizeA )" )._peek( bufA, sizeA );
}
int64 esm_InStreamRef::seekg( int64 indexA, int32 seekTypeA )
{
    return attach( "int64 esm_InStreamRef::seekg( int64 indexA, int32 seekTypeA )" ).seekg( indexA, seekTypeA );
}
int64 esm_InStreamRef::tellg()
{
    return attach( "int64 esm_InStreamRef::tellg()" ).tellg();
}
int64 esm_InStreamRef::bytesLeft()
{
    return attach( "int64 esm_InStreamRef::bytesLeft()" ).bytesLeft();
}

esm_OutStream& esm_OutStreamRef::attach( const char* signatureA )
{
    if( !streamE )
    {
        checkAttachable( handleE, unattached, signatureA );
        streamE.adopt( new esm_OutFStream( handleE, esm_IO_ASCII ) );
    }
    return *streamE;
}

esm_OutStreamRef& esm_OutStreamRef::operator=( const esm_OutStreamRef& otherA )
{
    streamE = otherA.streamE;
    handleE = otherA.handleE;
    return *this;
}

void esm_OutStreamRef::sync()
{
    attach( "void esm_OutStreamRef::sync()" ).sync();
}
bool esm_OutStreamRef::_put( uint8 byteA )
{
    return attach( "bool esm_OutStreamRef::_put( uint8 byteA )" ).put( byteA );
}
int64 esm_OutStreamRef::_write( const void* bufA, int64 sizeA )
{
    return attach( "int64 esm_OutStreamRef::_write( const void* bufA, int64 sizeA )" )._write( bufA, sizeA );
}
int64 esm_OutStreamRef::_write( const void* bufA, int64 typeSizeA, int64 sizeA )
{
    return attach( "int64 esm_OutStreamRef::_write( const void* bufA, int64 typeSizeA, int64 sizeA )" )
        ._write( bufA, typeSizeA, sizeA );
}
int64 esm_OutStreamRef::seekp( int64 indexA, int32 seekTypeA )
{
    return attach( "int64 esm_OutStreamRef::seekp( int64 indexA, int32 seekTypeA )" ).seekp( indexA, seekTypeA );
}
int64 esm_OutStreamRef::tellp()
{
    return attach( "int64 esm_OutStreamRef::tellp()" ).tellp();
}
