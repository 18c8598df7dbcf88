/*
 * Stores the patch size for features and the two radii for the bits, and reads older files too.
 */
#include "vbf_Feature.h"

#include "ebs_Fields.h"

void vbf_PatchFeature::patchSize( int32 widthA, int32 heightA )
{
    patchWidthE = widthA;
    patchHeightE = heightA;
}
void vbf_PatchFeature::patchFields( ebs_Fields& f, bool isNarrowA )
{
    // The tags are part of the text format, so their spaces must stay as they are.
    f( isNarrowA ? "patch width =  " : "patch width =     ", patchWidthE );
    f( isNarrowA ? "patch height = " : "patch height =    ", patchHeightE );
    f.check( patchWidthE >= 0, "a patch is smaller than nothing" );
}

bool vbf_BitParam::operator==( const ebs_Object& objectA ) const
{
    const auto* const other = ebs_as<vbf_BitParam>( &objectA );
    return other && outerRadius == other->outerRadius && innerRadius == other->innerRadius;
}

void vbf_BitParam::fields( ebs_Fields& f )
{
    // Version 100 knows one radius, the outer one; innerRadius keeps its value, 0 in a new object.
    if( f.version( record(), 101 ) == 100 )
    {
        f( "radius = ", outerRadius );
        return;
    }
    f( "outer radius = ", outerRadius );
    f( "inner radius = ", innerRadius );
}
