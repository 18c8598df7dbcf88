/*
 * Reads and writes the three references and hands out the two for grouping, as null when they are
 * empty.
 */
#include "vfr_SdkRelator.h"

#include "ebs_Fields.h"
#include "evc_Clusterer.h"

void vfr_SdkRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "relator ref =         ", relatorRef );
    f( "clusterer ref =       ", clustererRef );
    f( "cluster relator ref = ", clusterRelatorRef );
}

const evc_Clusterer* vfr_SdkRelator::clusterer() const
{
    return clustererRef.as<evc_Clusterer>();
}

const evc_ClusterRelator* vfr_SdkRelator::clusterRelator() const
{
    return clusterRelatorRef.as<evc_ClusterRelator>();
}

// Without a relator the answer is 0, where comparing would raise an error; setParent() then does
// nothing.
int32 vfr_SdkRelator::query( const void* arg1A, const void* arg2A ) const
{
    return relatorRef ? relator().query( arg1A, arg2A ) : 0;
}

void vfr_SdkRelator::setParent( const ebs_Object* parentA )
{
    if( relatorRef )
        relatorRef.object<evc_Relator>().setParent( parentA );
}
