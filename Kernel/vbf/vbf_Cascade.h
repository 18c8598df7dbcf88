#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ObjectArr.h"
#include "ebs_StringList.h"
#include "vbf_Feature.h"

// Features one after the other. A patch must reach the threshold of each; how far it was above them, and how many it
// passed, make up the activity: from 0 on for a patch that passes them all, below 0 for nearly all others.
class vbf_Stages : public vbf_Feature
{
public:
    using vbf_Feature::operator=;
    int32 patchWidth() const override;
    int32 patchHeight() const override;
    float activity( const uint32* patchA ) const override { return activity( patchA, featureArr.size() ); }
    float activity( const uint32* patchA, int32 stagesA ) const; // of the first stages

    ebs_ObjectArr featureArr; // of vbf_Feature
    ebs_FloatArr thrArr;
    ebs_FloatArr wgtArr; // factors of what is above the thresholds, or none

protected:
    void check( ebs_Fields& f ) const;
};

class vbf_Cascade : public vbf_Stages
{
    K_OBJECT( vbf_Cascade, vbf_Feature )
    void fields( ebs_Fields& f ) override;

    ebs_String info;
};

class vbf_Sequence : public vbf_Stages
{
    K_OBJECT( vbf_Sequence, vbf_Feature )
    void fields( ebs_Fields& f ) override;

    ebs_StringList infoList;
};
