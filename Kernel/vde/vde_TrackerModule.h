#pragma once

#include "epi_FinderModule.h"
#include "vde_BoxParam.h"
#include "vde_Tracker.h"

// Runs a tracker over the image of a carrier and gives out the objects that it follows.
class vde_TrackerModule : public epi_FinderModule
{
    K_OBJECT( vde_TrackerModule, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { trackerE.collectivate(); }
    void reset() override;

protected:
    std::vector<Command> commands() override;
    void inProcess() const override;
    void outProcess() const override;

private:
    struct Found
    {
        vde_TrackInfoArr infos;
        int32 next = 0; // to be given out
    };
    vde_Tracker& tracker() const;

    ebs_ObjectRef trackerE;
    ebs_ObjectRef sharedDataE; // handed to the tracker
    bool passColorImageE = false;
    bool allowRegionChangeE = false;
    bool allowRollChangeE = false;
    bool allowPanChangeE = false;
    bool allowTiltChangeE = false;
    bool allowSensitivityChangeE = false;
    bool allowSmoothnessChangeE = false;
    bool allowQualityChangeE = false;
    vde_BoxParam boxParamE;
    ebs_Cache<Found> foundE;
};
