#pragma once

#include "ebs_FloatArr.h"
#include "ebs_IntArr.h"

// Rows of numbers, each of a length of its own.
class ebs_FloatArrArr : public ert_TmplArr<ebs_FloatArr>, public ebs_Object
{
    K_OBJECT( ebs_FloatArrArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};

class ebs_FloatArrArrArr : public ert_TmplArr<ebs_FloatArrArr>, public ebs_Object
{
    K_OBJECT( ebs_FloatArrArrArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};

using ebs_IntArrArr = ert_TmplArr<ebs_IntArr>;
