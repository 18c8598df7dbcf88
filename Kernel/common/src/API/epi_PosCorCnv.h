#pragma once

#include "epi_Module.h"

// Turns a picture and its landmarks so that the face stands upright.
class epi_PosCorCnv : public epi_Module
{
    K_OBJECT( epi_PosCorCnv, epi_Module )
    epi_PosCorCnv() { processApprovedOnlyE = false; }
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    epi_DCRID inImageIdE = epi_MAIN_BYTE_IMAGE;
    epi_DCRID inImageInfoIdE = epi_MAIN_IMAGE_INFO;
    epi_DCRID inSpatialGraphIdE = epi_MAIN_SPATIAL_GRAPH;
    epi_DCRID outImageIdE = epi_MAIN_BYTE_IMAGE;
    epi_DCRID outImageInfoIdE = epi_MAIN_IMAGE_INFO;
    epi_DCRID outSpatialGraphIdE = epi_MAIN_SPATIAL_GRAPH;
};
