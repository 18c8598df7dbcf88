#pragma once

#include "ebs_IntArr.h"
#include "vde_Feature.h"

// What the bytes of a coloured patch are. Any other number may stand in data.
enum vcf_ColorFormat : int32
{
    vcf_YRGB,
    vcf_YUV0,
    vcf_NO_FORMAT = 1000
};

class vcf_Specs : public ebs_Object, public vde_PoseSpecs
{
    K_OBJECT( vcf_Specs )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcf_Specs>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    int32 colorFormat = vcf_NO_FORMAT;
};

// In the tables of sums, each corner has those of three channels and a 0.
class vcf_Patch : public ebs_Object, public vde_Patch
{
    K_OBJECT( vcf_Patch )
    static constexpr int32 sumsPerCorner = 4;
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcf_Patch>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    bool moveTo( int32 xA, int32 yA ) { return moveBy( xA - x, yA - y, sumsPerCorner ); }
};

class vcf_Opinion : public ebs_Object, public vde_Opinion
{
    K_OBJECT( vcf_Opinion )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcf_Opinion>( &objectA ); }
    void fields( ebs_Fields& f ) override;
};

class vcf_PatchSize : public ebs_Object
{
    K_OBJECT( vcf_PatchSize )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcf_PatchSize>( &objectA ); }
    esm_InStream& read( esm_InStream& inA ) override; // also "(24,24)"
    void fields( ebs_Fields& f ) override;

    int32 width = 0;
    int32 height = 0;
};

// The sums of a patch as data hold them.
class vcf_PatchBuf : public ebs_Object
{
    K_OBJECT( vcf_PatchBuf )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcf_PatchBuf>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    ebs_IntArr lin;
    ebs_IntArr sqr;
};

// Features that look at coloured images.
class vcf_Feature : public vde_Feature<vcf_Feature, vcf_Patch, vcf_Opinion, vcf_Specs>
{
    K_OBJECT( vcf_Feature, vde_Feature )
};
