/*
 * Passes the fields of a scanned window through one function in a fixed order, and stops before
 * the border for callers that have none.
 */
#include "vde_ScanSettings.h"

#include "ebs_Fields.h"

void vde_ScanSettings::windowFields( ebs_Fields& f, bool hasBorderA )
{
    f( "patch width =   ", patchWidth );
    f( "patch height =  ", patchHeight );
    f( "min def scale = ", minDefScale );
    f( "max def scale = ", maxDefScale );
    f( "scale step =    ", scaleStep );
    f( "overlap thr =   ", overlapThr );
    if( !hasBorderA )
        return;
    f( "border width =  ", borderWidth );
    f( "border height = ", borderHeight );
}
