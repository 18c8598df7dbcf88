#include "ebs_IntObj.h"

#include "ebs_Fields.h"

bool ebs_IntObj::operator==( const ebs_Object& objectA ) const
{
    return ebs_Object::operator==( objectA ) && ebs_as<ebs_IntObj>( &objectA )->valueE == valueE;
}

void ebs_IntObj::fields( ebs_Fields& f )
{
    f.value( valueE );
    if( f.text() && !f.reading() )
        f.out().write( " " );
}
