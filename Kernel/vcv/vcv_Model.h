#pragma once

#include "ebs_String.h"
#include "evc_Cue.h"

// What is known of a person: cues, each under a key of its own.
class vcv_Model : public evc_Cue
{
    K_OBJECT( vcv_Model, evc_Cue )
    virtual int32 keyCount() const = 0;
    virtual const ebs_String& key( int32 indexA ) const = 0;
    virtual const evc_Cue& cue( int32 indexA ) const = 0;
    virtual bool containsKey( const ebs_String& keyA ) const = 0;
    virtual int32 keyIndex( const ebs_String& keyA ) const = 0;             // -1 when there is none
    virtual const evc_Cue& cueOfKey( const ebs_String& keyA ) const = 0;    // which must be there
    virtual void removeKey( const ebs_String& keyA ) = 0;                   // these two ignore
    virtual void remove( int32 indexA ) = 0;                                // what is not there
    virtual void setCue( const ebs_String& keyA, const evc_Cue& cueA ) = 0; // in place of the one that is there

    virtual ebs_String generateKey() const;                   // an unused one, which depends only on those in use
    static bool mayBeGenerated( const ebs_String& keyA );     // numbers count as the app's own
    virtual void validateKey( const ebs_String& keyA ) const; // fails unless it can stand between quotes
};
