#pragma once

#include "vcf_Feature.h"
#include "vde_ChannelArr.h"

class vcf_ChannelArr : public ebs_Object, public vde_ChannelArr<vcf_Feature>
{
    K_OBJECT( vcf_ChannelArr )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcf_ChannelArr>( &objectA ); }
    void fields( ebs_Fields& f ) override;
};
