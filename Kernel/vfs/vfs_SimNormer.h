#pragma once

#include "ebs_Object.h"

class ebs_FloatArr;

// Brings the similarities of one cue to many others to a common scale, so that those of different cues can be compared.
class vfs_SimNormer : public ebs_Object
{
    K_OBJECT( vfs_SimNormer )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vfs_SimNormer>( &objectA ); }
    virtual void normalize( ebs_FloatArr& simArrA ) const = 0;
};
