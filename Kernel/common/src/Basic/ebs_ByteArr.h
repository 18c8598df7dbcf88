#pragma once

#include "ebs_NumberArr.h"
#include "ebs_Object.h"

class ebs_ByteArr : public ebs_NumberArr<uint8>, public ebs_Object
{
    K_OBJECT( ebs_ByteArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    // The elements without the identity of the class.
    esm_OutStream& writeElements( esm_OutStream& outA ) const;
    esm_InStream& readElements( esm_InStream& inA );
};
