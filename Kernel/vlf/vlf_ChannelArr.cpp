/*
 * Stores the list of channels and, when reading, refuses an entry that is no vlf_Feature, an empty
 * reference included.
 */
#include "vlf_ChannelArr.h"

#include "ebs_Fields.h"

void vlf_ChannelArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "feature list = ", featureListE );
    for( int32 i = 0; f.reading() && i < featureListE.size(); ++i )
        if( !featureListE[i].as<vlf_Feature>() )
            ert_raiseError( "%s:\nincorrect feature (%s)", "esm_InStream& vlf_ChannelArr::read( esm_InStream& inA )",
                            featureListE[i] ? featureListE[i].get()->classId().name() : "none" );
}
