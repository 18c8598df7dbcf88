#include "vcf_ChannelArr.h"

#include "ebs_Fields.h"

void vcf_ChannelArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "feature list = ", featureListE );
    if( !f.reading() )
        return;
    const char* const signature = "esm_InStream& vcf_ChannelArr::read( esm_InStream& inA )";
    for( int32 i = 0; i < featureListE.size(); ++i )
        if( !featureListE[i] )
            ert_raiseError( "%s:\nmissing feature", signature );
        else if( !featureListE[i].as<vcf_Feature>() )
            ert_raiseError( "%s:\ninvalid feature (%s); must inherit vcf_Feature", signature,
                            featureListE[i].get()->classId().name() );
}
