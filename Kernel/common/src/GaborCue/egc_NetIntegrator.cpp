/*
 * Hands the similarities to a referenced network and returns its activity as the score; the
 * network comes from convert() or from fields().
 */
#include "egc_NetIntegrator.h"

#include "ebs_Fields.h"
#include "enn_Net.h"

void egc_NetIntegrator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "net ref = ", netE );
}

float egc_NetIntegrator::integrate( const ebs_FloatArr& simArrA ) const
{
    return netE.object<enn_Net>().recallActivity( simArrA );
}

bool egc_NetIntegrator::convert( const ebs_Object& objectA )
{
    const auto* const net = ebs_as<enn_Net>( &objectA );
    if( net )
        netE = *net;
    return net;
}
