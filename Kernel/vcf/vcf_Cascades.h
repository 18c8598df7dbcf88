#pragma once

#include "vcf_Feature.h"
#include "vde_QuadCascade.h"
#include "vde_RectCascade.h"
#include "vde_Sequence.h"

struct vcf_RectData : vde_RectData<vcf_Feature, vcf_RectData>
{
    static constexpr const char* name = "vcf_RectData";
};

class vcf_RectFeature : public vde_RectCascade<vcf_RectData>
{
    K_OBJECT( vcf_RectFeature, vde_RectCascade )
    void fields( ebs_Fields& f ) override;
};

struct vcf_QuadData : vde_QuadData<vcf_Feature, vcf_QuadData>
{
    static constexpr const char* name = "vcf_QuadData";
};

class vcf_QuadFeature : public vde_QuadCascade<vcf_QuadData>
{
    K_OBJECT( vcf_QuadFeature, vde_QuadCascade )
    void fields( ebs_Fields& f ) override { quadFields( f ); }
};

struct vcf_WaveData : vde_WaveData<vcf_Feature, vcf_WaveData>
{
    static constexpr const char* name = "vcf_WaveData";
};

class vcf_WaveFeature : public vde_QuadCascade<vcf_WaveData>
{
    K_OBJECT( vcf_WaveFeature, vde_QuadCascade )
    void fields( ebs_Fields& f ) override;

private:
    int32 colsE = 0; // cells in a row and in a column of each record
};

class vcf_Sequence : public vde_Sequence<vcf_Feature>
{
    K_OBJECT( vcf_Sequence, vde_Sequence )
    void fields( ebs_Fields& f ) override { sequenceFields( f ); }
};
