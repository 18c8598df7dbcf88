#pragma once

#include "ebs_IntArr.h"
#include "ebs_IntAssoc.h"

class egp_SpatialGraph;

// Landmarks on the left and on the right have the same names but for these words. An error names the function that asks
// and spells its message as that one always has.

ebs_String vde_mirrorName( const ebs_String& nameA, const char* functionA, const char* useA = "indentifyer" );

// The id of a left landmark, that of its right one, the next left one.
ebs_IntArr vde_leftRightIdMap( const ebs_IntAssoc& assocA, const char* functionA, const char* useA = "indentifyer" );

// Landmarks exchange their ids by such pairs, and the head looks to the other side.
void vde_mirrorNodeIds( egp_SpatialGraph& graphA, const ebs_IntArr& pairsA );
