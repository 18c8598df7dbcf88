#include "evc_ExtCue.h"

#include "ebs_Fields.h"
#include "evc_Words.h"

static const uint32* templateOf( const evc_Cue& cueA, const char* functionA )
{
    const auto* const cue = ebs_as<evc_ExtCue>( &cueA );
    if( !cue )
        ert_raiseError( "%s:\n cueA is '%s' but must be evc_ExtCue", functionA, cueA.classId().name() );
    if( !cue->data() )
        ert_raiseError( "%s:\n cueA has no template", functionA );
    return cue->data();
}

void evc_ExtCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

float evc_ExtCue::sim( const evc_Cue& cueA ) const
{
    constexpr char function[] = "float evc_ExtCue::sim( const evc_Cue& cueA ) const";
    return evc_sim( templateOf( *this, function ), templateOf( cueA, function ) );
}

void evc_ExtRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

int32 evc_ExtRelator::query( const void* arg1A, const void* arg2A ) const
{
    return simRelator ? simRelator->query( arg1A, arg2A ) : 0;
}

float evc_ExtRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    if( !simFunction && !simRelator )
        return cue1A.sim( cue2A );
    constexpr char function[] = "float evc_ExtRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const";
    const uint32* const template1 = templateOf( cue1A, function );
    const uint32* const template2 = templateOf( cue2A, function );
    return simFunction ? simFunction( simContext, template1, template2 ) : simRelator->sim( template1, template2 );
}

uint32 evc_ExtRelator::imageStamp( const evc_Cue& cueA ) const
{
    if( !simRelator )
        return 0;
    const uint32* const words = templateOf( cueA, "uint32 evc_ExtRelator::imageStamp( const evc_Cue& cueA ) const" );
    return simRelator->imageStamp( words, evc_Words::whole( words ).size );
}

uint32 evc_ExtRelator::imageStamp( const uint32* arr1A, int32 arr1SizeA ) const
{
    return simRelator ? simRelator->imageStamp( arr1A, arr1SizeA ) : 0;
}

bool evc_ExtRelator::isConsistent( const void* templatePtrA, ebs_String* reportPtrA ) const
{
    if( !simRelator )
        ert_raiseError( "%s\n:deep consistency check not supported",
                        "bool evc_ExtRelator::isConsistent( const void* templatePtrA, ebs_String* reportPtrA ) "
                        "const;\t" );
    return simRelator->isConsistent( templatePtrA, reportPtrA );
}
