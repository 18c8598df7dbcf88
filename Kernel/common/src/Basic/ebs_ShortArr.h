/*
 * An array of 16-bit numbers that can also stand as an object.
 */
#pragma once

#include "ebs_NumberArr.h"
#include "ebs_Object.h"

class ebs_ShortArr : public ebs_NumberArr<int16>, public ebs_Object
{
    K_OBJECT( ebs_ShortArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    int32 sum() const;
};
