#pragma once

#include "vfh_PatchFrame.h"

// Makes one feature vector of the pixels around the landmarks of a face.
class vfh_AdvancedConverter : public epi_Module
{
    K_OBJECT( vfh_AdvancedConverter, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    ebs_ObjectRef lmRefE; // an epi_Module that finds the landmarks first
    vfh_PatchFrame frameE;
    ebs_ObjectRef localVecMapE;  // an ets_VectorMap for each patch; may be missing
    ebs_ObjectRef globalVecMapE; // for all of them together
};
