#pragma once

#include "ebs_FloatArr.h"
#include "ebs_IntArr.h"
#include "ebs_ShortArr.h"
#include "vbf_Feature.h"

// Features that compare a patch with several patterns. Each pattern votes: for the patch when no more bits differ than
// its threshold says, against it when more do.

// Patterns of the whole patch.
class vbf_CoverFeature : public vbf_PatchFeature
{
    K_OBJECT( vbf_CoverFeature, vbf_Feature )
    void fields( ebs_Fields& f ) override;
    float activity( const uint32* patchA ) const override;

    ebs_IntArr ptnArr;   // a word for each column, pattern after pattern
    ebs_ShortArr tfcArr; // threshold and vote of each
    float activityFactor = 0;
};

// The same, with a mask for the bits that count.
class vbf_FullFeature : public vbf_PatchFeature
{
    K_OBJECT( vbf_FullFeature, vbf_Feature )
    void fields( ebs_Fields& f ) override;
    float activity( const uint32* patchA ) const override;

    ebs_IntArr mpArr; // mask and pattern for each column
    ebs_ShortArr thrArr;
    ebs_FloatArr ffcArr; // the votes
};

// Patterns of eight bits anywhere in the patch, three numbers for each: its column + 256 * its first row, the bits +
// 256 * the threshold, and the vote.
class vbf_LooseFeature : public vbf_PatchFeature
{
public:
    using vbf_Feature::operator=;
    ebs_ShortArr data;
    float activityFactor = 0;

protected:
    void looseFields( ebs_Fields& f, int32 columnsA );
    template<class Strip>
    float votes( const Strip& stripA ) const;
};

// Eight rows of a column.
class vbf_Loose1x8Feature : public vbf_LooseFeature
{
    K_OBJECT( vbf_Loose1x8Feature, vbf_Feature )
    void fields( ebs_Fields& f ) override;
    float activity( const uint32* patchA ) const override;
};

// Four rows of two columns.
class vbf_Loose2x4Feature : public vbf_LooseFeature
{
    K_OBJECT( vbf_Loose2x4Feature, vbf_Feature )
    void fields( ebs_Fields& f ) override;
    float activity( const uint32* patchA ) const override;
};
