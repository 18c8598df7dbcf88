#pragma once

#include "epi_FinderModule.h"
#include "ets_IntRect.h"
#include "vde_Detector.h"
#include "vde_ModuleParts.h"

// Runs a detector over the image of a carrier and gives out what it finds, the strongest first.
class vde_DetectorModule : public epi_FinderModule
{
    K_OBJECT( vde_DetectorModule, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { detectorE.collectivate(); }
    void reset() override;

protected:
    std::vector<Command> commands() override;
    void inProcess() const override;
    void outProcess() const override;

private:
    vde_Detector& detector() const;

    ebs_ObjectRef detectorE;
    ebs_ObjectRef sharedDataE; // handed to the detector
    ets_IntRect scanRegionE;   // without area, the whole image
    bool passColorImageE = false;
    bool allowRollChangeE = false;
    bool allowPanChangeE = false;
    bool allowTiltChangeE = false;
    bool allowSensitivityChangeE = false;
    bool allowMaxObjectsChangeE = false;
    ebs_Cache<vde_Found> foundE;
};
