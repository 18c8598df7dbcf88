/*
 * Keeps four numbers, zero by default, and a tag; all five take part in comparison as well as in
 * storage.
 */
#pragma once

#include "ebs_Object.h"
#include "ebs_String.h"

// The version of a piece of software.
class ebs_CodeVersion : public ebs_Object
{
    K_OBJECT( ebs_CodeVersion )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override { tagE.clear(); }

    int32 majorE = 0;
    int32 minorE = 0;
    int32 updateE = 0;
    int32 buildE = 0;
    ebs_String tagE;
};
