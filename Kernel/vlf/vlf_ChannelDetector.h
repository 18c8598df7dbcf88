#pragma once

#include "ebs_ObjectList.h"
#include "ebs_StringList.h"
#include "vlf_ChannelSearch.h"

// Finds faces in any pose with a few trained features, of which it makes channels by instructions: turned and mirrored
// copies, as far as they cover the rolls of the search.
class vlf_ChannelDetector : public vlf_ChannelSearch
{
    K_OBJECT( vlf_ChannelDetector, vlf_ChannelSearch )
    void fields( ebs_Fields& f ) override;

    bool setRange( float minDistA, float maxDistA ) override; // between the two landmarks, in pixels of the image
    bool setRollRange( float startA, float widthA ) override;
    // Each step above 0 shortens the channels by a stage, each below 0 asks for one more hit.
    bool setSensitivity( float sensitivityA ) override;

private:
    struct Channels
    {
        ebs_ObjectList groups; // the features as the channels use them
        std::vector<ert_TmplPtr<vlf_Feature>> main;
        std::vector<ert_TmplPtr<vlf_Feature>> pre; // none, or one for each
        std::vector<int32> chosen;
        float invArea = 0; // of the patch
    };
    struct RollRange
    {
        float start = 0;
        float width = 0;
    };
    Plan makePlan() const override;
    void makeChannels( ebs_ObjectList& groupA, const ebs_StringList& instructionA ) const;
    const std::vector<int32>& chooseChannels( const vlf_Patch& patchA ) const override;
    void readFeatures( esm_InStream& inA );
    void readInstructions( esm_InStream& inA );

    float minDefaultScaleE = 1;
    float maxDefaultScaleE = -1; // below 0 only the image limits it
    int32 defaultHitLimitE = 1;
    int32 defaultClippedStagesE = 0;
    // Lists of a name and features: those for a first look, if there are any, and the one that decides.
    ebs_ObjectList featureListE;
    // Each names a group and changes it step by step, which makes a channel after each step: see vlf_configure().
    ebs_ObjectList channelInstructionsE;
    float minScaleE = -1; // -1: the defaults above
    float maxScaleE = -1;
    int32 hitLimitE = -1;
    int32 clippedStagesE = -1;
    ebs_State<RollRange> rollRangeE;
    ebs_Cache<Channels> channelsE;
};
