#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Cue.h"

// A cue that belongs to somebody. It takes over any cue that is assigned to it and keeps its id.
class evc_IdCue : public evc_Cue
{
    K_OBJECT( evc_IdCue, evc_Cue )
    void fields( ebs_Fields& f ) override;

    int32 id() const { return idE; }
    void id( int32 idA ) { idE = idA; }
    const evc_Cue& cue() const { return cueE.object<evc_Cue>(); } // which must be there
    const evc_Cue* heldCue() const { return cueE.as<evc_Cue>(); } // which need not
    void cue( const evc_Cue& cueA ) { cueE = cueA; }

    int32 formatId() const override { return cue().formatId(); }
    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override { return cue().sim( cueA ); }
    float disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const override { return cue().disp( cueA, vecA ); }
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override { return cue().createTrafo( precisionA ); }

protected:
    bool convert( const ebs_Object& objectA );

private:
    int32 idE = 0;
    ebs_ObjectRef cueE;
};
