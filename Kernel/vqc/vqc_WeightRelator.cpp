/*
 * Compares quantised cues by a weighted sum of products, each value taken as its distance from the
 * middle of its range. init() checks the tables once and lays the weights out in the order in
 * which the sums read them; weights() makes sure that this has happened. A template passes the
 * checks in sim(), then rawSim() picks the sum for 4 bits or the general one, and mapped() applies
 * norms, factor and map. When a check fails, refuse() uses the same findings as isConsistent() to
 * name the cause.
 */
#include "vqc_WeightRelator.h"

#include "ebs_Number.h"
#include "ebs_ObjectSet.h"
#include "ebs_ScalarObj.h"
#include "ert_Clones.h"
#include "vqc_Cue.h"
#include "vqc_Words.h"

#include <cmath>
#include <numeric>

// Values of 4 bits are compared in blocks of 8 words, first the lower halves of all bytes, then the upper ones.
static constexpr int32 blockWords = 8, blockBytes = 32, blockValues = 64;

// Value i sits in half i % 2 of its byte, so its weight goes to the lower or upper 32 places of
// its block: for i = 67 that is 64 + 32 + 1 = 97. Bytes must lie in memory with the lowest of a
// word first. The places up to the next multiple of 64 keep weight 0, so that padding adds nothing
// to the sum.
static ebs_FloatArr inBlocks( const ebs_FloatArr& weightsA, int32 countA )
{
    ebs_FloatArr arr;
    arr.size( ( countA + blockValues - 1 ) / blockValues * blockValues );
    arr.fill( 0 );
    for( int32 i = 0; i < countA; ++i )
    {
        const int32 inBlock = i % blockValues, half = i % 2;
        arr[i - inBlock + half * blockBytes + inBlock / 2] = weightsA[i];
    }
    return arr;
}

// Raises the weights to a power that brings them nearer to one another. Their mean stays.
static void level( ebs_FloatArr& weightsA, double exponentA )
{
    const float oldMean = weightsA.mean();
    for( float& weight : weightsA )
        weight = float( std::pow( weight, exponentA ) );
    const float newMean = weightsA.mean();
    // With a mean of 0 no factor could bring the old one back, and the division would fail. As an
    // example, 1 to 8 with exponent 0 become 1 each and then 4.5.
    if( newMean != 0 )
        for( float& weight : weightsA )
            weight *= oldMean / newMean;
}

void vqc_WeightRelator::init() const
{
    // The exponent is at least 1 once the tables are laid out, so it also serves as the mark that
    // this is done.
    if( weightsE->bits )
        return;
    const ebs_String signature( "void %s::init() const", classId().name() );
    const ert_Check check{ signature.text() };
    const auto* const data = dataE.as<ebs_ObjectSet>();
    check( data, "dataE must be ebs_ObjectSet" );
    check( data->contains( 0 ), "weight array missing" );
    check( data->contains( 1 ), "quantum exponent missing" );
    Weights weights;
    weights.bits = data->objectRef( 1 ).object<ebs_IntObj>().value();
    // 0 from requiredBits() means that each width will do.
    if( requiredBits() && weights.bits != requiredBits() )
        ert_raiseError( "%s:\nquantum exponent '%i' must be %i", signature.text(), weights.bits, requiredBits() );
    check( weights.bits >= 1 && weights.bits <= 31, "the quantum exponent must be 1 to 31" );
    // Only sumOfNibbles() reads the weights for whole words, so other widths may not have any.
    check( groupFractionE >= 0 && groupFractionE <= 1 && ( groupFractionE == 0 || weights.bits == 4 ),
           "the group fraction must be 0 to 1, and 0 unless the values have 4 bits" );
    // sumOfNibbles() shifts an int32 by up to this number, and a shift by 32 is undefined.
    check( trmThrArrE.size() < 32, "there are more than 31 termination thresholds" );
    check( !applyInternalDeltaE || data->contains( 2 ), "delta term missing" );
    if( applyInternalDeltaE )
        weights.delta = data->objectRef( 2 ).object<ebs_FloatObj>().value();

    ebs_FloatArr arr = data->objectRef( 0 ).object<ebs_FloatArr>();
    level( arr, unbiasExpE );
    // Values do not cross words: 13 bits give 2 values a word. Weights behind the last full word
    // are not used, so 60 weights at 4 bits count for 7 words.
    weights.packSize = 32 / weights.bits;
    weights.wordCount = arr.size() / weights.packSize;
    // With 16 words and a fraction of 0.75 the first 4 keep a weight for each value. The others
    // take that of their first value.
    weights.singleCount = ebs_toInt32( weights.wordCount * ( 1 - double( groupFractionE ) ) );
    for( int32 word = weights.singleCount; word < weights.wordCount; ++word )
        weights.ofWords.append( arr[word * weights.packSize] );
    weights.ofValues = weights.bits == 4 ? inBlocks( arr, weights.singleCount * weights.packSize ) : arr;
    *weightsE = std::move( weights );
}

