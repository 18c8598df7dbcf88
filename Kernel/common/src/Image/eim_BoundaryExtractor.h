#pragma once

#include "ebs_Object.h"

// How far the arcs of a boundary may run from it.
class eim_BoundaryExtractor : public ebs_Object
{
    K_OBJECT( eim_BoundaryExtractor )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<eim_BoundaryExtractor>( &objectA ); }
    void fields( ebs_Fields& f ) override;

private:
    float maxArcErrorE = 2;
};
