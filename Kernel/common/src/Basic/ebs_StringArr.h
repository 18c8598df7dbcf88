#pragma once

#include "ebs_Object.h"
#include "ebs_String.h"

class ebs_StringArr : public ert_TmplArr<ebs_String>, public ebs_Object
{
    K_OBJECT( ebs_StringArr )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    int32 index( const ebs_String& textA ) const; // of the first equal one; the size when there is none
};
