#pragma once

#include "ert_RefCounter.h"
#include "esm_IOType.h"

// A destination of bytes into which objects write themselves. A write that fails raises an error.
class esm_OutStream : public ert_RefCounter
{
public:
    // What a concrete stream offers.
    virtual void sync() {}
    virtual bool _put( uint8 byteA ) = 0;
    virtual int64 _write( const void* bufA, int64 sizeA ); // the bytes as they are, without indentation
    virtual int64 _write( const void* bufA, int64 typeSizeA, int64 sizeA ) { return _write( bufA, typeSizeA * sizeA ); }
    virtual bool isOpen() const = 0;
    esm_OutStream& operator=( const esm_OutStream& ) { return *this; }
    virtual const char* fileName() const { return nullptr; }
    virtual const char* dirName() const { return nullptr; }
    virtual int32 handle() const { return 0; }
    virtual int64 seekp( int64 indexA, int32 seekTypeA ) = 0;
    virtual int64 tellp() = 0;

    esm_IOType ioType() const { return ioTypeE; }
    void setIOType( esm_IOType ioTypeA );
    bool isText() const { return ioTypeE == esm_IO_ASCII; }

    // Text lines between these begin with one more TAB.
    void incIndent() { ++indentE; }
    void decIndent() { --indentE; }

    bool put( uint8 byteA );
    esm_OutStream& endl();
    esm_OutStream& flush();
    int64 writeBytes( const void* bufA, int64 sizeA ) { return _write( bufA, sizeA ); }
    int64 write( const void* bufA, int64 typeSizeA, int64 sizeA ) { return _write( bufA, typeSizeA, sizeA ); }

    void write( const char* stringA ); // the characters, in text and in binary data
    void write( uint8 uint8A );
    void write( int8 int8A );
    void write( bool boolA );
    void write( uint16 uint16A );
    void write( int16 int16A );
    void write( uint32 uint32A );
    void write( int32 int32A );
    void write( int64 int64A );
    void write( float floatA );
    void write( double doubleA );
    void writeHex( uint32 uint32A );

protected:
    esm_OutStream() = default;
    esm_OutStream( const esm_OutStream& ) = delete;

private:
    template<class T>
    void writeText( T valueA );
    template<class T>
    void writeValue( T valueA, const char* typeA );
    void writeBinary( const void* valueA, int64 sizeA, const char* functionA, const char* typeA );

    esm_IOType ioTypeE = esm_IO_ASCII;
    int32 indentE = 0;
    bool isLineStartE = true;
};
