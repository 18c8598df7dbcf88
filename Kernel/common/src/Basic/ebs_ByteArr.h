#pragma once

#include "ebs_Object.h"
#include "ert_TmplArr.h"

class ebs_ByteArr : public ert_TmplArr<uint8>, public ebs_Object
{
    K_OBJECT( ebs_ByteArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    void fill( uint8 valueA ) { std::fill( begin(), end(), valueA ); }
};
