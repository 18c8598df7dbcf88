#include "vpi_Jpv.h"

#include "ebs_Fields.h"

void vpi_JpvParam::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    vpi_PlaneParam::fields( f );
}

void vpi_Jpv::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "param = ", paramE );
}
