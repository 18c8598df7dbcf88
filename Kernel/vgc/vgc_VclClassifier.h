#pragma once

#include "epi_Module.h"

// Runs a binary classifier on the face of a carrier, and stores the probabilities of both classes.
class vgc_VclClassifier : public epi_Module
{
    K_OBJECT( vgc_VclClassifier, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { binClassifierE.collectivate(); }
    void reset() override;

protected:
    void inProcess() const override;

private:
    ebs_ObjectRef binClassifierE; // a vcl_BinClassifier
    int32 classTypeE = 0;         // 2: the classifier tells the probability of the second class
    bool passColorImageE = false;
};
