#pragma once

#include "esm_FileStream.h"

// Streams that hand everything on to another one. The standard references open theirs at the first byte.
class esm_InStreamRef : public esm_InStream
{
public:
    esm_InStreamRef() { setIOType( esm_IO_ASCII ); }
    esm_InStreamRef& operator=( const esm_InStreamRef& otherA );
    void setHandle( int32 handleA ) { handleE = handleA; }

    bool eof() override { return streamE && streamE->eof(); }
    uint8 _get() override;
    uint8 _peek() override;
    void _putBack( uint8 byteA ) override;
    using esm_InStream::_read;
    int64 _read( void* bufA, int64 sizeA ) override;
    int64 _peek( void* bufA, int64 sizeA ) override;
    bool isOpen() const override { return handleE != unattached || ( streamE && streamE->isOpen() ); }
    int64 seekg( int64 indexA, int32 seekTypeA ) override;
    int64 tellg() override;
    int64 bytesLeft() override;

private:
    static constexpr int32 unattached = 1;
    esm_InStream& attach( const char* signatureA );

    esm_InStreamPtr streamE;
    int32 handleE = unattached;
};

class esm_OutStreamRef : public esm_OutStream
{
public:
    esm_OutStreamRef() = default;
    esm_OutStreamRef& operator=( const esm_OutStreamRef& otherA );
    void setHandle( int32 handleA ) { handleE = handleA; }

    void sync() override;
    bool _put( uint8 byteA ) override;
    int64 _write( const void* bufA, int64 sizeA ) override;
    int64 _write( const void* bufA, int64 typeSizeA, int64 sizeA ) override;
    bool isOpen() const override { return handleE != unattached || ( streamE && streamE->isOpen() ); }
    const char* fileName() const override { return streamE ? streamE->fileName() : nullptr; }
    const char* dirName() const override { return streamE ? streamE->dirName() : nullptr; }
    int64 seekp( int64 indexA, int32 seekTypeA ) override;
    int64 tellp() override;

private:
    static constexpr int32 unattached = 3;
    esm_OutStream& attach( const char* signatureA );

    ert_TmplPtr<esm_OutStream> streamE;
    int32 handleE = unattached;
};

extern esm_InStreamRef esm_cin;
extern esm_OutStreamRef esm_cout;
extern esm_OutStreamRef esm_cerr;
extern esm_OutStreamRef esm_cmsg;

// Starts the stream library; the standard references refuse to work before.
void esm_initLibrary();
