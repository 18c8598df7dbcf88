#pragma once

#include "ebs_String.h"
#include "epi_Module.h"

class evc_PreCue;
class vcv_CueCreator;

// Turns a face into a cue. A landmarker and a scorer may run before; the score becomes the confidence. In other modes,
// which a command sets, it makes a pre-cue instead, or takes one.
class vcv_ConverterModule : public epi_Module
{
    K_OBJECT( vcv_ConverterModule, epi_Module )
    void fields( ebs_Fields& f ) override;
    bool isCommand( const ebs_String& commandA ) const override;
    using epi_Module::execute;
    const void* execute( const ebs_String& commandA, const void* argPtrA ) override;

protected:
    void inProcess() const override;

private:
    struct TemplateId
    {
        int32 value = -1;
    };

    const vcv_CueCreator* creator( const char* functionA ) const; // none when there is none; fails for a wrong one
    void setMode( const void* argPtrA, const char* functionA );
    float prepare( epi_CommonDCR& faceA, const evc_PreCue* preCueA, int32 templateIdA ) const; // returns the score

    float presetScoreE = 0.7f;
    ebs_ObjectRef lmRefE;     // a module
    ebs_ObjectRef scorerRefE; // another one
    ebs_String scoreTagE;     // without a scorer: the attribute that is the score
    ebs_ObjectRef cueCreatorE;
    ebs_ObjectRef preCueCreatorE;
    int32 processModeE = 0; // a vcv_PreCueMode
    ebs_State<TemplateId> templateIdE;
};
