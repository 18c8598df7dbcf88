#pragma once

#include "ebs_ByteArr.h"

// Packs bytes without loss: the more often a value occurs, the fewer bits it takes.
void vpi_huffmanEncode( const ebs_ByteArr& inA, ebs_ByteArr& outA );

// Six bytes can stand for thousands of millions, so the caller says how many it takes at the most.
void vpi_huffmanDecode( const ebs_ByteArr& inA, ebs_ByteArr& outA, int64 limitA );
