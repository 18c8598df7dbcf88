/*
 * Puts two cue formats on top of the weighted comparison in vqc_WeightRelator. Reading the fields
 * ends in init(), which checks the tables and lays out the weights for the comparison. Cue objects
 * are cast first, and one of the wrong kind raises an error. The plain relator then takes the
 * norms and the image stamp from the objects, while the advanced one hands the words of its cues
 * to the template comparison. Advanced templates can also be mended in place.
 */
#include "vqc_Relator.h"

#include "ebs_Fields.h"
#include "vqc_Words.h"

void vqc_Relator::fields( ebs_Fields& f )
{
    // Two fields came with later versions and are asked for only where the text can have them. One
    // of version 101 has the image stamp threshold but no internal delta, one of 100 has neither,
    // and the members then stay as they were.
    const int32 version = f.version( record(), 102 );
    f( "data =           ", dataE );
    f( "trm thr arr =    ", trmThrArrE );
    f( "unbias exp =     ", unbiasExpE );
    f( "group fraction = ", groupFractionE );
    if( version > 101 )
        f( "apply internal delta = ", applyInternalDeltaE );
    f( "sim factor =     ", simFactorE );
    f( "sim delta =      ", simDeltaE );
    f( "logistic map =   ", logisticMapE );
    f( "image stamp factor = ", imageStampFactorE );
    if( version > 100 )
        f( "image stamp thr = ", imageStampThrE );
    f( "cue format id =  ", cueFormatIdE );
    if( f.reading() )
        init();
}

float vqc_Relator::rawSim( const vqc_Cue& cue1A, const vqc_Cue& cue2A ) const
{
    return vqc_WeightRelator::rawSim( cue1A.data(), cue2A.data() );
}

float vqc_Relator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const char* const signature = "float vqc_Relator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const";
    const auto* const cue1 = ebs_as<vqc_Cue>( &cue1A );
    const auto* const cue2 = ebs_as<vqc_Cue>( &cue2A );
    if( !cue1 )
        ert_raiseError( "%s:\ncue1A (%s) is not vqc_Cue", signature, cue1A.classId().name() );
    if( !cue2 )
        ert_raiseError( "%s:\ncue2A (%s) is not vqc_Cue", signature, cue2A.classId().name() );
    const float sim = mapped( rawSim( *cue1, *cue2 ), cue1->invNorm(), cue2->invNorm() );
    const bool isOfOnePicture = cue1->imageStamp() == cue2->imageStamp();
    // The stamp counts only under the logistic map. With a factor of 0.5 and a threshold of 0.98,
    // a similarity of 0.88 becomes 0.44 for cues of one picture, while 0.99 stays.
    return logisticMapE && isOfOnePicture && sim < imageStampThrE ? sim * imageStampFactorE : sim;
}

uint32 vqc_Relator::imageStamp( const evc_Cue& cueA ) const
{
    const auto* const cue = ebs_as<vqc_Cue>( &cueA );
    if( !cue )
        ert_raiseError( "%s:\ninput cue is not vqc_Cue",
                        "uint32 vqc_Relator::imageStamp( const evc_Cue& cueA ) const" );
    return cue->imageStamp();
}

uint32 vqc_Relator::imageStamp( const uint32* arr1A, int32 arr1SizeA ) const
{
    const evc_Words cue{ arr1A, arr1SizeA };
    // The size is tested first, because the class id and the stamp are both read from header
    // words.
    if( cue.size < vqc_headerSize || cue[1] != layout().classId )
        ert_raiseError( "%s:\ninput cue is not vqc_Cue",
                        "uint32 vqc_Relator::imageStamp( const uint32* arr1A, int32 arr1SizeA ) const" );
    return cue[layout().imageStamp];
}

