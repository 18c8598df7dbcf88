/*
 * Compares and stores versions by the same five members, so a part added to the class has to go
 * into both operator== and fields().
 */
#include "ebs_CodeVersion.h"

#include "ebs_Fields.h"

#include <tuple>

bool ebs_CodeVersion::operator==( const ebs_Object& objectA ) const
{
    // The tie follows a null here, so an object that ebs_as() doesn't take is merely unequal.
    const auto* other = ebs_as<ebs_CodeVersion>( &objectA );
    return other && std::tie( majorE, minorE, updateE, buildE, tagE ) ==
                        std::tie( other->majorE, other->minorE, other->updateE, other->buildE, other->tagE );
}

void ebs_CodeVersion::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
    f( "major =  ", majorE );
    f( "minor =  ", minorE );
    f( "update = ", updateE );
    f( "build =  ", buildE );
    f( "tag = ", tagE );
}
