#include "vcf_AngleMap.h"

#include "ebs_Fields.h"

void vcf_AngleMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    anchorFields( f );
}
