#pragma once

#include "vde_Mirror.h"

int32 vlf_mirrorId( const ebs_IntAssoc& assocA, int32 idA ); // that of the other side; itself when there is none
ebs_IntArr vlf_leftRightIdMap( const ebs_IntAssoc& assocA ); // see vde_leftRightIdMap()
