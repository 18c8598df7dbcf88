#include "vtr_Range.h"

#include "ebs_Fields.h"

void vtr_Range::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "min = ", min );
    f( "max = ", max );
}

esm_InStream& vtr_Range::read( esm_InStream& inA )
{
    if( !inA.isText() || !inA.accept( "[" ) )
        return ebs_Object::read( inA );
    inA.read( min );
    inA.expect( "," );
    inA.read( max );
    inA.expect( "]" );
    return inA;
}
