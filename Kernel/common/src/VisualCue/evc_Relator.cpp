/*
 * Holds the defaults for relators that do not bring their own: packed templates are compared by
 * evc_sim and judged by their size word and checksum. repair mends nothing here but only reports
 * the state. The calls without a size believe the template's first word, so the memory must reach
 * as far as that says.
 */
#include "evc_Relator.h"

#include "ebs_String.h"
#include "evc_Words.h"

int32 evc_Relator::query( const void*, const void* ) const
{
    return 0;
}

float evc_Relator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const
{
    return evc_sim( arr1A, arr1SizeA, arr2A, arr2SizeA );
}

float evc_Relator::sim( const uint32* arr1A, const uint32* arr2A ) const
{
    return sim( arr1A, evc_Words::whole( arr1A ).size, arr2A, evc_Words::whole( arr2A ).size );
}

uint32 evc_Relator::imageStamp( const uint32*, int32 ) const
{
    return 0;
}

int32 evc_Relator::repair( void* templatePtrA, int32 sizeInBytesA ) const
{
    constexpr int32 isDamaged = 10;
    const auto* const words = static_cast<const uint32*>( templatePtrA );
    // Tested from left to right: there must be a first word before it is read, and the template
    // must fit into the given bytes before the checksum runs over it.
    const bool isWhole = words && sizeInBytesA >= int32( sizeof( *words ) ) && words[0] <= uint32( sizeInBytesA );
    return isWhole && evc_checkTemplate( words ) ? 0 : isDamaged;
}

int32 evc_Relator::repair( void* templatePtrA ) const
{
    const auto* const words = static_cast<const uint32*>( templatePtrA );
    // Null is passed on with size 0 and so is reported as damaged.
    return repair( templatePtrA, words ? int32( words[0] ) : 0 );
}

bool evc_Relator::isConsistent( const void* templatePtrA, ebs_String* reportPtrA ) const
{
    const auto* const words = static_cast<const uint32*>( templatePtrA );
    // In words, while the first word counts bytes: 128 words are 512 bytes. The size is tested
    // before the checksum, which reads that far.
    constexpr uint32 leastSize = 128, largestSize = 32768;
    const char* finding = nullptr;
    if( !words )
        finding = "Template pointer is NULL\n";
    else if( words[0] >> 2 < leastSize || words[0] >> 2 > largestSize )
        finding = "Suspect corruption: Template header contains incorrect size value.\n";
    else if( !evc_checkTemplate( words ) )
        finding = "Suspect corruption: Checksum test failed\n";
    if( finding && reportPtrA )
        *reportPtrA = finding;
    return !finding;
}
