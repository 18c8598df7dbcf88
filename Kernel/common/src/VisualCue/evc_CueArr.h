#pragma once

#include "ebs_ObjectArr.h"
#include "evc_CueCollection.h"

// Cues of any kind, each an object of its own.
class evc_CueArr : public evc_CueCollection
{
    K_OBJECT( evc_CueArr, evc_CueCollection )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { arrE.collectivate(); }
    void free() override { arrE.free(); }

    const ebs_ObjectArr& arr() const { return arrE; }
    ebs_ObjectArr& arr() { return arrE; }
    void createCues( const ebs_ClassId& classIdA ) { arrE.create( classIdA ); } // a new one in each place

    int32 count() const override { return arrE.size(); }
    const evc_Cue& cue( int32 indexA ) const override { return arrE[indexA].object<evc_Cue>(); }

    int32 exportSize() const override;
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override;
    int32 importArr( const uint32* arrA, int32 arrSizeA ) override;

private:
    ebs_ObjectArr arrE;
};