// The way to the tables for whoever cannot know that init() has run. The sums below read weightsE
// directly and count on their caller to have come through here.
const vqc_WeightRelator::Weights& vqc_WeightRelator::weights() const
{
    if( !dataE )
        ert_raiseError( "%s:\nrelator was not initialized",
                        "const vqc_WeightRelator::Weights& vqc_WeightRelator::weights() const" );
    init();
    return *weightsE;
}

// The product of two values, each as twice its distance from the middle.
static int32 nibbleProduct( uint32 nibble1A, uint32 nibble2A )
{
    // Twice the distance keeps this in whole numbers: 15 and 15 give 225, 15 and 0 give -225. The
    // sum becomes 4 times too large by that, which rawSim() takes back. The mask lets callers
    // shift without clearing the upper bits.
    return ( 2 * int32( nibble1A & 15 ) - 15 ) * ( 2 * int32( nibble2A & 15 ) - 15 );
}

static int32 wordProduct( uint32 word1A, uint32 word2A )
{
    int32 sum = 0;
    for( int32 shift = 0; shift < 32; shift += 4 )
        sum += nibbleProduct( word1A >> shift, word2A >> shift );
    return sum;
}

// A sum for each byte: none waits for another.
ERT_CLONES static double sumOfBlocks( const void* data1A, const void* data2A, const float* weightsA, int32 blockCountA )
{
    const auto* bytes1 = static_cast<const uint8*>( data1A );
    const auto* bytes2 = static_cast<const uint8*>( data2A );
    double sums[blockBytes] = {};
    for( int32 block = 0; block < blockCountA; ++block )
    {
        for( int32 i = 0; i < blockBytes; ++i )
        {
            const int32 lower = nibbleProduct( bytes1[i], bytes2[i] );
            const int32 upper = nibbleProduct( bytes1[i] >> 4, bytes2[i] >> 4 );
            // The weights of the upper halves lie 32 places behind those of the lower ones, as
            // inBlocks() put them.
            sums[i] += double( float( lower ) * weightsA[i] ) + double( float( upper ) * weightsA[blockBytes + i] );
        }
        bytes1 += blockBytes;
        bytes2 += blockBytes;
        weightsA += blockValues;
    }
    return std::accumulate( std::begin( sums ), std::end( sums ), 0.0 );
}

double vqc_WeightRelator::sumOfNibbles( const uint32* data1A, const uint32* data2A ) const
{
    const Weights& weights = *weightsE;
    // Only words with a weight for each value go through the blocks. The rest is added word by
    // word below.
    const int32 blockCount = weights.singleCount / blockWords, blocksEnd = blockCount * blockWords;
    const float* const ofValues = weights.ofValues.data();
    double sum = sumOfBlocks( data1A, data2A, ofValues, blockCount );
    if( blocksEnd < weights.singleCount )
    {
        // The last words are copied into a full block, since reading 8 words from the cue could go
        // behind its end. Zero words still give products of 225, but their weights are 0. Of 11
        // words, 8 are summed in place and 3 here.
        uint32 last1[blockWords] = {}, last2[blockWords] = {};
        std::copy( data1A + blocksEnd, data1A + weights.singleCount, last1 );
        std::copy( data2A + blocksEnd, data2A + weights.singleCount, last2 );
        sum += sumOfBlocks( last1, last2, ofValues + blockCount * blockValues, 1 );
    }

    int32 word = weights.singleCount;
    const auto addUpTo = [&]( int32 endA )
    {
        // The position is kept between calls, so a stage adds only what is new, and none if the
        // words with single weights already reach further.
        for( ; word < endA; ++word )
            sum += float( wordProduct( data1A[word], data2A[word] ) ) * weights.ofWords[word - weights.singleCount];
    };
    const int32 stageCount = trmThrArrE.size();
    for( int32 stage = 0; stage < stageCount; ++stage )
    {
        // Each stage ends at twice as many words as the one before: with 16 words and 2 thresholds
        // after 4 and 8, and the rest follows after the last test. The thresholds meet the sum as
        // it stands here, 4 times too large and without the delta.
        addUpTo( weights.wordCount >> ( stageCount - stage ) );
        if( sum < trmThrArrE[stage] )
            return sum;
    }
    addUpTo( weights.wordCount );
    return sum;
}

