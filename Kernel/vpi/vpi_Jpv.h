#pragma once

#include "ebs_Object.h"
#include "vpi_JpvCodec.h"

class vpi_JpvParam : public ebs_Object, public vpi_PlaneParam
{
    K_OBJECT( vpi_JpvParam )
    void fields( ebs_Fields& f ) override;
};

class vpi_Jpv : public ebs_Object, public vpi_JpvCodec<vpi_JpvParam>
{
    K_OBJECT( vpi_Jpv )
    explicit vpi_Jpv( const vpi_JpvParam& paramA ) : vpi_JpvCodec( paramA ) {}
    void fields( ebs_Fields& f ) override;
};
