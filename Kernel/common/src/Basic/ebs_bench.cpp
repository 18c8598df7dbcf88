#include "ebs_ByteArr.h"
#include "ebs_lib.h"
#include "ebs_ScalarObj.h"
#include "esm_MemStream.h"

#include <benchmark/benchmark.h>
#include <cstring>
#include <memory>

// A model is mostly one large array; reading it should cost no more than a copy into fresh memory.
static constexpr int32 arraySize = 100 << 20;

static void CopyArray( benchmark::State& state )
{
    ebs_ByteArr bytes;
    bytes.size( arraySize );
    bytes.fill( 7 );
    for( auto _ : state )
    {
        const std::unique_ptr<uint8[]> copy( new uint8[arraySize] );
        std::memcpy( copy.get(), bytes.data(), arraySize );
        benchmark::DoNotOptimize( copy.get() );
    }
}
BENCHMARK( CopyArray )->Unit( benchmark::kMillisecond );

static void ReadArray( benchmark::State& state )
{
    ebs_initLibrary();
    ebs_ByteArr bytes, data;
    bytes.size( arraySize );
    bytes.fill( 7 );
    bytes.writeToMem( data, esm_IO_BINARY );
    for( auto _ : state )
    {
        esm_InMemStream in( data.data(), data.size(), esm_IO_AUTO );
        ebs_ObjectPtr object;
        object.load( in );
        benchmark::DoNotOptimize( object );
    }
}
BENCHMARK( ReadArray )->Unit( benchmark::kMillisecond );

static void ReadSmallObjects( benchmark::State& state )
{
    ebs_initLibrary();
    const int32 count = 100000;
    esm_OutMemStream out( esm_IO_BINARY );
    for( int32 i = 0; i < count; ++i )
        ebs_IntObj( i ).write( out );
    for( auto _ : state )
    {
        esm_InMemStream in( out.data(), out.length(), esm_IO_AUTO );
        for( int32 i = 0; i < count; ++i )
        {
            ebs_ObjectPtr object;
            object.load( in );
            benchmark::DoNotOptimize( object );
        }
    }
    state.SetItemsProcessed( state.iterations() * count );
}
BENCHMARK( ReadSmallObjects )->Unit( benchmark::kMillisecond );