double vqc_WeightRelator::sumOfValues( const uint32* data1A, const uint32* data2A ) const
{
    const Weights& weights = *weightsE;
    // At most 31 bits, or the shift would be undefined and the mask wrong.
    const uint32 mask = ( 1u << weights.bits ) - 1;
    const float middle = float( mask * 0.5 );
    const float* weight = weights.ofValues.data();
    double sum = 0;
    for( int32 word = 0; word < weights.wordCount; ++word )
        for( int32 i = 0; i < weights.packSize; ++i )
        {
            // Starts anew at bit 0 of each word, which skips the bits left over at the top, while
            // the weights run on without gaps.
            const int32 shift = i * weights.bits;
            const uint32 value1 = data1A[word] >> shift & mask, value2 = data2A[word] >> shift & mask;
            sum += ( float( value1 ) - middle ) * ( float( value2 ) - middle ) * *weight++;
        }
    return sum;
}

float vqc_WeightRelator::rawSim( const evc_Words& data1A, const evc_Words& data2A ) const
{
    const Weights& weights = this->weights();
    // The sums trust the word count of the tables, so both cues must have that many data words.
    // More are ignored.
    if( std::min( data1A.size, data2A.size ) < weights.wordCount )
        ert_raiseError( "%s:\nCorrupt cue data",
                        "float vqc_WeightRelator::rawSim( const evc_Words& data1A, const evc_Words& data2A ) const" );
    // A quarter undoes the doubled distances of both values. The delta is added after that, on the
    // true scale.
    if( weights.bits == 4 )
        return float( sumOfNibbles( data1A.data, data2A.data ) * 0.25 + weights.delta );
    return float( sumOfValues( data1A.data, data2A.data ) + weights.delta );
}

float vqc_WeightRelator::mapped( float rawSimA, float invNorm1A, float invNorm2A ) const
{
    const float sim = float( simDeltaE + rawSimA * double( invNorm1A * invNorm2A ) * simFactorE );
    if( logisticMapE )
        return fastFermi( sim );
    // Comparisons would otherwise carry the broken number on, for instance when a norm is none.
    return sim == sim ? sim : 0; // when it is no number
}

// Needs cues that hold the header and all data words of the tables; sim() and isSound() make sure
// of that before they call. The norm is stored as the bits of a float.
float vqc_WeightRelator::templateSim( const evc_Words& cue1A, const evc_Words& cue2A ) const
{
    const int32 invNorm = layout().invNorm;
    return mapped( rawSim( cue1A.from( vqc_headerSize ), cue2A.from( vqc_headerSize ) ), vqc_toFloat( cue1A[invNorm] ),
                   vqc_toFloat( cue2A[invNorm] ) );
}

