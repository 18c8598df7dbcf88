#pragma once

#include "eim_HistEqualization.h"
#include "epi_Module.h"

// Spreads the grey values evenly. The image information notes that, and only epi_ENFORCE does it again.
class epi_HstEquCnv : public epi_Module
{
    K_OBJECT( epi_HstEquCnv, epi_Module )
    epi_HstEquCnv() { processApprovedOnlyE = false; }
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    void equalize( const eim_Image& imageA, const eim_ImageInfo& infoA, eim_Image& outA ) const;

    epi_ActionType actionTypeE = epi_ENFORCE;
    epi_ImageSectionType imageSectionTypeE = epi_BOUNDING_BOX;
    epi_DCRID inImageIdE = epi_MAIN_BYTE_IMAGE;
    epi_DCRID inImageInfoIdE = epi_MAIN_IMAGE_INFO;
    epi_DCRID outImageIdE = epi_MAIN_BYTE_IMAGE;
    epi_DCRID outImageInfoIdE = epi_MAIN_IMAGE_INFO;
    eim_HistEqualization histogramEqualizationE;
};
