/*
 * Makes the angle map of vde an object that can be stored and read by its class name.
 */
#pragma once

#include "vde_AngleMap.h"

class vlf_AngleMap : public ebs_Object, public vde_AngleMap
{
    K_OBJECT( vlf_AngleMap )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_AngleMap>( &objectA ); }
    void fields( ebs_Fields& f ) override;
};
