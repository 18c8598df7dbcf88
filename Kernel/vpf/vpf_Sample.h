#pragma once

#include "ebs_ByteArr.h"
#include "ebs_Object.h"

// A patch that is kept, with its mean and 1 / its standard deviation.
class vpf_Sample : public ebs_Object
{
    K_OBJECT( vpf_Sample )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vpf_Sample>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    ebs_ByteArr data; // its pixels, row by row
    float avg = 0;
    float invDev = 0;
};
