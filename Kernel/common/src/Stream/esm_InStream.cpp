#include "esm_InStream.h"

#include <cmath>
#include <cstring>
#include <limits>
#include <type_traits>

static bool contains( const char* bytesA, char byteA )
{
    return byteA && std::strchr( bytesA, byteA );
}

int64 esm_InStream::_read( void* bufA, int64 sizeA )
{
    int64 done = 0;
    for( auto* bytes = static_cast<uint8*>( bufA ); done < sizeA && !eof(); ++done )
        bytes[done] = get();
    return done;
}

int64 esm_InStream::_peek( void*, int64 )
{
    ert_raiseNotImplementedError( "int64 esm_InStream::_peek( void*, int64 ): function is not implemented" );
}

uint8 esm_InStream::get()
{
    const uint8 byte = _get();
    if( byte == '\n' )
        ++lineE;
    return byte;
}

void esm_InStream::putBack( uint8 byteA )
{
    if( byteA == '\n' )
        --lineE;
    _putBack( byteA );
}

bool esm_InStream::get( char& cA )
{
    if( eof() )
        return false;
    cA = char( get() );
    return true;
}

void esm_InStream::setIOType( esm_IOType ioTypeA )
{
    ioTypeE = ioTypeA == esm_IO_AUTO ? detectIOType() : ioTypeA;
    lineE = 0;
}

esm_IOType esm_InStream::detectIOType()
{
    isLegacyE = false;
    if( const char* name = fileName() )
    {
        const char* dot = std::strrchr( name, '.' );
        esm_IOType pictureType;
        if( esm_ioTypeOfExtension( dot ? dot + 1 : "", pictureType ) )
            return pictureType;
    }

    uint8 head[7] = {};
    const int64 size = _read( head, sizeof head );
    seekg( -size, esm_SEEK_CURRENT );
    if( size == 0 )
        return esm_IO_ASCII;
    if( head[0] == 0 )
    {
        if( head[1] < esm_IO_BINARY || head[1] > esm_IO_PPM )
            parseError( "void esm_InStream::detectIOType(): io type %i is unknown", head[1] );
        return esm_IOType( head[1] );
    }
    if( head[0] <= 3 )
    {
        isLegacyE = true;
        return esm_IOType( head[0] + 2 );
    }
    if( !std::memcmp( head, "II*\0", 4 ) || !std::memcmp( head, "MM\0*", 4 ) )
        return esm_IO_TIFF;
    // "BM", the file's size and a reserved byte
    if( !std::memcmp( head, "BM", 2 ) && size == sizeof head && head[6] == 0 )
        return esm_IO_BMP;
    return esm_IO_ASCII;
}

template<class T>
void esm_InStream::readValue( T& valueA, const char* typeA )
{
    if( !isText() )
    {
        if( _read( &valueA, sizeof valueA ) != sizeof valueA )
            parseError( "void esm_InStream::read( %s& %sA ): could not read binary value", typeA, typeA );
    }
    else if constexpr( std::is_floating_point_v<T> )
        valueA = T( readDouble() );
    else if constexpr( std::is_signed_v<T> )
        valueA = T( readInt64() );
    else
        valueA = T( readUInt64() );
}

void esm_InStream::read( uint8& uint8A )
{
    uint8A = isText() ? uint8( readUInt64() ) : get();
}
void esm_InStream::read( int8& int8A )
{
    int8A = isText() ? int8( readInt64() ) : int8( get() );
}
void esm_InStream::read( uint16& uint16A )
{
    readValue( uint16A, "uint16" );
}
void esm_InStream::read( int16& int16A )
{
    readValue( int16A, "int16" );
}
void esm_InStream::read( uint32& uint32A )
{
    readValue( uint32A, "uint32" );
}
void esm_InStream::read( int32& int32A )
{
    readValue( int32A, "int32" );
}
void esm_InStream::read( int64& int64A )
{
    readValue( int64A, "int64" );
}
void esm_InStream::read( float& floatA )
{
    readValue( floatA, "float" );
}
void esm_InStream::read( double& doubleA )
{
    readValue( doubleA, "double" );
}

