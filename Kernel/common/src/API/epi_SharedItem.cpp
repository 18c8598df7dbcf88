#include "epi_SharedItem.h"

#include "ebs_Fields.h"

void epi_SharedItem::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED );
    f( "name = ", nameE );
    f( "maintenance name = ", maintenanceNameE );
    f( "shared ref = ", sharedRefE );
}

void epi_SharedItemManager::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED );
    f( "shared item list = ", sharedItemListE );
    f.check( sharedItemListE.count( epi_SharedItem::record() ) == sharedItemListE.size(),
             "the list must hold shared items only" );
}

int32 epi_SharedItemManager::index( const ebs_String& nameA ) const
{
    for( int32 i = 0; i < sharedItemListE.size(); ++i )
        if( item( i ).name() == nameA )
            return i;
    return -1;
}
