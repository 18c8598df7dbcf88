#include "eim_Sampling.h"

#include "eim_Clones.h"

eim_Stretch::eim_Stretch( int32 sourceSizeA, int32 sizeA ) : next( sourceSizeA > 1 ), firsts( sizeA ), weights( sizeA )
{
    const float ratio = float( sizeA ) / sourceSizeA;
    const float step = ratio < 1 ? 1 / ratio : ratio > 1 ? float( sourceSizeA - 1 ) / ( sizeA - 1 ) : 1;
    float position = 0;
    for( int32 i = 0; i < sizeA; ++i, position += step )
    {
        // Steps add up to a little more than there is.
        const int32 first = int32( position );
        const bool isInside = first + 1 < sourceSizeA;
        firsts[i] = isInside ? first : sourceSizeA - 1 - next;
        weights[i] = isInside ? position - first : 1;
    }
}

// In two steps: pairs of pixels are fetched one by one, then blended many at a time.
EIM_CLONES static void blendPairs( const uint16* pairsA, const float* weightsA, int32 countA, float* outA )
{
    for( int32 x = 0; x < countA; ++x )
        outA[x] = eim_blend( float( pairsA[x] & 255 ), float( pairsA[x] >> 8 ), weightsA[x] );
}

void eim_stretchRow( const uint8* rowA, const eim_Stretch& columnsA, float* outA )
{
    constexpr int32 block = 256;
    const int32 size = int32( columnsA.firsts.size() );
    for( int32 x = 0; x < size; x += block )
    {
        const int32 count = std::min( block, size - x );
        const int32* const firsts = columnsA.firsts.data() + x;
        uint16 pairs[block];
        for( int32 i = 0; i < count; ++i )
            pairs[i] = columnsA.next ? *reinterpret_cast<const eim_BytePair*>( rowA + firsts[i] ) : rowA[0] * 0x101;
        blendPairs( pairs, columnsA.weights.data() + x, count, outA + x );
    }
}

void eim_blendRows( const float* upperA, const float* lowerA, float weightA, int32* outA, int32 countA )
{
    for( int32 x = 0; x < countA; ++x )
        outA[x] = ebs_toInt32( eim_blend( upperA[x], lowerA[x], weightA ) );
}

EIM_CLONES void eim_blendRows( const float* upperA, const float* lowerA, float weightA, uint8* outA, int32 countA )
{
    for( int32 x = 0; x < countA; ++x )
        outA[x] = uint8( int32( eim_blend( upperA[x], lowerA[x], weightA ) ) );
}