void vqc_AdvancedRelator::fields( ebs_Fields& f )
{
    // No image stamp fields here: layout() has 0 for the stamp word, which means that these
    // templates carry none.
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "data =                 ", dataE );
            f( "trm thr arr =          ", trmThrArrE );
            f( "unbias exp =           ", unbiasExpE );
            f( "group fraction =       ", groupFractionE );
            f( "apply internal delta = ", applyInternalDeltaE );
            f( "sim factor =           ", simFactorE );
            f( "sim delta =            ", simDeltaE );
            f( "logistic map =         ", logisticMapE );
            f( "cue format id =        ", cueFormatIdE );
        } );
    if( f.reading() )
        init();
}

float vqc_AdvancedRelator::rawSim( const vqc_AdvancedCue& cue1A, const vqc_AdvancedCue& cue2A ) const
{
    return vqc_WeightRelator::rawSim( cue1A.data(), cue2A.data() );
}

float vqc_AdvancedRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const char* const signature = "float vqc_AdvancedRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const";
    const auto* const cue1 = ebs_as<vqc_AdvancedCue>( &cue1A );
    const auto* const cue2 = ebs_as<vqc_AdvancedCue>( &cue2A );
    if( !cue1 )
        ert_raiseError( "%s:\ncue1A (%s) is not vqc_AdvancedCue", signature, cue1A.classId().name() );
    if( !cue2 )
        ert_raiseError( "%s:\ncue2A (%s) is not vqc_AdvancedCue", signature, cue2A.classId().name() );
    // The words include the header, so the template checks of class id, format id and size hold
    // for cue objects too.
    return sim( cue1->words().data, cue1->words().size, cue2->words().data, cue2->words().size );
}

int32 vqc_AdvancedRelator::repair( void* templatePtrA, int32 sizeInBytesA ) const
{
    if( !templatePtrA )
        ert_raiseError( "%s:\ntemplatePtrA == NULL",
                        "int32 vqc_AdvancedRelator::repair( void* templatePtrA, int32 sizeInBytesA ) const" );
    // The first two tests need the size alone: 174 bytes are no whole words and give 4, and 40
    // bytes are shorter than the 11 header words and give 5.
    constexpr int32 brokenWord = 4, tooShort = 5, tooLong = 6, otherClass = 7, sizeLimit = 100000;
    auto* const words = static_cast<uint32*>( templatePtrA );
    const int32 size = sizeInBytesA / 4;
    if( sizeInBytesA % 4 )
        return brokenWord;
    if( size < vqc_headerSize )
        return tooShort;
    if( size > sizeLimit )
        return tooLong;
    // Comes before the repair, so a flipped bit in the class word gives 7 and is not mended.
    if( words[1] != layout().classId )
        return otherClass;
    return vqc_hammingRepair( words, size, vqc_parityWord, vqc_parityWord + 1 );
}

// The size may itself be damaged. It stands there twice.
int32 vqc_AdvancedRelator::repair( void* templatePtrA ) const
{
    const auto* const words = static_cast<const uint32*>( templatePtrA );
    // Word 0 holds the size in bytes, the size word the number of values, which take half a byte
    // each. Twice the bytes must therefore be 8 per header word plus the values: for 256 values 2
    // * 172 = 88 + 256. The sum is taken in 64 bits so that no damaged number wraps around.
    // Without this test a size grown too large would lead the repair behind the end of the
    // template.
    if( words && words[1] == layout().classId &&
        uint64( words[layout().size] ) + 8 * vqc_headerSize != uint64( words[0] ) * 2 )
        return vqc_DAMAGED;
    // A null pointer goes on with size 0, and the other repair() raises the error for it.
    return repair( templatePtrA, words ? int32( words[0] ) : 0 );
}

void vqc_AdvancedRelator::import( const vqc_Relator& relatorA )
{
    // Takes over what the base class holds; the image stamp threshold stays behind. init() refuses
    // tables whose exponent is not 4.
    vqc_WeightRelator::operator=( relatorA );
    init();
}