float vqc_WeightRelator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const
{
    const Weights& weights = this->weights();
    const Layout at = layout();
    const evc_Words cue1{ arr1A, arr1SizeA }, cue2{ arr2A, arr2SizeA };
    // The checks stand in an order in which each may read what those before it have secured.
    const auto check = [&]( bool holdsA, const char* textA )
    {
        if( !holdsA )
            refuse( cue1, cue2, textA );
    };
    // The size in the header is in bytes, hence the shift. It must reach the wanted number of
    // words and may not tell more than the caller handed over.
    const auto hold = [&]( int32 sizeA ) // each at least so many words of its own
    {
        const uint32 size1 = cue1[0] >> 2, size2 = cue2[0] >> 2;
        return std::min( size1, size2 ) >= uint32( sizeA ) && size1 <= uint32( cue1.size ) &&
               size2 <= uint32( cue2.size );
    };
    // Two words are needed to read size and class. The rest of the header is read only after the
    // next check.
    check( std::min( cue1.size, cue2.size ) >= 2, "Incorrect cue formet" );
    check( hold( vqc_headerSize ), "Corrupt cue data" );
    check( cue1[1] == at.classId && cue2[1] == at.classId, "Cue relates to different object" );
    check( cue1[vqc_formatWord] == cue2[vqc_formatWord], "Cues are not comparable" );
    const int32 formatId = int32( cue1[vqc_formatWord] );
    // -1 stands for a relator that takes every format id.
    if( cueFormatIdE != -1 && cueFormatIdE != formatId )
        refuse( cue1, cue2,
                ebs_String( "cue format id %i is not supported by this relator (%i expected)", formatId, cueFormatIdE )
                    .text() );
    check( cue1[at.size] == cue2[at.size], "Cues differ in size" );
    // A layout with 0 here has no such word, as word 0 is the size. Its class then stands for the
    // width.
    const auto hasBits = [&]( const evc_Words& cueA ) { return !at.bits || int32( cueA[at.bits] ) == weights.bits; };
    check( hasBits( cue1 ) && hasBits( cue2 ), "Cues have improper quantum exponent" );
    // The full length is asked for only now, so that a wrong format or width is named as such and
    // not as corrupt data.
    check( hold( vqc_headerSize + weights.wordCount ), "Corrupt cue data" );

    float sim = templateSim( cue1, cue2 );
    if( !logisticMapE )
        return sim;
    // 0 means again that there is no such word. Without the logistic map the stamps do not matter.
    if( at.imageStamp && cue1[at.imageStamp] == cue2[at.imageStamp] )
        sim *= imageStampFactorE;
    return sim > 0 ? std::min( sim, 1.0f ) : 0; // also when it is no number
}

// Ends in an error in each case. The first cue with findings is named with its report; the given
// text is used only when both are sound by themselves and merely do not fit together or are cut
// short. A sound cue adds nothing to the report, so the second starts with an empty one.
void vqc_WeightRelator::refuse( const evc_Words& cue1A, const evc_Words& cue2A, const char* textA ) const
{
    const ebs_String signature( "float %s::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 "
                                "arr2SizeA ) const",
                                classId().name() );
    ebs_String report;
    if( !isSound( cue1A, report ) )
        ert_raiseError( "%s:\nCue 1 has errors:\n%s\n", signature.text(), report.text() );
    if( !isSound( cue2A, report ) )
        ert_raiseError( "%s:\nCue 2 has errors:\n%s\n", signature.text(), report.text() );
    ert_raiseError( "%s:\n%s", signature.text(), textA );
}

static constexpr uint32 largestSize = 32768; // in bytes

// The upper limit also bounds how much isConsistent() copies on the word of a header that may be
// damaged.
static bool isSize( uint32 sizeA )
{
    return sizeA >= 128 && sizeA <= largestSize && sizeA % 4 == 0;
}

// By how many bytes the template begins later than it should; below 0 it is not found.
static int32 misalignment( const evc_Words& cueA, uint32 classIdA, int32 formatIdA )
{
    // The class id is looked for at 0 to 4 bytes behind its place, and the format id too if the
    // relator asks for one. Beyond offset 0 the last word read reaches into the next one, so the
    // loop demands one word more.
    constexpr int32 largest = 4;
    const auto wordAt = [&]( int32 indexA, int32 offsetA )
    {
        uint32 word;
        // Copied byte by byte, as most offsets are no multiple of 4.
        std::memcpy( &word, reinterpret_cast<const uint8*>( cueA.data + indexA ) + offsetA, sizeof word );
        return word;
    };
    for( int32 offset = 0; offset <= largest && vqc_formatWord + 1 + ( offset + 3 ) / 4 <= cueA.size; ++offset )
        if( wordAt( 1, offset ) == classIdA &&
            ( formatIdA == -1 || int32( wordAt( vqc_formatWord, offset ) ) == formatIdA ) )
            return offset;
    return -1;
}

