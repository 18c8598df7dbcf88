#pragma once

#include "egc_GaborParam.h"
#include "ege_RBFMap.h"
#include "enn_LearnParam.h"
#include "enn_MlpNet.h"
#include "evc_CueGraph.h"

// How the pictures are made by which an egc_AbsNetGraph is trained. As all of this file, it travels with the graph;
// nothing here reads it.
class egc_TrainDataParam : public ebs_Object
{
    K_OBJECT( egc_TrainDataParam )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    int32 imageWidth = 128;
    int32 imageHeight = 128;
    ets_AltType gtAltType = ets_RIGID_MIRROR;
    ets_AltType pgAltType = ets_RIGID_MIRROR;
    ege_RBFType pgRbfType = ege_RBF_LINEAR;
    float scaleFactor = 1;
    egc_GaborParam gaborParam;
};

class egc_NetGraphTrainParam : public evc_GraphTrainParam
{
    K_OBJECT( egc_NetGraphTrainParam, evc_GraphTrainParam )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    egc_TrainDataParam trainDataParam;
    enn_ActivityScheme activityScheme;
    enn_TrainParam trainParam;
    enn_MlpLearnParam learnParam;
    enn_MlpNet rawNodeNet; // each node begins as a copy of it
};
