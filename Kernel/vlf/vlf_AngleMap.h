#pragma once

#include "ebs_String.h"
#include "vde_AngleMap.h"

class ebs_IntArr;
class ebs_IntAssoc;
class vlf_Feature;

class vlf_AngleMap : public ebs_Object, public vde_AngleMap
{
    K_OBJECT( vlf_AngleMap )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_AngleMap>( &objectA ); }
    void fields( ebs_Fields& f ) override;
};

// Changes a feature by commands, each with ';' behind it: "mirror hor", "mirror ver", "roll 90", "active stages = 5" or
// "all", "clip stages = 2", "specs pan = 30", "specs tilt = 30", "specs roll = 30".
void vlf_configure( vlf_Feature& featureA, const ebs_String& commandA );

// Landmarks on the left and on the right have the same names but for these words.
int32 vlf_mirrorId( const ebs_IntAssoc& assocA, int32 idA ); // itself when it has no counterpart
ebs_IntArr vlf_leftRightIdMap( const ebs_IntAssoc& assocA ); // a left one, its right one, the next left one
