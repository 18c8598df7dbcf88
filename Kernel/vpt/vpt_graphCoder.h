#pragma once

#include "ebs_ByteArr.h"
#include "egp_SpatialGraph.h"

// Landmarks in a few hundred bytes: positions to 1 / 256, the matrix to 1 / 65536, ids and groups, but no tags.
ebs_ByteArr vpt_graphEncode( const egp_SpatialGraph& graphA ); // refuses edges
egp_SpatialGraph vpt_graphDecode( const ebs_ByteArr& bytesA );
