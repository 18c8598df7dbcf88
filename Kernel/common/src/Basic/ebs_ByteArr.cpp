/*
 * One fields() serves both directions: writeElements and readElements wrap their stream in an
 * ebs_Fields and run the elements through it.
 */
#include "ebs_ByteArr.h"

#include "ebs_Elements.h"

void ebs_ByteArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}

esm_OutStream& ebs_ByteArr::writeElements( esm_OutStream& outA ) const
{
    ebs_Fields f( outA );
    const_cast<ebs_ByteArr*>( this )->fields( f ); // which only changes what it reads
    return outA;
}

esm_InStream& ebs_ByteArr::readElements( esm_InStream& inA )
{
    ebs_Fields f( inA );
    fields( f );
    return inA;
}
