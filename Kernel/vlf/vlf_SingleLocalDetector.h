#pragma once

#include "ebs_ObjectRef.h"
#include "ebs_ShortArr.h"
#include "eim_ByteImage.h"
#include "eim_IntImage.h"
#include "vde_LocalDetector.h"
#include "vlf_Feature.h"

// Places a graph where a cascade finds its pattern: all places at all scales vote for one place and one scale.
class vlf_SingleLocalDetector : public vde_LocalDetector
{
    K_OBJECT( vlf_SingleLocalDetector, vde_LocalDetector )
    void fields( ebs_Fields& f ) override;
    using vde_LocalDetector::process;
    float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;

private:
    struct Votes
    {
        double weight = 0;
        double x = 0; // times the weight, as the next two
        double y = 0;
        double logScale = 0;
        int64 count = 0;
    };
    struct Work
    {
        eim_ByteImage image; // the region around the input graph
        eim_ByteImage scaled;
        eim_IntImage sums;
        eim_IntImage squares;
        ebs_ShortArr rowBuffer;
    };
    Votes scanScales( const vlf_Feature& featureA ) const;
    void scan( const vlf_Feature& featureA, float scaleA, Votes& votesA ) const;

    ebs_ObjectRef imageTrafoE; // a vde_ImageTrafo
    ebs_ObjectRef featureE;
    float stageBaseE = 0; // for each stage that a patch lacks its weight is multiplied by this
    float minScaleE = 0;
    float maxScaleE = 0; // without this one
    float scaleStepE = 0;
    int32 strideE = 0;
    int32 denseStageDropE = -1; // with at most so many stages missing the neighbours are looked at, too
    ebs_ObjectRef refGraphE;    // in a patch of the feature
    ebs_ObjectRef graphMergerE; // an egp_GraphMerger for the input graph and what was found, or none
    ebs_ObjectRef confMapE;     // an ets_ScalarOperator, or none
    ebs_State<Work> workE;
};
