#include "vfh_TwinCue.h"

#include "ebs_Fields.h"
#include "evc_Words.h"

void vfh_TwinCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "cue 1 ref = ", cue1Ref );
    f( "cue 2 ref = ", cue2Ref );
}

// A template begins with its size in bytes and the class. Then come those of both cues, each of them 0 when it is
// missing, and the word that completes the sum.
static int32 memberSize( const ebs_ObjectRef& cueA )
{
    return cueA ? cueA.object<evc_Cue>().exportSize() : 1;
}

int32 vfh_TwinCue::exportSize() const
{
    return 2 + memberSize( cue1Ref ) + memberSize( cue2Ref ) + 1;
}

int32 vfh_TwinCue::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    const int32 size = exportSize();
    if( arrSizeA < size )
        ert_raiseError( "%s:\narrSizeA < exportArrSize()",
                        "int32 vfh_TwinCue::exportArr( uint32* arrA, int32 arrSizeA ) const" );
    std::fill_n( arrA, size, 0 );
    arrA[0] = uint32( size ) * 4;
    arrA[1] = record().id();
    int32 position = 2;
    for( const ebs_ObjectRef* const cue : { &cue1Ref, &cue2Ref } )
        position += *cue ? cue->object<evc_Cue>().exportArr( arrA + position, size - position ) : 1;
    arrA[size - 1] = evc_sumWord( arrA, size );
    return size;
}

float vfh_TwinCue::sim( const evc_Cue& cueA ) const
{
    const auto* const other = ebs_as<vfh_TwinCue>( &cueA );
    if( !other )
        ert_raiseError( "%s:\ncueA (%s) must be %s", "float vfh_TwinCue::sim( const evc_Cue& cueA ) const",
                        cueA.classId().name(), record().name() );
    const float sim = vfh_sim( {}, cue1Ref, other->cue1Ref );
    return cue2Ref && other->cue2Ref ? 0.5f * ( sim + vfh_sim( {}, cue2Ref, other->cue2Ref ) ) : sim;
}

const vfh_TwinCue& vfh_twinCue( const evc_Cue& cueA, const char* nameA, const char* signatureA )
{
    const auto* const twin = ebs_as<vfh_TwinCue>( &cueA );
    if( !twin )
        ert_raiseError( "%s:\n%s (%s) must be vfh_TwinCue", signatureA, nameA, cueA.classId().name() );
    return *twin;
}

float vfh_sim( const ebs_ObjectRef& relatorA, const ebs_ObjectRef& cue1A, const ebs_ObjectRef& cue2A )
{
    const auto &cue1 = cue1A.object<evc_Cue>(), &cue2 = cue2A.object<evc_Cue>();
    return relatorA ? relatorA.object<evc_Relator>().sim( cue1, cue2 ) : cue1.sim( cue2 );
}

void vfh_TwinCue1Relator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "relator = ", relatorE );
}

float vfh_TwinCue1Relator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const char* const signature = "float vfh_TwinCue1Relator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const";
    return vfh_sim( relatorE, vfh_twinCue( cue1A, "cue1A", signature ).cue1Ref,
                    vfh_twinCue( cue2A, "cue2A", signature ).cue1Ref );
}

void vfh_TwinCue2Relator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "relator = ", relatorE );
}

float vfh_TwinCue2Relator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const char* const signature = "float vfh_TwinCue2Relator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const";
    const ebs_ObjectRef& cue1 = vfh_twinCue( cue1A, "cue1A", signature ).cue2Ref;
    const ebs_ObjectRef& cue2 = vfh_twinCue( cue2A, "cue2A", signature ).cue2Ref;
    return cue1 && cue2 ? vfh_sim( relatorE, cue1, cue2 ) : -1;
}
