#pragma once

#include "evc_Cue.h"

class ebs_String;
class evc_Clusterer;
class evc_ClusterRelator;

// Compares two cues, as objects or as packed templates (evc_Words.h), whose sizes are in words. This one leaves it to
// the first of them.
class evc_Relator : public ebs_Object
{
    K_OBJECT( evc_Relator )
    void fields( ebs_Fields& ) override {}

    virtual bool acceptsCue1( const evc_Cue& ) const { return true; }
    virtual bool acceptsCue2( const evc_Cue& ) const { return true; }
    virtual const evc_Clusterer* clusterer() const { return nullptr; } // that goes with it
    virtual const evc_ClusterRelator* clusterRelator() const { return nullptr; }
    virtual int32 formatId() const { return -1; }                      // of the cues that it compares; below 0 any
    virtual int32 query( const void* arg1A, const void* arg2A ) const; // what a host and its plug-ins agree upon

    virtual float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const { return cue1A.sim( cue2A ); }
    virtual float disp( const evc_Cue& cue1A, const evc_Cue& cue2A, ets_Float2DVec& vecA ) const
    {
        return cue1A.disp( cue2A, vecA );
    }
    virtual float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const;
    float sim( const uint32* arr1A, const uint32* arr2A ) const; // whole ones
    virtual void vec( const evc_Cue& cue1A, const evc_Cue& cue2A, ets_FloatVec& vecA ) const
    {
        cue1A.vec( cue2A, vecA );
    }

    // Cues with the same stamp, unless it is 0, come from the same picture.
    virtual uint32 imageStamp( const evc_Cue& ) const { return 0; }
    virtual uint32 imageStamp( const uint32* arr1A, int32 arr1SizeA ) const;

    // 0 when the template is sound or could be mended, else what is wrong with it.
    virtual int32 repair( void* templatePtrA, int32 sizeInBytesA ) const;
    virtual int32 repair( void* templatePtrA ) const;
    virtual bool isConsistent( const void* templatePtrA, ebs_String* reportPtrA ) const; // may be without a report

    virtual bool needsParent() const { return false; }
    virtual void setParent( const ebs_Object* ) {}
};
