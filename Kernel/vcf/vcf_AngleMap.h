#pragma once

#include "vde_AngleMap.h"

class vcf_AngleMap : public ebs_Object, public vde_AngleMap
{
    K_OBJECT( vcf_AngleMap )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcf_AngleMap>( &objectA ); }
    void fields( ebs_Fields& f ) override;
};
