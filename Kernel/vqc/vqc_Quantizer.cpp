#include "vqc_Quantizer.h"

#include "ebs_Fields.h"
#include "ets_FloatVec.h"
#include "ets_VectorMap.h"
#include "vqc_Cue.h"

void vqc_Quantizer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "vec map = ", vecMapE );
    f( "qtm exp = ", qtmExpE );
    f( "idx arr = ", idxArrE );
    f( "thr arr = ", thrArrE );
}

// Halves the thresholds until it knows how many are reached. What is no number reaches all.
static int32 quantise( float valueA, const float* thresholdsA, int32 countA )
{
    int32 reached = countA;
    for( int32 step = countA / 2 + 1; step > 0; step /= 2 )
        if( valueA < thresholdsA[reached - step] )
            reached -= step;
    return reached;
}

void vqc_Quantizer::map( const ets_FloatVec& fVecA, vqc_Cue& cueA ) const
{
    const char* const signature = "void vqc_Quantizer::map( const ets_FloatVec& fVecA, vqc_Cue& cueA ) const";
    if( qtmExpE < 1 || qtmExpE > 31 )
        ert_raiseError( "%s:\nqtmExpE (%i) must be 1 to 31", signature, qtmExpE );
    const ets_FloatVec vec = vecMapE ? vecMapE.object<ets_VectorMap>().map( fVecA ) : fVecA;
    cueA.alloc( idxArrE.size(), qtmExpE );
    if( vec.size() == 0 )
        return;

    const int32 count = int32( ( 1u << qtmExpE ) - 1 );
    if( int64( count ) * idxArrE.size() > thrArrE.size() )
        ert_raiseError( "%s:\nthrArrE has incorrect size", signature );
    for( const int32 index : idxArrE )
        if( index < 0 || index >= vec.size() )
            ert_raiseError( "%s:\nelement %i of a vector of %i", signature, index, vec.size() );
    for( int32 i = 0; i < idxArrE.size(); ++i )
        cueA.setValue( i, quantise( vec[idxArrE[i]], thrArrE.data() + i * count, count ) );
}
