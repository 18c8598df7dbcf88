#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ObjectArr.h"
#include "epi_Module.h"

// Tells men from women by the weighted mean of gender features. It stores the probabilities of both classes.
class vgc_Classifier : public epi_Module
{
    K_OBJECT( vgc_Classifier, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    ebs_ObjectArr featureArrE; // each a vgc_GenderFeature; others count as 0
    ebs_FloatArr weightArrE;
};
