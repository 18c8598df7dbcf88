#pragma once

#include "egp_EigenShapeMap.h"

class vpf_EigenShapeMap : public egp_EigenShapeMap
{
    K_OBJECT( vpf_EigenShapeMap, egp_SpatialMap )
    void fields( ebs_Fields& f ) override { shapeFields( f ); }
};
