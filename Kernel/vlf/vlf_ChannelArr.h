/*
 * Makes the channel array of vde, filled with vlf_Features, an object that can be stored.
 */
#pragma once

#include "vde_ChannelArr.h"
#include "vlf_Feature.h"

class vlf_ChannelArr : public ebs_Object, public vde_ChannelArr<vlf_Feature>
{
    K_OBJECT( vlf_ChannelArr )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_ChannelArr>( &objectA ); }
    void fields( ebs_Fields& f ) override;
};
