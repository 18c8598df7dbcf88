/*
 * Makes arrays of complex values into objects, so that they can be stored like other objects;
 * free() empties the array.
 */
#pragma once

#include "ebs_Complex.h"
#include "ebs_Object.h"
#include "ert_TmplArr.h"

class ebs_ComplexArr : public ert_TmplArr<ebs_Complex>, public ebs_Object
{
    K_OBJECT( ebs_ComplexArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};

class ebs_AbsPhaseArr : public ert_TmplArr<ebs_AbsPhase>, public ebs_Object
{
    K_OBJECT( ebs_AbsPhaseArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};
