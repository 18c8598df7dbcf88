#include "vcr_Thread.h"

#include "ebs_Fields.h"

void vcr_Thread::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "id =        ", id );
            f( "pool size = ", poolSize );
        } );
}

void vcr_ThreadPool::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [] {} );
}
