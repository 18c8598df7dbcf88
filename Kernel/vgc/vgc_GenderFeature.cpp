/*
 * Reads and applies the part that patch features share: a vpf_Feature and the size of its window.
 * A feature that doesn't fit is refused on reading, but a missing one not before judge() needs it.
 */
#include "vgc_GenderFeature.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "vpf_Feature.h"

void vgc_PatchGenderFeature::patchFields( ebs_Fields& f )
{
    f( "feature arr = ", featureArrE );
    f( "patch width = ", patchWidthE );
    f( "patch height = ", patchHeightE );
    f.check( std::min( patchWidthE, patchHeightE ) > 0, "the patch has no pixels" );
    if( !f.reading() )
        return;
    f.in().allows( int64( patchWidthE ) * patchHeightE );
    if( featureArrE.size() )
        featureArrE[0].object<vpf_Feature>().checkFits( patchWidthE, patchHeightE );
}

float vgc_PatchGenderFeature::judge( const uint8* patchA, int32 rowWidthA ) const
{
    if( featureArrE.size() == 0 )
        ert_raiseError( "%s: the patch feature is missing", classId().name() );
    const float activity = featureArrE[0].object<vpf_Feature>().activity( patchA, rowWidthA );
    // An activity of 100 becomes tanh( 0.5 ) = 0.46, and 0 stays undecided.
    return float( ebs_tanhHalf( 0.01 * activity ) );
}
