#pragma once

#include "ert_TmplList.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

// Reads a block of memory in place. The caller keeps it alive.
class esm_InMemStream : public esm_InStream
{
public:
    esm_InMemStream() = default;
    esm_InMemStream( const void* blockA, int64 sizeA, esm_IOType ioTypeA ) { open( blockA, sizeA, ioTypeA ); }

    bool open( const void* blockA, int64 sizeA, esm_IOType ioTypeA );
    void close();

    bool eof() override { return indexE >= sizeE; }
    uint8 _get() override;
    uint8 _peek() override;
    void _putBack( uint8 ) override { seekg( -1, esm_SEEK_CURRENT ); }
    using esm_InStream::_read;
    int64 _read( void* bufA, int64 sizeA ) override;
    int64 _peek( void* bufA, int64 sizeA ) override;
    bool isOpen() const override { return blockE; }
    int64 seekg( int64 indexA, int32 seekTypeA ) override;
    int64 tellg() override { return indexE; }
    int64 bytesLeft() override { return indexE < sizeE ? sizeE - indexE : 0; }

private:
    const uint8* blockE = nullptr;
    int64 sizeE = 0;
    int64 indexE = 0;
};

// Writes into memory that grows block by block.
class esm_OutMemStream : public esm_OutStream
{
public:
    explicit esm_OutMemStream( esm_IOType ioTypeA ) { open( ioTypeA ); }

    bool open( esm_IOType ioTypeA );
    void close();
    int64 length() const { return fullE + indexE; }
    uint8* data(); // all bytes in a row; they belong to the stream

    bool _put( uint8 byteA ) override;
    using esm_OutStream::_write;
    int64 _write( const void* bufA, int64 sizeA ) override;
    bool isOpen() const override { return currentE; }
    int64 seekp( int64 indexA, int32 seekTypeA ) override;
    int64 tellp() override { return length(); }

private:
    using Block = ert_TmplArr<uint8>;
    void newBlock();

    ert_TmplList<Block> blocksE;
    Block* currentE = nullptr; // the last one
    int64 fullE = 0;           // bytes in the blocks before the current one
    int64 indexE = 0;          // bytes in the current one
};
