#pragma once

#include "vfr_VectorConverter.h"

// Turns the face of a carrier into a cue of the vector that any creator makes of it.
class vfr_AdvancedConverter : public vfr_VectorConverter
{
    K_OBJECT( vfr_AdvancedConverter, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;
    int32 templateId() const override { return cueFormatIdE; }

private:
    ebs_ObjectRef objectCue( const ets_FloatVec& vecA, float lengthA ) const;

    ebs_ObjectRef creatorE; // a vfr_FeatureVectorCreator
    int32 outDimE = -1;     // elements of the vector that stay; -1 for all
    int32 cueBitsE = 8;     // 32 keeps floats
    int32 cueFormatIdE = 0;
    float fermiCenterE = -1; // -1 leaves it to the cue mapper, as with the factor
    float fermiFactorE = -1;
    bool setConfidenceE = false; // to what the creator tells
    bool normalizeVecE = true;
    bool createObjectCueE = false; // with the vector and its former length
    bool createConfCueE = false;   // which is no longer possible
};
