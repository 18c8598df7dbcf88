#include "epi_StatusCnv.h"

#include "ebs_Fields.h"

void epi_StatusCnv::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 200, ebs_NAMED );
    if( f.text() && !f.reading() )
        f.out().write( "#new status = ( (old status) & (status and) ) ^ (status xor)\n" );
    f( "status AND = ", statusAndE );
    f( "status XOR = ", statusXorE );
    endFields( f, record() );
}

void epi_StatusCnv::inProcess() const
{
    dcr().status( ( dcr().status() & statusAndE ) ^ statusXorE );
    dcr().markCurrentNumbering(); // the records keep their ids
}
