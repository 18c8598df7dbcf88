#pragma once

#include "egp_SpatialGraph.h"
#include "vfr_FinderModule.h"

class vbf_Detector;

// Finds faces with a detector on bit images.
class vfr_VbfFaceFinder : public vfr_FinderModule
{
    K_OBJECT( vfr_VbfFaceFinder, epi_Module )
    vfr_VbfFaceFinder() : vfr_FinderModule( 0 ) {}
    void fields( ebs_Fields& f ) override;

protected:
    std::vector<Command> commands() override;
    void inProcess() const override;
    ets_Int2DVec patchSize() const override;
    egp_SpatialGraph graphOf( const vde_DetInfo& infoA ) const override;

private:
    vbf_Detector& detector() const;

    ebs_ObjectRef detectorE;
};
