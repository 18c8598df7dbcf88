#pragma once

#include "evc_Cue.h"

class evc_Clusterer;
class evc_ClusterRelator;

// Compares two cues. This one leaves it to the first of them.
class evc_Relator : public ebs_Object
{
    K_OBJECT( evc_Relator )
    void fields( ebs_Fields& ) override {}

    virtual bool acceptsCue1( const evc_Cue& ) const { return true; }
    virtual bool acceptsCue2( const evc_Cue& ) const { return true; }
    virtual const evc_Clusterer* clusterer() const { return nullptr; } // that goes with it
    virtual const evc_ClusterRelator* clusterRelator() const { return nullptr; }
    virtual int32 formatId() const { return -1; } // of the cues that it compares; below 0 any
    virtual uint32 imageStamp( const evc_Cue& ) const { return 0; }
    virtual bool needsParent() const { return false; }
    virtual void setParent( const ebs_Object* ) {}

    virtual float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const { return cue1A.sim( cue2A ); }
    virtual float disp( const evc_Cue& cue1A, const evc_Cue& cue2A, ets_Float2DVec& vecA ) const
    {
        return cue1A.disp( cue2A, vecA );
    }
    virtual void vec( const evc_Cue& cue1A, const evc_Cue& cue2A, ets_FloatVec& vecA ) const
    {
        cue1A.vec( cue2A, vecA );
    }
};