void esm_InStream::read( bool& boolA )
{
    if( isText() )
        readBoolAscii( boolA );
    else
        boolA = get() != 0;
}

int32 esm_InStream::count( int64 leastBytesA )
{
    int32 count;
    read( count );
    covers( count, leastBytesA );
    return count;
}

int32 esm_InStream::count64( int64 leastBytesA )
{
    int64 count;
    read( count );
    covers( count, leastBytesA );
    if( count != int32( count ) )
        parseError( "%lli elements are too many", count );
    return int32( count );
}

void esm_InStream::covers( int64 countA, int64 leastBytesA )
{
    const int64 least = isText() ? 1 : leastBytesA;
    const int64 left = bytesLeft();
    if( countA < 0 || ( least > 0 && countA > left / least ) )
        parseError( "%lli elements are announced, but only %lli bytes follow", countA, left );
}

void esm_InStream::allows( int64 bytesA )
{
    const int64 most = 256 << 20;
    if( bytesA < 0 || bytesA > most )
        parseError( "the data ask for %lli bytes of memory", bytesA );
}

void esm_InStream::skip( const char* whiteA, const char* commentA )
{
    for( char c; get( c ); )
    {
        if( contains( commentA, c ) )
            skipTo( '\n' );
        else if( !contains( whiteA, c ) )
        {
            putBack( uint8( c ) );
            return;
        }
    }
}

void esm_InStream::skipTo( char cA )
{
    for( char c; get( c ); )
    {
        if( c != cA )
            continue;
        putBack( uint8( c ) );
        return;
    }
}

void esm_InStream::readToken( char* bufA, int32 sizeA, const char* delimitersA )
{
    char* next = bufA;
    for( char c; next < bufA + sizeA - 1 && get( c ); *next++ = c )
    {
        if( !contains( delimitersA, c ) )
            continue;
        putBack( uint8( c ) );
        break;
    }
    *next = 0;
}

void esm_InStream::peekToken( char* bufA, int32 sizeA, const char* delimitersA )
{
    const int64 position = tellg();
    const int32 line = lineE;
    readToken( bufA, sizeA, delimitersA );
    seekg( position, esm_SEEK_START );
    lineE = line;
}

bool esm_InStream::accept( const char* textA )
{
    if( !textA )
        return true;
    skipWhite();
    const char* next = textA;
    for( char c; *next && get( c ); ++next )
    {
        if( c == *next )
            continue;
        putBack( uint8( c ) );
        break;
    }
    if( !*next )
        return true;
    while( next != textA )
        putBack( uint8( *--next ) );
    return false;
}

bool esm_InStream::isNext( const char* textA )
{
    if( !accept( textA ) )
        return false;
    if( textA )
        for( size_t i = std::strlen( textA ); i; --i )
            putBack( uint8( textA[i - 1] ) );
    return true;
}

void esm_InStream::expect( const char* textA )
{
    if( accept( textA ) )
        return;
    char found[64];
    readToken( found, sizeof found, "\r\n" );
    parseError( "reading  '%s'\nexpected '%s'", found, textA );
}

bool esm_InStream::acceptKey( const char* keyA )
{
    skipWhite();
    const int64 position = tellg();
    const int32 line = lineE;
    if( accept( keyA ) && accept( "=" ) )
        return true;
    seekg( position, esm_SEEK_START );
    lineE = line;
    return false;
}

void esm_InStream::parseError( const char* formatA, ... )
{
    char message[1024];
    va_list arguments;
    va_start( arguments, formatA );
    if( std::vsnprintf( message, sizeof message, formatA, arguments ) < 0 )
        *message = 0;
    va_end( arguments );

    const char* const frame = "esm_InStream parse error";
    const char* const file = fileName();
    if( isText() && file )
        ert_raiseError( "%s in file '%s', line %i:\n%s\n", frame, file, lineE + 1, message );
    if( isText() )
        ert_raiseError( "%s in line %i:\n%s\n", frame, lineE + 1, message );
    if( file )
        ert_raiseError( "%s in file '%s':\n%s\n", frame, file, message );
    ert_raiseError( "%s:\n%s\n", frame, message );
}

