#include "vde_Tracker.h"

#include "ebs_Fields.h"

void vde_TrackInfo::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "graph = ", graph );
    f( "id =    ", id );
    f( "conf = ", conf );
}

void vde_TrackInfoArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.list( *this );
}
