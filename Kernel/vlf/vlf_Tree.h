#pragma once

#include "ebs_ObjectRef.h"
#include "vlf_Feature.h"

// A node of a decision tree. The activity of a feature, added to what came before, tells on which side to go on.
class vlf_Branch : public vlf_Feature
{
    K_OBJECT( vlf_Branch, vlf_Feature )
    void fields( ebs_Fields& f ) override;

    const vlf_Specs& specs() const override { return eval().specs(); }
    using vlf_Feature::specs;
    int32 patchWidth() const override { return eval().patchWidth(); }
    int32 patchHeight() const override { return eval().patchHeight(); }
    float activity( const vlf_Patch& patchA ) const override;
    using vlf_Feature::evaluate;
    int32 evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const override;
    void roll( float angleA ) override;
    void mirror( float angleA ) override;

private:
    const vlf_Feature& eval() const { return evalE.object<vlf_Feature>(); }

    ebs_ObjectRef evalE;
    float thrE = 0;
    ebs_ObjectRef posE; // from the threshold on; a side without a feature is the end
    ebs_ObjectRef negE;
};

// A decision tree with specs of its own. Without a root it accepts every patch.
class vlf_Tree : public vlf_Feature
{
    K_OBJECT( vlf_Tree, vlf_Feature )
    void fields( ebs_Fields& f ) override;

    int32 activeStages() const override { return -1; }
    using vlf_Feature::activeStages;
    const vlf_Specs& specs() const override { return specsE; }
    void specs( const vlf_Specs& specsA ) override { specsE = specsA; }
    int32 patchWidth() const override { return rootE.object<vlf_Feature>().patchWidth(); }
    int32 patchHeight() const override { return rootE.object<vlf_Feature>().patchHeight(); }
    float activity( const vlf_Patch& patchA ) const override;
    using vlf_Feature::evaluate;
    int32 evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const override;
    void roll( float angleA ) override;
    void mirror( float angleA ) override;

private:
    ebs_ObjectRef rootE;
    vlf_Specs specsE;
};
