/*
 * Packs the bit cues of a face's regions into one cue, writes it as a template of words and
 * compares two of them, either as objects or as templates. import gathers weights and bits from a
 * vfr_SivCue, exportArr turns them into fixed-point numbers behind a header, and the relator reads
 * that same layout back, so the two must change together. Both ways of comparing add up the
 * weighted shares of agreeing bits and pass the sum through the fermi function of the first cue.
 */
#include "vfh_BitVecArrCue.h"

#include "ebs_Fields.h"
#include "evc_Words.h"
#include "vfh_BitCue.h"
#include "vfh_Bits.h"
#include "vfr_SivCue.h"

#include <cmath>

// A template begins with its size in bytes, the class, 0, and the fields up to the fermi factor. Then come the weights,
// the bits, and the word that completes the sum.
static constexpr int32 headerSize = 8;
static constexpr float fermiScale = 65636; // stored templates have it so, and readers divide by 65536
// A weight of 1 becomes 1 << 30. A weight of 2 would no longer fit into an int32.
static constexpr int32 weightBits = 30;

void vfh_BitVecArrCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "size =         ", sizeE );
    f( "sub size =     ", subSizeE );
    f( "block size =   ", blockSizeE );
    f.value( fermiE );
    f( "wgt arr =      ", wgtArrE );
    f( "data =         ", dataE );
    // sim and exportArr index by these sizes without looking again. The arrays may be longer than
    // needed but not shorter, and the product is taken in 64 bits so that large sizes cannot wrap
    // around.
    f.check( sizeE >= 0 && sizeE <= wgtArrE.size(), "weights are missing" );
    f.check( subSizeE >= 0 && vfh_wordCount( subSizeE ) <= blockSizeE, "blocks are too small" );
    f.check( int64( sizeE ) * blockSizeE <= dataE.size(), "data are missing" );
}

void vfh_BitVecArrCue::import( const vfr_SivCue& cueA )
{
    const ert_Check check{ "ebs_Object& vfh_BitVecArrCue::operator=( const ebs_Object& objectA )" };
    const int32 size = cueA.vecArr.size();
    check( size > 0, "objectA (vfr_SivCue) contains no cues" );
    check( cueA.wgtArr.size() == size, "objectA (vfr_SivCue) inconsistent weight array" );
    for( const ebs_ObjectRef& vec : cueA.vecArr )
        check( vec.as<vfh_BitCue>(), "objectA (vfr_SivCue) contains unhandled cues (vfh_BitCue expected)" );

    const auto& first = cueA.vecArr[0].object<vfh_BitCue>();
    // The bits are gathered aside, and the members change only after the last check, so a refused
    // cue leaves this one as it was.
    ebs_IntArr data;
    for( const ebs_ObjectRef& vec : cueA.vecArr )
    {
        const auto& cue = vec.object<vfh_BitCue>();
        check( cue.size() == first.size(), "objectA (vfr_SivCue) sub-cues have no uniform size" );
        check( cue.bitArr().size() == first.bitArr().size(),
               "objectA (vfr_SivCue) sub-cues have no uniform block size" );
        for( const int32 word : cue.bitArr() )
            data.append( word );
    }
    sizeE = size;
    subSizeE = first.size();
    blockSizeE = first.bitArr().size();
    fermiE = cueA.fermi;
    wgtArrE = cueA.wgtArr;
    dataE = std::move( data );
}

bool vfh_BitVecArrCue::convert( const ebs_Object& objectA )
{
    return ebs_import<vfr_SivCue>( *this, objectA );
}

int32 vfh_BitVecArrCue::exportSize() const
{
    return headerSize + sizeE + dataE.size() + 1;
}

int32 vfh_BitVecArrCue::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    const int32 size = exportSize();
    // Refuses before the first word is written, so a buffer that is too small stays untouched.
    if( arrSizeA < size )
        ert_raiseError( "%s:\narrSizeA < exportArrSize()",
                        "int32 vfh_BitVecArrCue::exportArr( uint32* arrA, int32 arrSizeA ) const" );
    // The size counts bytes, hence the factor 4. The center may be negative and goes through
    // int32, whose bit pattern the relator turns back into a signed number.
    const uint32 header[headerSize] = { uint32( size ) * 4,
                                        record().id(),
                                        0,
                                        uint32( sizeE ),
                                        uint32( subSizeE ),
                                        uint32( blockSizeE ),
                                        uint32( ebs_toInt32( fermiE.center * fermiScale ) ),
                                        ebs_toUInt32( fermiE.factor * fermiScale ) };
    uint32* next = std::copy_n( header, headerSize, arrA );
    // Takes just sizeE weights even if the array is longer, as exportSize counts no more.
    next = std::transform( wgtArrE.begin(), wgtArrE.begin() + sizeE, next,
                           []( float weightA ) { return uint32( ebs_toInt32( std::ldexp( weightA, weightBits ) ) ); } );
    // The word behind the data is set to zero before evc_sumWord gets the array, and then takes
    // the result, which brings the sum of all words to ~0u.
    next = std::copy( dataE.begin(), dataE.end(), next );
    *next = 0;
    *next = evc_sumWord( arrA, size );
    return size;
}

