/*
 * Lists the fields of the codec and its parameters, under version 100.
 */
#include "vpt_Jpv.h"

#include "ebs_Fields.h"

void vpt_JpvParam::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    vpi_PlaneParam::fields( f );
}

void vpt_Jpv::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "param = ", paramE );
}
