#pragma once

#include "evc_Cue.h"

class ebs_FloatArr;

// Compares a cue with each of many.
class evc_ArrRelator : public ebs_Object
{
    K_OBJECT( evc_ArrRelator )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<evc_ArrRelator>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    virtual void sim( const evc_Cue& cueA, const ebs_ObjectCollection& cueArrA, ebs_FloatArr& simArrA ) const;
};
