#pragma once

#include "ert_RefCounter.h"
#include "esm_IOType.h"

// A source of bytes from which objects read themselves. What comes in is trusted by nobody: count(), covers() and
// allows() stand between a number from the data and the memory that it sizes; whatever makes no sense is a
// parseError().
class esm_InStream : public ert_RefCounter
{
public:
    // What a concrete stream offers. Bytes at the end are 0.
    virtual bool eof() = 0;
    virtual uint8 _get() = 0;
    virtual uint8 _peek() = 0;
    virtual void _putBack( uint8 byteA ) = 0; // the byte read last
    virtual int64 _read( void* bufA, int64 sizeA );
    virtual int64 _peek( void* bufA, int64 sizeA );
    virtual bool isOpen() const = 0;
    esm_InStream& operator=( const esm_InStream& ) { return *this; }
    virtual const char* fileName() const { return nullptr; }
    virtual const char* dirName() const { return nullptr; }
    virtual int32 handle() const { return 0; }
    virtual int64 seekg( int64 indexA, int32 seekTypeA ) = 0;
    virtual int64 tellg() = 0;
    virtual int64 bytesLeft() = 0;

    esm_IOType ioType() const { return ioTypeE; }
    void setIOType( esm_IOType ioTypeA );
    bool isText() const { return ioTypeE == esm_IO_ASCII; }
    bool isLegacy() const { return isLegacyE; } // binary data that begin as older versions wrote them

    uint8 get();
    uint8 peek() { return _peek(); }
    void putBack( uint8 byteA );
    bool get( char& cA ); // false at the end
    int64 readBytes( void* bufA, int64 sizeA ) { return _read( bufA, sizeA ); }
    int64 _read( void* bufA, int64 typeSizeA, int64 sizeA ) { return _read( bufA, typeSizeA * sizeA ); }
    int64 peekRaw( void* bufA, int64 typeSizeA, int64 sizeA ) { return _peek( bufA, typeSizeA * sizeA ); }

    // Numbers and flags, in the form of the stream.
    void read( uint8& uint8A );
    void read( int8& int8A );
    void read( char& charA ) { charA = char( get() ); }
    void read( bool& boolA );
    void read( uint16& uint16A );
    void read( int16& int16A );
    void read( uint32& uint32A );
    void read( int32& int32A );
    void read( int64& int64A );
    void read( float& floatA );
    void read( double& doubleA );

    // Reads a count of elements, of which each takes that many bytes at least in binary data (and one in text).
    int32 count( int64 leastBytesA );
    int32 count64( int64 leastBytesA );             // the same of a count that is stored in 64 bits
    void covers( int64 countA, int64 leastBytesA ); // parse error unless so many elements can follow
    void allows( int64 bytesA ); // parse error when data ask for more memory than that without holding it (256 MB)

    // Words of the text form. White space and comments, from '#' to the line's end, may stand before each.
    bool accept( const char* textA ); // takes the text if it comes next
    bool isNext( const char* textA );
    void expect( const char* textA );
    bool acceptKey( const char* keyA ); // takes the key and the '=' behind it, so "step" is not found in "steps ="
    [[noreturn]] void parseError( const char* formatA, ... ) __attribute__( ( format( printf, 2, 3 ) ) );

    void skip( const char* whiteA, const char* commentA );
    void skipSpace() { skip( " \t\n\r", "" ); }
    void skipBlanks() { skip( " \t", "" ); }
    void skipWhite() { skip( " \t\n\r", "#" ); }
    void skipTo( char cA );
    void readToken( char* bufA, int32 sizeA, const char* delimitersA );
    void peekToken( char* bufA, int32 sizeA, const char* delimitersA );

    uint64 readInteger( bool* isHexA, int32* digitsA );
    int32 readSign();
    int32 readExponent();
    uint64 readUInt64();
    int64 readInt64();
    double readDouble();
    void readBoolAscii( bool& boolA );

protected:
    esm_InStream() = default;
    esm_InStream( const esm_InStream& ) = delete;

private:
    esm_IOType detectIOType();
    double readFraction();
    template<class T>
    void readValue( T& valueA, const char* typeA );

    esm_IOType ioTypeE = esm_IO_AUTO;
    bool isLegacyE = false;
    int32 lineE = 0; // line ends passed
};
