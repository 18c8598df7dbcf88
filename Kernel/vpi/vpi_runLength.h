#pragma once

#include "ebs_ByteArr.h"

// Packs runs of equal bytes without loss.
void vpi_rlEncode( const ebs_ByteArr& inA, ebs_ByteArr& outA );
ebs_ByteArr vpi_rlEncode( const ebs_ByteArr& inA );
void vpi_rlDecode( const ebs_ByteArr& inA, ebs_ByteArr& outA );
ebs_ByteArr vpi_rlDecode( const ebs_ByteArr& inA );
