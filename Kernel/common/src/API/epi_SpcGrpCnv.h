#pragma once

#include "epi_Module.h"

class egp_SpatialGraph;

// Turns landmarks of one layout into those of another: where the nodes of the input reference graph have gone, a model
// of the new layout beside it follows.
class epi_SpcGrpCnv : public epi_Module
{
    K_OBJECT( epi_SpcGrpCnv, epi_Module )
    epi_SpcGrpCnv() { processApprovedOnlyE = false; }
    void fields( ebs_Fields& f ) override;
    void collectivate() override;

protected:
    void inProcess() const override;

private:
    epi_DCRID inSpatialGraphIdE = epi_MAIN_SPATIAL_GRAPH;
    epi_DCRID outSpatialGraphIdE = epi_MAIN_SPATIAL_GRAPH;
    epi_DCRID outImageInfoIdE = epi_MAIN_IMAGE_INFO; // whose region follows, if there is one
    ebs_ObjectFRef inputReferenceGraphE;
    ebs_ObjectFRef outputGraphE;
};
