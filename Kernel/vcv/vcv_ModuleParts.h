#pragma once

// What modules that turn faces into cues have in common. Instead of a face they may take, or give out, a pre-cue.

#include "epi_CommonDCR.h"
#include "evc_PreCue.h"

enum vcv_PreCueMode : int32
{
    vcv_OFF,    // a cue from a face, or from a pre-cue where there is no face
    vcv_OUT,    // a pre-cue from these
    vcv_IN,     // a cue from a pre-cue
    vcv_RESTORE // a face from a pre-cue
};

// The mode that an argument of "set pretemplate mode" tells, or -1. The name becomes what counts of the argument.
int32 vcv_preCueMode( const void* argPtrA, ebs_String& nameA );

// The pre-cue of the carrier where the mode takes it; none where it takes image and graph, which are there then.
ert_TmplPtr<const evc_PreCue> vcv_sourcePreCue( const epi_CommonDCR& carrierA, int32 modeA, const char* functionA );

// The results of two modes, from a carrier with a face, which may be the same one.
void vcv_restore( const epi_CommonDCR& faceA, epi_CommonDCR& carrierA );
void vcv_storePreCue( const epi_CommonDCR& faceA, const ebs_ObjectRef& preCueCreatorA, int32 idA,
                      epi_CommonDCR& carrierA, const char* functionA );
