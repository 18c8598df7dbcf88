/*
 * Does the inner loops of stretching and warping for rows of pixels, mainly bytes. eim_Stretch
 * works out once where each result pixel comes from; eim_stretchRow() then blends along a source
 * row into floats, and eim_blendRows() blends two such rows into a result row. eim_warpRow() finds
 * its positions pixel by pixel instead and blends squares of four. The byte versions split the
 * work into blocks of 256, fetching first and calculating afterwards.
 */
#include "eim_Sampling.h"

#include "ert_Clones.h"

eim_Stretch::eim_Stretch( int32 sourceSizeA, int32 sizeA, eim_ImageType typeA )
    : next( sourceSizeA > 1 ), firsts( sizeA ), weights( sizeA )
{
    const bool isGray = typeA == eim_BYTE_IMAGE,
               isColored = typeA == eim_RGB_BYTE_IMAGE || typeA == eim_SEGM_LC_BYTE_IMAGE;
    const float ratio = float( sizeA ) / sourceSizeA;
    // Enlarged, the step makes the last position the last pixel: 2 pixels to 4 gives 1/3. A ratio
    // above 1 means at least two result pixels, so sizeA - 1 is not 0. Otherwise coloured pictures
    // divide the sizes directly, while the others take the reciprocal of a ratio that was already
    // rounded, which may differ in the last bit.
    const float step = ratio > 1   ? float( sourceSizeA - 1 ) / ( sizeA - 1 )
                       : isColored ? float( sourceSizeA ) / sizeA
                                   : 1 / ratio;
    float position = 0;
    for( int32 i = 0; i < sizeA; ++i, position += step )
    {
        // Steps add up to a little more than there is.
        const int32 first = int32( position );
        const bool isInside = first + 1 < sourceSizeA;
        // At the end the pair moves back by one and the second pixel gets all the weight, so that
        // firsts plus next stays inside.
        firsts[i] = isInside ? first : sourceSizeA - 1 - next;
        // Adding 1 first costs small positions their lowest bits, so the two forms are not
        // interchangeable.
        const float past = isGray ? position + 1 - float( first + 1 ) : position - float( first );
        weights[i] = isInside ? past : 1;
    }
}

// In two steps: pairs of pixels are fetched one by one, then blended many at a time.
ERT_CLONES static void blendPairs( const uint16* pairsA, const float* weightsA, int32 countA, float* outA )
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
        // The first pixel has to land in the low byte, where blendPairs() looks for it. A source
        // of one pixel has no second byte to read, so its value is put into both halves: 7 becomes
        // 0x0707.
        for( int32 i = 0; i < count; ++i )
            pairs[i] = columnsA.next ? *reinterpret_cast<const ert_BytePair*>( rowA + firsts[i] ) : rowA[0] * 0x101;
        blendPairs( pairs, columnsA.weights.data() + x, count, outA + x );
    }
}

void eim_blendRows( const float* upperA, const float* lowerA, float weightA, int32* outA, int32 countA )
{
    for( int32 x = 0; x < countA; ++x )
        outA[x] = ebs_toInt32( eim_blend( upperA[x], lowerA[x], weightA ) );
}

ERT_CLONES void eim_blendRows( const float* upperA, const float* lowerA, float weightA, uint8* outA, int32 countA )
{
    // The fraction is cut, not rounded: 99.9 gives 99. blendSquares() rounds instead.
    for( int32 x = 0; x < countA; ++x )
        outA[x] = uint8( int32( eim_blend( upperA[x], lowerA[x], weightA ) ) );
}

// As eim_sampleAt(), for many positions. The second pixel always is the next one: the border's has all of the weight or
// none of it.
ERT_CLONES static void findSamples( const float* positionsA, int32 sizeA, int32 countA, int32* firstsA,
                                    float* __restrict weightsA )
{
    const int32 last = sizeA - 1;
    for( int32 i = 0; i < countA; ++i )
    {
        // The limits keep far-off positions small enough for eim_rounded() and the conversion to
        // int32, yet still outside the image on their side.
        const float position = std::min( float( sizeA + 1 ), std::max( -2.0f, positionsA[i] ) );
        const float nearest = eim_rounded( float( position - 0.49999 ) );
        // Joined with & rather than &&, so that the loop has no branches and can run on many
        // values at once.
        const int32 first = int32( nearest ), isInside = ( first >= 0 ) & ( first < last ), isBehind = first >= last;
        // The pair must end at the last pixel at most. Of 5 pixels, position 4 gives the pair 3
        // and 4 with weight 1; position -1 gives 0 and 1 with weight 0.
        firstsA[i] = std::min( std::max( first, 0 ), last - 1 );
        weightsA[i] = float( isInside ) * ( position - nearest ) + float( isBehind );
    }
}

ERT_CLONES static void blendSquares( const uint16* upperA, const uint16* lowerA, const float* columnWeightsA,
                                     const float* rowWeightsA, int32 countA, uint8* outA )
{
    for( int32 i = 0; i < countA; ++i )
    {
        const float upper = eim_blend( float( upperA[i] & 255 ), float( upperA[i] >> 8 ), columnWeightsA[i] );
        const float lower = eim_blend( float( lowerA[i] & 255 ), float( lowerA[i] >> 8 ), columnWeightsA[i] );
        outA[i] = uint8( int32( eim_rounded( eim_blend( upper, lower, rowWeightsA[i] ) ) ) );
    }
}

void eim_warpRow( const uint8* sourceA, int32 widthA, int32 heightA, ets_Float2DVec positionA,
                  const ets_Float2DVec& stepA, uint8* outA, int32 countA )
{
    constexpr int32 block = 256;
    float xs[block], ys[block], columnWeights[block], rowWeights[block];
    int32 columns[block], rows[block];
    uint16 upper[block], lower[block];
    for( int32 x = 0; x < countA; x += block )
    {
        const int32 count = std::min( block, countA - x );
        // Positions are summed step by step, across blocks too, as in the plain loop of
        // eim_warp(). Multiplying instead would round differently.
        for( int32 i = 0; i < count; ++i, positionA += stepA )
        {
            xs[i] = positionA.x;
            ys[i] = positionA.y;
        }
        findSamples( xs, widthA, count, columns, columnWeights );
        findSamples( ys, heightA, count, rows, rowWeights );
        for( int32 i = 0; i < count; ++i )
        {
            // rows holds at most heightA - 2, so the row below exists. The source rows must follow
            // each other without a gap.
            const uint8* const pixel = sourceA + int64( rows[i] ) * widthA + columns[i];
            upper[i] = *reinterpret_cast<const ert_BytePair*>( pixel );
            lower[i] = *reinterpret_cast<const ert_BytePair*>( pixel + widthA );
        }
        blendSquares( upper, lower, columnWeights, rowWeights, count, outA + x );
    }
}
