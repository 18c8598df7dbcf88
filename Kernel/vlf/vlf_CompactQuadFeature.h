/*
 * Binds the quad and wave record templates and their cascades to vlf_Feature, so that they work on
 * grey patches.
 */
#pragma once

#include "vde_QuadCascade.h"
#include "vlf_Feature.h"

struct vlf_CompactQuadData : vde_QuadData<vlf_Feature, vlf_CompactQuadData>
{
    static constexpr const char* name = "vlf_CompactQuadData";
};

class vlf_CompactQuadFeature : public vde_QuadCascade<vlf_CompactQuadData>
{
    K_OBJECT( vlf_CompactQuadFeature, vde_QuadCascade )
    void fields( ebs_Fields& f ) override { quadFields( f ); }
};

struct vlf_CompactWaveData : vde_WaveData<vlf_Feature, vlf_CompactWaveData>
{
    static constexpr const char* name = "vlf_CompactWaveData";
};

class vlf_CompactWaveFeature : public vde_QuadCascade<vlf_CompactWaveData>
{
    K_OBJECT( vlf_CompactWaveFeature, vde_QuadCascade )
    void fields( ebs_Fields& f ) override;

private:
    // Stored once for the whole cascade, ahead of the records, whose own fields do not contain it.
    int32 colsE = 0; // cells in a row and in a column of each record
};
