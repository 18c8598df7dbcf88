/*
 * Stores the largest arc error as a named field, after the version.
 */
#include "eim_BoundaryExtractor.h"

#include "ebs_Fields.h"

void eim_BoundaryExtractor::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
    f( "max arc error = ", maxArcErrorE );
}
