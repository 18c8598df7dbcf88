/*
 * Joins a bool array with the object base; freeing clears the elements.
 */
#pragma once

#include "ebs_NumberArr.h"
#include "ebs_Object.h"

class ebs_BoolArr : public ebs_NumberArr<bool>, public ebs_Object
{
    K_OBJECT( ebs_BoolArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};
