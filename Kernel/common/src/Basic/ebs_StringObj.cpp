/*
 * Compares and streams the one string that the object holds.
 */
#include "ebs_StringObj.h"

#include "ebs_Fields.h"

bool ebs_StringObj::operator==( const ebs_Object& objectA ) const
{
    // Other classes must fail the base comparison first, as the cast's result is used without a
    // test.
    return ebs_Object::operator==( objectA ) && ebs_as<ebs_StringObj>( &objectA )->valueE == valueE;
}

void ebs_StringObj::fields( ebs_Fields& f )
{
    f.value( valueE );
}
