/*
 * Joins the vpi codec and its plane parameters to ebs_Object, so that both are objects with fields
 * of their own.
 */
#pragma once

#include "ebs_Object.h"
#include "vpi_JpvCodec.h"

class vpt_JpvParam : public ebs_Object, public vpi_PlaneParam
{
    K_OBJECT( vpt_JpvParam )
    void fields( ebs_Fields& f ) override;
};

class vpt_Jpv : public ebs_Object, public vpi_JpvCodec<vpt_JpvParam>
{
    K_OBJECT( vpt_Jpv )
    explicit vpt_Jpv( const vpt_JpvParam& paramA ) : vpi_JpvCodec( paramA ) {}
    void fields( ebs_Fields& f ) override;
};
