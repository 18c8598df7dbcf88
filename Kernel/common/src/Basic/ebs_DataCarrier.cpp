#include "ebs_DataCarrier.h"

#include "ebs_Fields.h"

void ebs_DataCarrier::fields( ebs_Fields& f )
{
    f( "status = ", statusE );
}

void ebs_DataCarrier::combineStatus( const ebs_DataCarrier& carrierA )
{
    status( carrierA );
    statusE.mask( refused, !( statusE & approved ) );
}
