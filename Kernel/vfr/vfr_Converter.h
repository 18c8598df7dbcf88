#pragma once

#include "vfr_FaceJets.h"
#include "vfr_VectorConverter.h"

// Turns the face of a carrier into a cue of the jets at its landmarks: the jets themselves, their complex values, or
// their magnitudes, to which projections of the picture may be added.
class vfr_Converter : public vfr_VectorConverter
{
    K_OBJECT( vfr_Converter, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override;

protected:
    void inProcess() const override;
    int32 templateId() const override;

private:
    ebs_ObjectRef complexCue() const;
    ebs_ObjectRef magnitudeCue() const;
    ebs_ObjectRef mappedCue( evc_FloatCue& cueA ) const;
    void appendProjections( ets_FloatVec& vecA ) const;

    vfr_JetSettings settingsE;
    bool createAbsFloatCueE = false;
    bool createCplFloatCueE = false;
    int32 subSpaceDimE = -1; // elements of the mapped vector that stay; -1 for all
    int32 cueBitsE = 32;     // of the mapped cue; 32 keeps floats
    int32 cueFormatIdOverlayE = 0;
    ebs_ObjectRef imageProjectorE; // a vfs_ImageProjector or a collection of them
    int32 projectionDimE = -1;     // as above, of the projections
    ebs_Cache<vfr_FaceJets> faceE;
};
