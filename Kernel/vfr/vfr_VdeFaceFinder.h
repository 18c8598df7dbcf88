#pragma once

#include "egp_SpatialGraph.h"
#include "vfr_FinderModule.h"

// Finds faces with any detector. For detectors that only know upright heads it turns the image.
class vfr_VdeFaceFinder : public vfr_FinderModule
{
    K_OBJECT( vfr_VdeFaceFinder, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { detectorE.collectivate(); }
    bool isCommand( const ebs_String& commandA ) const override;

protected:
    std::vector<Command> commands() override;
    void inProcess() const override;
    void outProcess() const override;

    ets_Int2DVec patchSize() const override;
    egp_SpatialGraph graphOf( const vde_DetInfo& infoA ) const override { return graphOf( infoA, true ); }

private:
    egp_SpatialGraph graphOf( const vde_DetInfo& infoA, bool setsPoseA ) const;
    vde_Detector& detector() const;
    vde_DetInfoArr searchUpright( const vde_Detector& detectorA ) const;

    ebs_ObjectRef detectorE;
    bool allowColorE = false;
    bool placeGraphListIntoDcrE = false;
};
