#pragma once

#include "ebs_IntArr.h"
#include "ebs_Object.h"

class ebs_ObjectCollection;
class evc_Cue;

// What a clusterer is told about a cue, and what it answers. Clusters are counted from 1 here, 0 being none.
class evc_CueInfo : public ebs_Object
{
    K_OBJECT( evc_CueInfo )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<evc_CueInfo>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    const evc_Cue* cue = nullptr; // somebody else's; never stored
    int64 inClusterId = 0;        // where it is
    int64 inRepelId = 0;          // cues with the same mark must not come together
    int64 inAttractId = 0;        // those should
    int64 outClusterId = 0;       // where it belongs
    float outConfidence = 0;
};

class evc_CueInfoArr : public ebs_Object, public ert_TmplArr<evc_CueInfo>
{
    K_OBJECT( evc_CueInfoArr )
    evc_CueInfoArr() = default;
    evc_CueInfoArr( const ebs_ObjectCollection& cueArrA, const ebs_IntArr& idArrA );
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<evc_CueInfoArr>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    // Cues of a collection, and clusters counted from 0, -1 being none.
    void convertCuePtrFrom( const ebs_ObjectCollection& cueArrA );
    void convertInClusterIdFrom( const ebs_IntArr& idArrA );
    void convertOutClusterIdTo( ebs_IntArr& idArrA ) const;
    int32 countUnassigned() const; // that came without a cluster and got one
};
