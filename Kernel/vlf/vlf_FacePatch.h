#pragma once

#include "ebs_Cache.h"
#include "ebs_ObjectRef.h"
#include "eim_ByteImage.h"
#include "eim_IntImage.h"
#include "vlf_Feature.h"

class egp_SpatialGraph;

// What classifiers of faces look at: a patch that is cut out by the landmarks, with a border around it in which the
// best place is not known.
class vlf_FacePatch
{
public:
    void check( ebs_Fields& f ) const; // what was read
    void cut( const eim_Image& imageA, const egp_SpatialGraph& graphA, const char* signatureA ) const;
    // The mean confidence of all places. Where the patch is rejected, it counts less by stageBase for each stage that
    // is missing.
    float confidence( const vlf_Feature& featureA ) const;

    vlf_PatchSize size;
    int32 border = 0;
    ebs_ObjectRef trafo; // a vde_ImageTrafo
    float stageBase = 0;

private:
    struct Work
    {
        eim_ByteImage image;
        eim_IntImage sums;
        eim_IntImage squares;
        vlf_Patch patch;
    };
    ebs_State<Work> workE;
};
