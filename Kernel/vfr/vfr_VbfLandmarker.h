#pragma once

#include "epi_Module.h"

// Moves the landmarks that a face finder left on the carrier onto the face, by one detector on bit images or several,
// one after the other.
class vfr_VbfLandmarker : public epi_Module
{
    K_OBJECT( vfr_VbfLandmarker, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    ebs_ObjectRef detectorE; // a vbf_LocalDetector, or a collection of them
    ebs_ObjectRef sdkGraphE; // the landmarks for callers from outside, placed as those that were found
};
