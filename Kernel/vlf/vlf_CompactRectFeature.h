/*
 * Binds the rectangle record and cascade templates to vlf_Feature, so that they work on grey
 * patches.
 */
#pragma once

#include "vde_RectCascade.h"
#include "vlf_Feature.h"

struct vlf_CompactRectData : vde_RectData<vlf_Feature, vlf_CompactRectData>
{
    static constexpr const char* name = "vlf_CompactRectData";
};

class vlf_CompactRectFeature : public vde_RectCascade<vlf_CompactRectData>
{
    K_OBJECT( vlf_CompactRectFeature, vde_RectCascade )
    void fields( ebs_Fields& f ) override;
};
