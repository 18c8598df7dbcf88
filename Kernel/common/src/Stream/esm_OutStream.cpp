#include "esm_OutStream.h"

#include <charconv>
#include <cstdio>
#include <type_traits>

int64 esm_OutStream::_write( const void* bufA, int64 sizeA )
{
    int64 done = 0;
    for( const auto* bytes = static_cast<const uint8*>( bufA ); done < sizeA && put( bytes[done] ); )
        ++done;
    return done;
}

void esm_OutStream::setIOType( esm_IOType ioTypeA )
{
    ioTypeE = ioTypeA;
    indentE = 0;
    isLineStartE = true;
}

bool esm_OutStream::put( uint8 byteA )
{
    if( isText() )
    {
        if( isLineStartE && byteA != '\n' )
            for( int32 i = 0; i < indentE; ++i )
                _put( '\t' );
        isLineStartE = byteA == '\n';
    }
    return _put( byteA );
}

esm_OutStream& esm_OutStream::endl()
{
    put( '\n' );
    return flush();
}

esm_OutStream& esm_OutStream::flush()
{
    sync();
    return *this;
}

void esm_OutStream::write( const char* stringA )
{
    for( const char* next = stringA; *next; ++next )
        if( !put( uint8( *next ) ) )
            ert_raiseError( "void esm_OutStream::write( const char* stringA ): could not write string '%s'", stringA );
}

// The same text as printf's "%i", "%u" and "%g", whatever locale the host has set.
template<class T>
void esm_OutStream::writeText( T valueA )
{
    char text[32];
    char* const last = text + sizeof text - 1;
    if constexpr( std::is_floating_point_v<T> )
        *std::to_chars( text, last, double( valueA ), std::chars_format::general, 6 ).ptr = 0;
    else
        *std::to_chars( text, last, valueA ).ptr = 0;
    write( text );
}

template<class T>
void esm_OutStream::writeValue( T valueA, const char* typeA )
{
    if( isText() )
        writeText( valueA );
    else
        writeBinary( &valueA, sizeof valueA, "write", typeA );
}

void esm_OutStream::writeBinary( const void* valueA, int64 sizeA, const char* functionA, const char* typeA )
{
    if( _write( valueA, sizeA ) != sizeA )
        ert_raiseError( "void esm_OutStream::%s( %s %sA ): could not write binary value", functionA, typeA, typeA );
}

void esm_OutStream::write( uint16 uint16A )
{
    writeValue( uint16A, "uint16" );
}
void esm_OutStream::write( int16 int16A )
{
    writeValue( int16A, "int16" );
}
void esm_OutStream::write( uint32 uint32A )
{
    writeValue( uint32A, "uint32" );
}
void esm_OutStream::write( int32 int32A )
{
    writeValue( int32A, "int32" );
}
void esm_OutStream::write( int64 int64A )
{
    writeValue( int64A, "int64" );
}
void esm_OutStream::write( float floatA )
{
    writeValue( floatA, "float" );
}
void esm_OutStream::write( double doubleA )
{
    writeValue( doubleA, "double" );
}

void esm_OutStream::write( uint8 uint8A )
{
    if( isText() )
        writeText( uint8A );
    else if( !put( uint8A ) )
        ert_raiseError( "void esm_OutStream::write( uint8 uint8A ): could not write uint8" );
}

void esm_OutStream::write( int8 int8A )
{
    if( isText() )
        writeText( int8A );
    else if( !put( uint8( int8A ) ) )
        ert_raiseError( "void esm_OutStream::write( int8 int8A ): could not write int8" );
}

void esm_OutStream::write( bool boolA )
{
    if( isText() )
        write( boolA ? "true" : "false" );
    else if( !put( boolA ) )
        ert_raiseError( "void esm_OutStream::write( bool boolA ): could not write binary value" );
}

void esm_OutStream::writeHex( uint32 uint32A )
{
    char text[16];
    std::snprintf( text, sizeof text, "0X%X", uint32A );
    if( isText() )
        write( text );
    else
        writeBinary( &uint32A, sizeof uint32A, "writeHex", "uint32" );
}
