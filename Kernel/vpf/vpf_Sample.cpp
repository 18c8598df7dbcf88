/*
 * Reads and writes a sample's pixels, mean and inverse deviation.
 */
#include "vpf_Sample.h"

#include "ebs_Fields.h"

void vpf_Sample::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "data =    ", data );
    f( "avg =     ", avg );
    f( "inv dev = ", invDev );
}
