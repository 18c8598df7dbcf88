#pragma once

#include "epi_Module.h"
#include "evc_CueImage.h"

// Computes the cue of a face from the picture around its landmarks.
class epi_VisualCueCnv : public epi_Module
{
    K_OBJECT( epi_VisualCueCnv, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    evc_CueImage& cueImage( const evc_Trafo& trafoA ) const;

    ebs_ObjectRef trafoRefE;
    ebs_ObjectRef outCueRefE; // the form that the cues are brought to, if there is one
    ebs_Cache<evc_CueImagePtr> cueImageE;
};
