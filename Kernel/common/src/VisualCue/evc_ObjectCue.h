#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Cue.h"

// Carries an object of any class where a cue is expected. Who made it knows how to compare it.
class evc_ObjectCue : public evc_Cue
{
    K_OBJECT( evc_ObjectCue, evc_Cue )
    void fields( ebs_Fields& f ) override;

    ebs_ObjectRef objectRef;
};
