#pragma once

#include "ebs_ObjectList.h"
#include "egp_SpatialGraph.h"
#include "vfr_FinderModule.h"

class vpf_PyramidSatDetector;

// Finds faces of several poses, each kind of view with a channel of the detector. Frontal ones count more.
class vfr_MultiPoseFaceDetector : public vfr_FinderModule
{
    K_OBJECT( vfr_MultiPoseFaceDetector, epi_Module )
    void fields( ebs_Fields& f ) override;
    void reset() override;

protected:
    std::vector<Command> commands() override;
    void inProcess() const override;
    ets_Int2DVec patchSize() const override { return { 28, 28 }; } // of a face, whatever the detector looks at
    egp_SpatialGraph graphOf( const vde_DetInfo& infoA ) const override;

private:
    vpf_PyramidSatDetector& detector() const;
    void init() const;
    vde_DetInfoArr search( const vpf_PyramidSatDetector& detectorA ) const;
    vde_DetInfoArr merged( const vde_DetInfoArr& infosA ) const;

    ebs_ObjectRef detectorE;
    ebs_FloatArr refDistanceScaleE; // of the least size, for each channel
    float overlapThresholdE = 0.25f;
    float frontalAdjustFactorE = 2;
    bool frontalTakeOverE = false; // of the place of one that looks to the side
    float minRefDistanceE = 0;
    float maxRefDistanceE = -1;
    ebs_Cache<ebs_ObjectList> refGraphsE; // of all channels
};
