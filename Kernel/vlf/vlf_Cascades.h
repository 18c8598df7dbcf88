/*
 * Binds the cascade templates of vde to vlf_Feature. For each kind a data struct passes itself to
 * its base and lends its name, and a class built on it can be stored by its own class name. The
 * quad cascade and the sequence use the field order of their templates, the other two define their
 * own.
 */
#pragma once

#include "vde_QuadCascade.h"
#include "vde_RectCascade.h"
#include "vde_Sequence.h"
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

// Shares the template of the quad cascade and differs in its data and stored fields.
class vlf_CompactWaveFeature : public vde_QuadCascade<vlf_CompactWaveData>
{
    K_OBJECT( vlf_CompactWaveFeature, vde_QuadCascade )
    void fields( ebs_Fields& f ) override;

private:
    int32 colsE = 0; // cells in a row and in a column of each record
};

// Chains features and counts their stages through: with members of 10 and 5 stages, 12 active ones
// are 10 of the first and 2 of the second.
class vlf_Sequence : public vde_Sequence<vlf_Feature>
{
    K_OBJECT( vlf_Sequence, vde_Sequence )
    void fields( ebs_Fields& f ) override { sequenceFields( f ); }
};
