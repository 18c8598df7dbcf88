/*
 * Gives the functions that a tracer need not offer a default that raises an error with the
 * signature and the class name, so a class overrides just what its users call.
 */
#include "vlf_Tracer.h"

// As this does not return, sampleSize() can end without a value.
[[noreturn]] static void refuse( const vlf_Tracer& tracerA, const char* signatureA )
{
    ert_raiseError( "%s:\nFunction is not available in %s\n", signatureA, tracerA.classId().name() );
}

void vlf_Tracer::getRefGraph( egp_SpatialGraph& ) const
{
    refuse( *this, "void vlf_Tracer::getRefGraph( egp_SpatialGraph& graphA ) const" );
}
void vlf_Tracer::getSpecs( vlf_Specs& ) const
{
    refuse( *this, "void vlf_Tracer::getSpecs( vlf_Specs& specsA ) const" );
}
vlf_PatchSize vlf_Tracer::sampleSize() const
{
    refuse( *this, "vlf_PatchSize vlf_Tracer::sampleSize() const" );
}
void vlf_Tracer::specs( const vlf_Specs& )
{
    refuse( *this, "void vlf_Tracer::specs( const vlf_Specs& specsA )" );
}
void vlf_Tracer::refGraph( const egp_SpatialGraph& )
{
    refuse( *this, "void vlf_Tracer::refGraph( const egp_SpatialGraph& graphA )" );
}
