/*
 * Handles templates packed as 32-bit words, with the size in word 0 and the class id in word 1.
 * evc_Words pairs a pointer with a number of words: whole takes that number from the template, own
 * also holds it against the words at hand. A sound template's words add up to ~0u. evc_sim chooses
 * the comparison by class id and calls itself for the members of cue arrays.
 */
#include "evc_Words.h"

#include "ebs_Fields.h"
#include "evc_CompactCue.h"
#include "evc_CueArr.h"

#include <numeric>

uint32 evc_Words::sum() const
{
    // The unsigned start value makes the sum wrap at 32 bits, as the checksum needs.
    return std::accumulate( data, data + size, 0u );
}

const char* evc_Words::className() const
{
    return ebs_isRegistered( data[1] ) ? ebs_classIdRecord( data[1] ).name() : "unknown";
}

// The first word of the Gabor cues counts words, that of all others bytes.
evc_Words evc_Words::whole( const uint32* templateA )
{
    constexpr uint32 leastSize = 8, gaborLibrary = 22;
    // Size 8 is the least that leaves two words when it counts bytes, so the class id may be read
    // after this.
    if( templateA[0] < leastSize )
        return {};
    // The class id has its library above the low 12 bits. A size of 40 means 40 words for library
    // 22 and 10 for others.
    return { templateA, int32( templateA[1] >> 12 == gaborLibrary ? templateA[0] : templateA[0] >> 2 ) };
}

evc_Words evc_Words::own() const
{
    const evc_Words told = size < 2 ? evc_Words() : whole( data );
    // A huge first word can turn negative as int32, so that is refused too. Words beyond the told
    // size are left out.
    return told.size < 0 || told.size > size ? evc_Words() : told;
}

const char* evc_Words::fault( int32 leastSizeA, uint32 classIdA ) const
{
    // The size is tested first, but leastSizeA must be at least 3 for words 1 and 2 to be there.
    return size < leastSizeA     ? "Corrupt data"
           : sum() != ~0u        ? "Checksum error"
           : data[1] != classIdA ? "Format Error (Different object associated)"
           : data[2] != 0        ? "Format Error (Unsupported export format number)"
                                 : nullptr;
}

uint32 evc_sumWord( const uint32* templateA, int32 sizeA )
{
    // Added to the sum it gives ~0u: for a sum of 5 this is 0xfffffffa, and both make 0xffffffff.
    return ~evc_Words{ templateA, sizeA }.sum();
}

bool evc_checkTemplate( const uint32* templatePtrA )
{
    constexpr uint32 sizeLimit = 65536;
    const uint32 size = templatePtrA ? templatePtrA[0] >> 2 : 0;
    // Null and sizes below 4 bytes end as 0 words and fail before anything is summed.
    return size > 0 && size < sizeLimit && evc_Words{ templatePtrA, int32( size ) }.sum() == ~0u;
}

void evc_refuseWords( const char* functionA )
{
    ert_raiseError( "%s:\nCorrupt data", functionA );
}

float evc_sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA )
{
    constexpr char function[] =
        "float evc_sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA )";
    const evc_Words cue1 = evc_Words{ arr1A, arr1SizeA }.own(), cue2 = evc_Words{ arr2A, arr2SizeA }.own();
    if( cue1.size == 0 || cue2.size == 0 )
        evc_refuseWords( function );

    const ebs_DepthGuard depth;
    const auto isOf = []( const evc_Words& cueA, const ebs_ClassId& cidA ) { return cueA[1] == cidA.id(); };
    const auto sim = []( const evc_Words& cue1A, const evc_Words& cue2A )
    { return evc_sim( cue1A.data, cue1A.size, cue2A.data, cue2A.size ); };
    // An array as the first cue is taken apart before the second is looked at, so two arrays are
    // unpacked one after the other.
    if( isOf( cue1, evc_CueArr::record() ) )
        return evc_bestMember( cue1, function, [&]( const evc_Words& memberA ) { return sim( memberA, cue2 ); } );
    if( isOf( cue1, evc_CompactCue::record() ) && isOf( cue2, evc_CueArr::record() ) )
        return evc_bestMember( cue2, function, [&]( const evc_Words& memberA ) { return sim( cue1, memberA ); } );
    if( isOf( cue1, evc_CompactCue::record() ) && isOf( cue2, evc_CompactCue::record() ) )
        return evc_CompactCue::sim( cue1.data, cue1.size, cue2.data, cue2.size, evc_SM_STD_FERMI_SIM );
    ert_raiseError( "%s:\nCannot compare cues (unsupported format)\nPlease check if you loaded the correct relator "
                    "module for this cue type\n",
                    function );
}

float evc_sim( const uint32* arr1A, const uint32* arr2A )
{
    // Reads the sizes from the templates, so both must be there in full.
    return evc_sim( arr1A, evc_Words::whole( arr1A ).size, arr2A, evc_Words::whole( arr2A ).size );
}
