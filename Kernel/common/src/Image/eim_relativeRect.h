#pragma once

#include "ets_FloatRect.h"
#include "ets_IntRect.h"

// The part of a region that lies between fractions of its width and height; (0, 0, 1, 1) is all of it. Whole pixels are
// counted from the edge that each corner belongs to.
ets_IntRect eim_relativeRect( const ets_IntRect& regionA, const ets_FloatRect& fractionsA );
ets_FloatRect eim_relativeFloatRect( const ets_FloatRect& regionA, const ets_FloatRect& fractionsA );
