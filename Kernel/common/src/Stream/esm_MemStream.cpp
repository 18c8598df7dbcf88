#include "esm_MemStream.h"

#include <cstring>

bool esm_InMemStream::open( const void* blockA, int64 sizeA, esm_IOType ioTypeA )
{
    close();
    if( !blockA )
        ert_raiseError( "bool esm_InMemStream::open( const void* blockA, int64 sizeA, esm_IOType ioTypeA  ): "
                        "blockA is NULL" );
    blockE = static_cast<const uint8*>( blockA );
    sizeE = sizeA;
    setIOType( ioTypeA );
    return true;
}

void esm_InMemStream::close()
{
    blockE = nullptr;
    sizeE = indexE = 0;
}

uint8 esm_InMemStream::_get()
{
    if( indexE < sizeE )
        return blockE[indexE++];
    if( !blockE )
        ert_raiseError( "uint8 esm_InMemStream::_get(): stream is closed" );
    return 0;
}

uint8 esm_InMemStream::_peek()
{
    if( indexE < sizeE )
        return blockE[indexE];
    if( !blockE )
        ert_raiseError( "uint8 esm_InMemStream::_peek(): stream is closed" );
    return 0;
}

int64 esm_InMemStream::_read( void* bufA, int64 sizeA )
{
    const int64 size = _peek( bufA, sizeA );
    indexE += size;
    return size;
}

int64 esm_InMemStream::_peek( void* bufA, int64 sizeA )
{
    const int64 size = std::min( sizeA, bytesLeft() );
    if( size <= 0 )
        return 0;
    std::memcpy( bufA, blockE + indexE, size );
    return size;
}

int64 esm_InMemStream::seekg( int64 indexA, int32 seekTypeA )
{
    if( seekTypeA == esm_SEEK_START )
        indexE = std::max<int64>( indexA, 0 );
    if( seekTypeA == esm_SEEK_CURRENT )
        indexE = std::max<int64>( indexE + indexA, 0 );
    if( seekTypeA == esm_SEEK_END )
        indexE = std::max<int64>( sizeE + indexA, 0 );
    return indexE;
}

bool esm_OutMemStream::open( esm_IOType ioTypeA )
{
    close();
    newBlock();
    setIOType( ioTypeA );
    return true;
}

void esm_OutMemStream::close()
{
    blocksE.clear();
    currentE = nullptr;
    fullE = indexE = 0;
}

void esm_OutMemStream::newBlock()
{
    fullE += indexE;
    indexE = 0;
    currentE = &blocksE.append();
    currentE->size( 4096 );
}

uint8* esm_OutMemStream::data()
{
    if( !isOpen() )
        return nullptr;
    if( blocksE.size() > 1 )
    {
        Block& merged = blocksE.insert( 0 );
        merged.size( int32( length() ) );
        uint8* next = merged.data();
        for( int32 i = 1; i < blocksE.size(); ++i )
        {
            const Block& block = blocksE[i];
            next = std::copy_n( block.data(), &block == currentE ? indexE : block.size(), next );
        }
        blocksE.size( 1 );
        currentE = &merged;
        indexE += fullE;
        fullE = 0;
    }
    return currentE->data();
}

bool esm_OutMemStream::_put( uint8 byteA )
{
    if( !isOpen() )
        ert_raiseError( "bool esm_OutMemStream::_put( uint8 byteA ): stream is closed" );
    if( indexE == currentE->size() )
        newBlock();
    currentE->data()[indexE++] = byteA;
    return true;
}

int64 esm_OutMemStream::_write( const void* bufA, int64 sizeA )
{
    if( !isOpen() )
        ert_raiseError( "int64 esm_OutMemStream::_write( const void* bufA, int64 sizeA ): stream is closed" );
    const auto* next = static_cast<const uint8*>( bufA );
    for( int64 left = sizeA; left > 0; )
    {
        if( indexE == currentE->size() )
            newBlock();
        const int64 size = std::min( left, currentE->size() - indexE );
        std::memcpy( currentE->data() + indexE, next, size );
        next += size;
        indexE += size;
        left -= size;
    }
    return sizeA;
}

int64 esm_OutMemStream::seekp( int64, int32 )
{
    ert_raiseNotImplementedError( "int64 esm_OutMemStream::seekp( int64, int32 ): the function is not available for "
                                  "output memory stream" );
}
