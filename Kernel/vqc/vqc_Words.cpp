#include "vqc_Words.h"

#include "ert_Error.h"
#include "evc_Words.h"

#include <algorithm>

uint32 vqc_wordSum( const uint32* dataA, int32 sizeA )
{
    return evc_Words{ dataA, std::max( sizeA, 0 ) }.sum();
}

uint32 vqc_wordParity( uint32 wordA )
{
    return uint32( __builtin_parity( wordA ) );
}

static void checkIndex( int32 indexA, int32 sizeA, const char* nameA, const char* signatureA )
{
    if( indexA < 0 || indexA >= sizeA )
        ert_raiseError( "%s:\n%s (%i) out of range [0, %i].\n", signatureA, nameA, indexA, sizeA - 1 );
}

void vqc_checksumSetup( uint32* dataA, int32 sizeA, int32 idxA )
{
    checkIndex( idxA, sizeA, "idxA", "void vqc_checksumSetup( uint32* dataA, int32 sizeA, int32 idxA )" );
    dataA[idxA] = 0;
    dataA[idxA] = evc_sumWord( dataA, sizeA );
}

// From the lowest bit up: the parity of the code itself, that of all bits, and then the exclusive-or of the places of
// all set bits, each a place in the word and the index of the word. A flipped bit changes it by its own place.
uint32 vqc_hammingParity( const uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA )
{
    constexpr int32 sizeLimit = 1 << 25;
    if( sizeA >= sizeLimit )
        ert_raiseError( "%s:\nArray size (%i) too large for encoding",
                        "uint32 vqc_hammingParity( const uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA )",
                        sizeA );
    uint32 all = 0, indexes = 0;
    for( int32 i = 0; i < sizeA; ++i )
        if( i != posIdxA && i != negIdxA )
        {
            all ^= dataA[i];
            indexes ^= vqc_wordParity( dataA[i] ) ? uint32( i ) : 0;
        }
    uint32 places = indexes << 5;
    for( uint32 bit = 0; bit < 32; ++bit )
        places ^= all >> bit & 1 ? bit : 0;
    const uint32 code = places << 2 | vqc_wordParity( all ) << 1;
    return code | vqc_wordParity( code );
}

void vqc_hammingSetup( uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA )
{
    const char* const signature = "void vqc_hammingSetup( uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA )";
    checkIndex( posIdxA, sizeA, "posIdxA", signature );
    checkIndex( negIdxA, sizeA, "negIdxA", signature );
    dataA[posIdxA] = vqc_hammingParity( dataA, sizeA, posIdxA, negIdxA );
    dataA[negIdxA] = -dataA[posIdxA];
}

namespace
{

struct Finding
{
    vqc_HammingResult result;
    uint32 code = 0; // as it was stored
    uint32 word = 0; // where the flipped bit is
    uint32 bit = 0;
};

} // namespace

static Finding find( const uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA )
{
    if( std::min( posIdxA, negIdxA ) < 0 || std::max( posIdxA, negIdxA ) >= sizeA )
        return { vqc_OUT_OF_RANGE };
    const uint32 first = dataA[posIdxA], second = -dataA[negIdxA];
    const bool isFirstSound = vqc_wordParity( first ) == 0, isSecondSound = vqc_wordParity( second ) == 0;
    if( first != second && isFirstSound == isSecondSound )
        return { vqc_DAMAGED };
    if( !isFirstSound && !isSecondSound )
        return { vqc_DAMAGED };

    const uint32 code = isFirstSound ? first : second;
    const uint32 change = vqc_hammingParity( dataA, sizeA, posIdxA, negIdxA ) ^ code;
    const uint32 word = change >> 7, bit = change >> 2 & 31;
    if( change < 2 )
        return { vqc_SOUND, code };
    if( ( change & 2 ) == 0 )
        return { vqc_DAMAGED };
    if( word >= uint32( sizeA ) )
        return { vqc_OUT_OF_RANGE };
    return { vqc_ONE_BIT, code, word, bit };
}

vqc_HammingResult vqc_hammingCheck( const uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA )
{
    return find( dataA, sizeA, posIdxA, negIdxA ).result;
}

vqc_HammingResult vqc_hammingRepair( uint32* dataA, int32 sizeA, int32 posIdxA, int32 negIdxA )
{
    const Finding finding = find( dataA, sizeA, posIdxA, negIdxA );
    if( finding.result == vqc_ONE_BIT )
        dataA[finding.word] ^= 1u << finding.bit;
    if( finding.result <= vqc_ONE_BIT && dataA[posIdxA] != -dataA[negIdxA] ) // one of the two is damaged itself
    {
        dataA[posIdxA] = finding.code;
        dataA[negIdxA] = -finding.code;
    }
    return finding.result;
}
