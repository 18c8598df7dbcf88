/*
 * Packs a byte image into a byte array and unpacks it again, patch by patch. Both directions go
 * through forEachPatch, which fixes the order of the patches and of the pixels in them, so the
 * stream holds no positions. It holds no width or height either: the caller must size the image
 * before eim_unpackPatches fills it.
 */
#include "eim_PatchCodec.h"

#include "ebs_Number.h"

static const int32 side = 4;

int64 eim_patchCount( int32 widthA, int32 heightA )
{
    return ( int64( widthA ) + side - 1 ) / side * ( ( int64( heightA ) + side - 1 ) / side );
}

// Calls workA( pixels, count ) for each patch, its pixels row by row; a false result ends it.
template<class Pixel, class Work>
static bool forEachPatch( Pixel* dataA, int32 widthA, int32 heightA, const Work& workA )
{
    for( int32 top = 0; top < heightA; top += side )
        for( int32 left = 0; left < widthA; left += side )
        {
            Pixel* pixels[side * side];
            int32 count = 0;
            for( int32 y = top; y < std::min( top + side, heightA ); ++y )
                for( int32 x = left; x < std::min( left + side, widthA ); ++x )
                    pixels[count++] = dataA + int64( y ) * widthA + x;
            if( !workA( pixels, count ) )
                return false;
        }
    return true;
}

ebs_ByteArr eim_packPatches( const eim_TmplImage<uint8>& imageA )
{
    ebs_ByteArr bytes;
    // Room for the worst case, two bytes of header and 16 pixels of 8 bits; the array is cut to
    // its real length at the end. With sides of 32767 this is 8192 * 8192 * 18 = 1207959552, which
    // still fits an int32.
    bytes.size( int32( eim_patchCount( imageA.width(), imageA.height() ) * ( 2 + side * side ) ) );
    uint8* out = bytes.begin();
    const auto pack = [&out]( const uint8* const* pixelsA, int32 countA )
    {
        uint8 least = 255, greatest = 0;
        for( int32 i = 0; i < countA; ++i )
        {
            least = std::min( least, *pixelsA[i] );
            greatest = std::max( greatest, *pixelsA[i] );
        }
        // Values from 10 to 13 differ by 3 and need 2 bits, so a full patch takes 2 + 4 bytes
        // instead of 16.
        const int32 bits = ebs_bitLength( greatest - least );
        *out++ = uint8( bits );
        *out++ = least;
        uint32 pending = 0;
        int32 pendingBits = 0;
        for( int32 i = 0; i < countA; ++i )
        {
            pending = pending << bits | uint32( *pixelsA[i] - least );
            pendingBits += bits;
            if( pendingBits >= 8 )
                *out++ = uint8( pending >> ( pendingBits -= 8 ) );
        }
        // The last bits move to the top of their byte, so the next patch starts on a byte
        // boundary.
        if( pendingBits )
            *out++ = uint8( pending << ( 8 - pendingBits ) );
        return true;
    };
    forEachPatch( imageA.data(), imageA.width(), imageA.height(), pack );
    bytes.size( int32( out - bytes.begin() ) );
    return bytes;
}

bool eim_unpackPatches( const ebs_ByteArr& bytesA, eim_TmplImage<uint8>& imageA )
{
    const uint8 *in = bytesA.begin(), *const end = bytesA.end();
    const auto unpack = [&in, end]( uint8* const* pixelsA, int32 countA )
    {
        if( end - in < 2 )
            return false;
        const int32 bits = *in++;
        const uint8 least = *in++;
        // This covers all reads of the loop below, which has no check of its own. More than 8 bits
        // cannot be allowed, as the loop fetches at most one byte per pixel. On failure the
        // patches before this one are already written.
        if( bits > 8 || end - in < ( countA * bits + 7 ) / 8 )
            return false;
        const uint32 mask = ( 1u << bits ) - 1;
        uint32 pending = 0;
        int32 pendingBits = 0;
        for( int32 i = 0; i < countA; ++i )
        {
            if( pendingBits < bits )
            {
                pending = pending << 8 | *in++;
                pendingBits += 8;
            }
            pendingBits -= bits;
            *pixelsA[i] = uint8( least + ( pending >> pendingBits & mask ) );
        }
        return true;
    };
    return forEachPatch( imageA.data(), imageA.width(), imageA.height(), unpack );
}