static int32 digitValue( uint8 byteA, int32 baseA )
{
    const int32 lower = byteA | 0x20;
    const int32 value = byteA >= '0' && byteA <= '9'   ? byteA - '0'
                        : lower >= 'a' && lower <= 'f' ? lower - 'a' + 10
                                                       : 16;
    return value < baseA ? value : -1;
}

template<class Number>
static Number readDigits( esm_InStream& inA, bool* isHexA, int32* digitsA )
{
    int32 base = 10;
    if( inA.peek() == '0' )
    {
        inA.get();
        if( ( inA.peek() | 0x20 ) == 'x' )
        {
            inA.get();
            base = 16;
        }
        else
            inA.putBack( '0' );
    }
    if( isHexA )
        *isHexA = base == 16;

    Number value = 0;
    int32 digits = 0;
    for( int32 digit; ( digit = digitValue( inA.peek(), base ) ) >= 0; ++digits )
    {
        value = value * base + digit;
        inA.get();
    }
    if( digits && inA.peek() <= 1 && !inA.eof() )
        inA.get(); // the end of a text that lies in memory with its terminator
    if( digitsA )
        *digitsA = digits;
    return value;
}

uint64 esm_InStream::readInteger( bool* isHexA, int32* digitsA )
{
    return readDigits<uint64>( *this, isHexA, digitsA );
}

int32 esm_InStream::readSign()
{
    skipWhite();
    const uint8 sign = peek();
    if( sign == '+' || sign == '-' )
        get();
    return sign == '-' ? -1 : 1;
}

int32 esm_InStream::readExponent()
{
    if( ( peek() | 0x20 ) != 'e' )
        return 0;
    get();
    const int32 sign = readSign();
    return sign * int32( readInteger( nullptr, nullptr ) );
}

uint64 esm_InStream::readUInt64()
{
    return readSign() < 0 ? 0 : readInteger( nullptr, nullptr );
}

int64 esm_InStream::readInt64()
{
    const int64 sign = readSign();
    return sign * int64( readInteger( nullptr, nullptr ) );
}

// The digits behind a point. Those past the 19th that counts change no double and would not fit.
double esm_InStream::readFraction()
{
    const uint64 full = 1'000'000'000'000'000'000;
    uint64 value = 0;
    int32 places = 0;
    for( int32 digit; ( digit = digitValue( peek(), 10 ) ) >= 0; get() )
    {
        if( value >= full )
            continue;
        value = value * 10 + digit;
        ++places;
    }
    return double( value ) * std::pow( 0.1, places );
}

double esm_InStream::readDouble()
{
    const int32 sign = readSign();
    if( peek() == 'i' && accept( "inf" ) ) // these two are written, too
        return sign * std::numeric_limits<double>::infinity();
    if( peek() == 'n' && accept( "nan" ) )
        return std::numeric_limits<double>::quiet_NaN();
    bool isHex;
    double value = readDigits<double>( *this, &isHex, nullptr ); // may have more digits than fit into an integer
    if( isHex )
        return sign * value;
    if( peek() == '.' )
    {
        get();
        value += readFraction();
    }
    const int32 exponent = readExponent();
    return exponent ? sign * value * std::pow( 10, exponent ) : sign * value;
}

void esm_InStream::readBoolAscii( bool& boolA )
{
    skipWhite();
    for( const char* word : { "0", "FALSE", "false" } )
        if( accept( word ) )
        {
            boolA = false;
            return;
        }
    for( const char* word : { "1", "TRUE", "true" } )
        if( accept( word ) )
        {
            boolA = true;
            return;
        }
    esm_raiseError( "bool esm_InStream::readBoolAscii( bool& boolA ): could not read boolean from stream" );
}
