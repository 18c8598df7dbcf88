#pragma once

#include "eim_ToneDownBckSpp.h"
#include "epi_Module.h"
#include "ets_FloatRect.h"

// Fades the background of the face. The image information notes that, and only epi_ENFORCE does it again.
class epi_BckSupCnv : public epi_Module
{
    K_OBJECT( epi_BckSupCnv, epi_Module )
    epi_BckSupCnv() { processApprovedOnlyE = false; }
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    ets_IntPolygon region( const eim_Image& imageA, const eim_ImageInfo& infoA ) const;

    epi_ActionType actionTypeE = epi_ENFORCE;
    epi_ImageSectionType imageSectionTypeE = epi_BOUNDING_POLYGON;
    ets_FloatRect subBoundingBoxE = { 0, 0, 1, 1 }; // the part of the region that counts
    eim_ToneDownBckSpp backgroundSuppressionE;
    epi_DCRID inImageIdE = epi_MAIN_BYTE_IMAGE;
    epi_DCRID inImageInfoIdE = epi_MAIN_IMAGE_INFO; // may be unused, as may be the one that is written
    epi_DCRID outImageIdE = epi_MAIN_BYTE_IMAGE;
    epi_DCRID outImageInfoIdE = epi_MAIN_IMAGE_INFO;
};
