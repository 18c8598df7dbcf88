/*
 * Stores the anchors of the map under version 1.00 of its own record.
 */
#include "vlf_AngleMap.h"

#include "ebs_Fields.h"

void vlf_AngleMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    anchorFields( f );
}
