#include "vbf_Feature.h"

#include "ebs_Fields.h"

bool vbf_BitParam::operator==( const ebs_Object& objectA ) const
{
    const auto* const other = ebs_as<vbf_BitParam>( &objectA );
    return other && outerRadius == other->outerRadius && innerRadius == other->innerRadius;
}

void vbf_BitParam::fields( ebs_Fields& f )
{
    if( f.version( record(), 101 ) == 100 )
    {
        f( "radius = ", outerRadius );
        return;
    }
    f( "outer radius = ", outerRadius );
    f( "inner radius = ", innerRadius );
}