// Needs at least the first word. Gives the number of findings and appends a line for each, from
// which isSound() judges whether the template may just be shifted.
int32 vqc_WeightRelator::headerFindings( const evc_Words& cueA, ebs_String& reportA ) const
{
    const Layout at = layout();
    const int32 bits = weights().bits;
    int32 findings = 0;
    const auto add = [&]( const ebs_String& textA )
    {
        reportA += textA;
        ++findings;
    };
    // A word that is not there does not differ, so the texts below never read behind the end.
    const auto differs = [&]( int32 indexA, int32 valueA )
    { return indexA < cueA.size && cueA[indexA] != uint32( valueA ); };
    const int32 size = int32( cueA[0] >> 2 );
    if( !isSize( cueA[0] ) )
        add( ebs_String( "Template header contains incorrect size value (%i).\n", int32( cueA[0] ) ) );
    // All words of a sound template add up to ~0u. If not all of them are there the sum cannot be
    // taken, and only a size above the limit counts as a failure: 130 bytes tell 32 words, and
    // with just 11 present this is no finding.
    if( size <= cueA.size ? evc_Words{ cueA.data, size }.sum() != ~0u : cueA[0] > largestSize )
        add( "Checksum test failed\n" );
    if( differs( 1, int32( at.classId ) ) )
        add( ebs_String( "Class ID (%i) of cue is invalid\n", int32( cueA[1] ) ) );
    if( cueFormatIdE != -1 && differs( vqc_formatWord, cueFormatIdE ) )
        add( ebs_String( "Cue format id %i is not supported by this relator. Expected was %i\n",
                         int32( cueA[vqc_formatWord] ), cueFormatIdE ) );
    if( at.bits && differs( at.bits, bits ) )
        add( ebs_String( "Quantum exponent %i is incorrect. Expected was %i\n", int32( cueA[at.bits] ), bits ) );
    return findings;
}

// Looks only at the words that are there; those that are missing are no finding.
bool vqc_WeightRelator::isSound( const evc_Words& cueA, ebs_String& reportA ) const
{
    constexpr int32 manyFindings = 3;
    constexpr float leastSim = 0.99f;
    if( cueA.size < 1 )
        return true;
    if( const int32 findings = headerFindings( cueA, reportA ) )
    {
        // One or two findings look like damage in single words. Only three or more suggest that
        // the template begins elsewhere.
        const int32 offset = findings < manyFindings ? -1 : misalignment( cueA, layout().classId, cueFormatIdE );
        if( offset == 0 )
            reportA += "Alignment test passed\n";
        else if( offset > 0 )
            reportA += ebs_String( "Template appears to be misaligned. Alignment test discovered an offset of %i "
                                   "bytes\n",
                                   offset );
        return false;
    }
    // The header tells a size that may be sound in itself but still too small for the weights of
    // this relator.
    const int32 size = int32( cueA[0] >> 2 ), leastSize = vqc_headerSize + weights().wordCount;
    if( size < leastSize )
    {
        reportA += ebs_String( "Template has %i words. Expected were at least %i\n", size, leastSize );
        return false;
    }
    // A template compared with itself should come out near 1, and a wrong norm or spoiled values
    // show here. If words are missing it cannot be done and passes.
    const float sim = size <= cueA.size ? templateSim( cueA, cueA ) : 1;
    if( sim < leastSim )
        reportA += ebs_String( "Self comparison similarity %s is too low\n", ebs_fixed( sim, 0, 6 ).text() );
    return sim >= leastSim;
}

bool vqc_WeightRelator::isConsistent( const void* templatePtrA, ebs_String* reportPtrA ) const
{
    ebs_String report = "Template pointer is NULL\n";
    bool isFine = false;
    if( templatePtrA )
    {
        uint32 bytes;
        // Copied because the pointer need not be aligned to a word.
        std::memcpy( &bytes, templatePtrA, sizeof bytes );
        ert_TmplArr<uint32> words; // the template may lie anywhere
        // A size that cannot be is not followed. The header alone is then copied, enough to name
        // the findings, so the caller must have at least 11 words behind the pointer.
        words.size( isSize( bytes ) ? int32( bytes / 4 ) : vqc_headerSize );
        std::memcpy( words.data(), templatePtrA, size_t( words.size() ) * sizeof bytes );
        // The text for a null pointer stood here until now, and isSound() only appends.
        report = "";
        isFine = isSound( { words.data(), words.size() }, report );
    }
    if( reportPtrA )
        *reportPtrA = report;
    return isFine;
}