const uint32* vfh_BitVecArrCue::vector( int32 indexA ) const
{
    return vfh_words( dataE ) + indexA * blockSizeE;
}

float vfh_BitVecArrCue::sim( const evc_Cue& cueA ) const
{
    const char* const signature = "float vfh_BitVecArrCue::sim( const evc_Cue& cueA ) const";
    const auto* const other = ebs_as<vfh_BitVecArrCue>( &cueA );
    if( !other )
        ert_raiseError( "%s:\n cueA (%s) must be vfh_BitVecArrCue", signature, cueA.classId().name() );
    if( other->subSizeE != subSizeE )
        ert_raiseError( "%s:\n sub size of both cues differ", signature );
    // Only the regions both cues have are compared, yet the other one must hold data for as many
    // as this one. Further regions of the other cue are ignored.
    if( int64( sizeE ) * blockSizeE > other->dataE.size() )
        ert_raiseError( "%s:\n cueL.dataE is inconsistent", signature );
    float sum = 0;
    for( int32 i = 0; i < std::min( sizeE, other->sizeE ); ++i )
        sum += wgtArrE[i] * vfh_bitSim( vector( i ), other->vector( i ), subSizeE );
    return fermiE.sim( sum );
}

void vfh_BitVecArrCueRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

float vfh_BitVecArrCueRelator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const
{
    const ert_Check check{ "float vfh_BitVecArrCueRelator::sim( const uint32* arr1A, int32 size1A, const uint32* "
                           "arr2A, int32 size2A ) const" };
    const char* const inconsistent = "inconsistent cue data";
    const evc_Words cue1 = evc_Words{ arr1A, arr1SizeA }.own(), cue2 = evc_Words{ arr2A, arr2SizeA }.own();
    // Word 0 may be read only once neither template is empty.
    check( cue1.size > 0 && cue2.size > 0, inconsistent );
    check( cue1[0] == cue2[0], "cues have different size" );
    check( cue1[1] == vfh_BitVecArrCue::record().id(), "cues have incorrect class id" );
    check( cue2[1] == cue1[1], "cues have different class ids" );
    check( cue1.size > headerSize, inconsistent );
    const char* const differing[] = {
        "cues have different format ids",          "cues have different size values",
        "cues have different sub size values",     "cues have different block size values",
        "cues have different fermi center values", "cues have different fermi factor values" };
    // The texts stand in the order of the header words 2 to 7. Once these agree, sizes and fermi
    // values can be taken from the first template for both.
    for( int32 i = 0; i < int32( std::size( differing ) ); ++i )
        check( cue1[2 + i] == cue2[2 + i], differing[i] );
    const uint32 size = cue1[3], bits = cue1[4], blockSize = cue1[5];
    check( vfh_wordCount( bits ) <= blockSize, "size32 > blockSize" );
    // Strictly less, because the sum word follows the bits: one region of 4 words gives 5, and a
    // template of 14 words has 6 behind its header. In 64 bits, neither the product nor the sum
    // can overflow.
    check( uint64( size ) * blockSize + size < uint64( cue1.size - headerSize ), inconsistent );

    const evc_Words weights = cue1.from( headerSize ), vectors1 = weights.from( int32( size ) );
    const evc_Words vectors2 = cue2.from( headerSize + int32( size ) );
    // The weights stay whole numbers in units of 2 to the power of -30 while they are summed, and
    // the sum is scaled back once at the end.
    float sum = 0;
    for( uint32 i = 0; i < size; ++i )
        sum += float( int32( weights[int32( i )] ) ) *
               vfh_bitSim( vectors1.data + i * blockSize, vectors2.data + i * blockSize, int32( bits ) );
    const auto real = []( double valueA, int32 fractionBitsA )
    { return float( std::ldexp( valueA, -fractionBitsA ) ); };
    const evc_Fermi fermi{ real( int32( cue1[6] ), 16 ), real( cue1[7], 16 ) };
    return fermi.sim( real( sum, weightBits ) );
}
