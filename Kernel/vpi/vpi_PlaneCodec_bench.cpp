/*
 * Times encoding and decoding of a made-up picture of 200 x 240 pixels and, where the header of
 * libjpeg is found, the same work done by that library as a yardstick. Every benchmark uses the
 * picture from crop, so the figures can be compared. Pictures to encode and bytes to decode are
 * prepared before the timed loops.
 */
#include "vpi_PlaneCodec.h"

#include "eim_ByteImage.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <vector>
#if __has_include( <jpeglib.h> )
#include <cstdio> // which the next one takes for granted
#include <jpeglib.h>
#define HAS_JPEG
#endif

// A crop as pre-cues hold it: smooth shapes and some noise.
static eim_ByteImage crop()
{
    eim_ByteImage image( 200, 240 );
    uint32 random = 1;
    for( int32 y = 0; y < image.height(); ++y )
        for( int32 x = 0; x < image.width(); ++x )
        {
            // The fixed seed gives the same noise in each run. The top 3 bits add 0 to 7, so
            // pixels stay between 40 and 207 and the cast never wraps.
            random = random * 1664525 + 1013904223;
            image.row( y )[x] =
                uint8( 120 + 80 * std::sin( 0.07 * x + 0.03 * y ) * std::cos( 0.09 * y ) + ( random >> 29 ) );
        }
    return image;
}

static void Encode( benchmark::State& state )
{
    const eim_ByteImage image = crop();
    ebs_ByteArr bytes;
    for( auto _ : state )
        vpi_encode( {}, image, bytes );
}
BENCHMARK( Encode );

static void Decode( benchmark::State& state )
{
    ebs_ByteArr bytes;
    vpi_encode( {}, crop(), bytes );
    eim_ByteImage image;
    for( auto _ : state )
        vpi_decode( {}, bytes, image );
}
BENCHMARK( Decode );

#ifdef HAS_JPEG
static std::vector<uint8> jpegOf( const eim_ByteImage& imageA )
{
    jpeg_compress_struct jpeg;
    jpeg_error_mgr errors;
    // The error handler has to be in place before the compressor is created, as creating it may
    // already report errors.
    jpeg.err = jpeg_std_error( &errors );
    jpeg_create_compress( &jpeg );
    static uint8 buffer[65536];
    uint8* out = buffer;
    unsigned long size = sizeof buffer;
    jpeg_mem_dest( &jpeg, &out, &size );
    jpeg.image_width = JDIMENSION( imageA.width() );
    jpeg.image_height = JDIMENSION( imageA.height() );
    jpeg.input_components = 1;
    jpeg.in_color_space = JCS_GRAYSCALE;
    jpeg_set_defaults( &jpeg );
    jpeg_start_compress( &jpeg, TRUE );
    for( int32 y = 0; y < imageA.height(); ++y )
    {
        // libjpeg asks for rows that are not const, though it only reads them when compressing.
        auto* row = const_cast<uint8*>( imageA.row( y ) );
        jpeg_write_scanlines( &jpeg, &row, 1 );
    }
    // Finishing flushes the last bytes and sets out and size, so the result is copied only after
    // it.
    jpeg_finish_compress( &jpeg );
    jpeg_destroy_compress( &jpeg );
    return std::vector<uint8>( out, out + size );
}

static void Encode_Jpeg( benchmark::State& state )
{
    const eim_ByteImage image = crop();
    for( auto _ : state )
        benchmark::DoNotOptimize( jpegOf( image ) );
}
BENCHMARK( Encode_Jpeg );

static void Decode_Jpeg( benchmark::State& state )
{
    const std::vector<uint8> bytes = jpegOf( crop() );
    eim_ByteImage image( 200, 240 );
    for( auto _ : state )
    {
        // Set up and destroyed within the loop, so that its cost counts just as jpegOf counts it
        // for encoding.
        jpeg_decompress_struct jpeg;
        jpeg_error_mgr errors;
        jpeg.err = jpeg_std_error( &errors );
        jpeg_create_decompress( &jpeg );
        jpeg_mem_src( &jpeg, bytes.data(), bytes.size() );
        jpeg_read_header( &jpeg, TRUE );
        jpeg_start_decompress( &jpeg );
        // jpeg_read_scanlines moves output_scanline on, which ends the loop.
        while( jpeg.output_scanline < jpeg.output_height )
        {
            uint8* row = image.row( int32( jpeg.output_scanline ) );
            jpeg_read_scanlines( &jpeg, &row, 1 );
        }
        jpeg_finish_decompress( &jpeg );
        jpeg_destroy_decompress( &jpeg );
    }
}
BENCHMARK( Decode_Jpeg );
#endif
