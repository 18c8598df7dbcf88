/*
 * Stores and merges the status of carriers, and reads data that stand in the stream or in a file
 * named there.
 */
#include "ebs_DataCarrier.h"

#include "ebs_Fields.h"
#include "ebs_ObjectRef.h"

void ebs_DataCarrier::fields( ebs_Fields& f )
{
    f( "status = ", statusE );
}

void ebs_DataCarrier::combineStatus( const ebs_DataCarrier& carrierA )
{
    // The status is taken over first, since the refused bit depends on the new approved bit: 1
    // becomes 0X40000001.
    status( carrierA );
    statusE.mask( refused, !( statusE & approved ) );
}

void ebs_DataCarrier::readData( esm_InStream& inA, ebs_ObjectFRPtr& dataA )
{
    bool isFile = false;
    if( !inA.isText() )
    {
        bool isObject;
        inA.read( isObject );
        isFile = !isObject;
    }
    else if( !inA.accept( "data:" ) )
        isFile = inA.accept( "file =" );
    if( isFile )
        dataA.read( inA );
    else
        dataA.load( inA );
}
