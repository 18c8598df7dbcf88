#pragma once

#include "evc_CueGraph.h"

class egc_GaborParam;

// The model of a face whose cues are bunches of jets (egc_APhBunchCueArr).
class egc_APhBunchGraph : public evc_CueGraph
{
    K_OBJECT( egc_APhBunchGraph, evc_CueGraph )
    void fields( ebs_Fields& f ) override;
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override;
    const egc_GaborParam& gaborParam() const; // that of the cues
};

// One whose cues are networks (egc_AbsNetCueArr).
class egc_AbsNetGraph : public evc_CueGraph
{
    K_OBJECT( egc_AbsNetGraph, evc_CueGraph )
    void fields( ebs_Fields& f ) override;
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override;
    virtual const egc_GaborParam& gaborParam() const;
};
