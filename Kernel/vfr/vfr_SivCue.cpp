/*
 * Compares two faces region by region and makes one similarity of the results. comparable() first
 * refuses cues of another class or id, then compareAll() fills in a similarity for each region
 * that both have. sim() adds these by weight and puts the sum through the Fermi function, while
 * simArr() returns them as they are.
 */
#include "vfr_SivCue.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"
#include "ets_CompactVec.h"

void vfr_SivCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "id =      ", id );
    f( "vec arr = ", vecArr );
    f( "thr arr = ", thrArr );
    f( "wgt arr = ", wgtArr );
    f.value( fermi );
    f( "status arr = ", statusArr );
}

const vfr_SivCue& vfr_SivCue::comparable( const evc_Cue& cueA, const char* signatureA ) const
{
    const auto* const cue = ebs_as<vfr_SivCue>( &cueA );
    if( !cue )
        ert_raiseError( "%s:\nincorrect cueA (%s); must be %s", signatureA, cueA.classId().name(), record().name() );
    // Regions are matched by their index alone, so cues with different ids would compare unrelated
    // features.
    if( cue->id != id )
        ert_raiseError( "%s:\ncue id mismatch", signatureA );
    return *cue;
}

static float product( const ets_FloatVec& vec1A, const ets_FloatVec& vec2A )
{
    // The product takes its length from the first vector and would read past the end of a shorter
    // second one.
    if( vec1A.size() != vec2A.size() )
        ert_raiseError( "vfr_SivCue: cannot compare vectors of %i and %i elements", vec1A.size(), vec2A.size() );
    return ebs_dotProduct( vec1A.data(), vec2A.data(), vec1A.size() );
}

// False when the first region has no such feature. Then none may have one: all are of one kind.
template<class Feature, class Sim>
static bool compare( const ebs_ObjectArr& arr1A, const ebs_ObjectArr& arr2A, ebs_FloatArr& simsA, const Sim& simA )
{
    if( !arr1A[0].as<Feature>() )
        return false;
    // A later region of another kind raises an error in object().
    for( int32 i = 0; i < simsA.size(); ++i )
        simsA[i] = simA( arr1A[i].object<Feature>(), arr2A[i].object<Feature>() );
    return true;
}

static void compareAll( const ebs_ObjectArr& arr1A, const ebs_ObjectArr& arr2A, ebs_FloatArr& simsA )
{
    simsA.size( std::min( arr1A.size(), arr2A.size() ) );
    if( simsA.size() == 0 )
        return;
    const auto ofCues = []( const evc_Cue& cue1A, const evc_Cue& cue2A ) { return cue1A.sim( cue2A ); };
    // Tries one kind after the other until the first region fits. Features of no known kind count
    // as 0.
    if( !compare<evc_Cue>( arr1A, arr2A, simsA, ofCues ) && !compare<ets_FloatVec>( arr1A, arr2A, simsA, product ) &&
        !compare<ets_CompactVec>( arr1A, arr2A, simsA, std::multiplies<>() ) )
        simsA.fill( 0 );
}

float vfr_SivCue::sim( const evc_Cue& cueA ) const
{
    const char* const signature = "float vfr_SivCue::sim( const evc_Cue& cueA ) const";
    const vfr_SivCue& cue = comparable( cueA, signature );
    const int32 count = std::min( vecArr.size(), cue.vecArr.size() );
    if( count == 0 )
        return 0;
    // More weights than regions are fine; the first ones are used.
    if( wgtArr.size() < count )
        ert_raiseError( "%s:\n%i weights for %i regions", signature, wgtArr.size(), count );
    ebs_FloatArr sims;
    compareAll( vecArr, cue.vecArr, sims );
    return fermi.sim( ebs_dotProduct( wgtArr.data(), sims.data(), count ) );
}

void vfr_SivCue::simArr( const evc_Cue& cueA, ebs_FloatArr& arrA ) const
{
    compareAll( vecArr,
                comparable( cueA, "void vfr_SivCue::simArr( const evc_Cue& cueA, ebs_FloatArr& arrA ) const" ).vecArr,
                arrA );
}
