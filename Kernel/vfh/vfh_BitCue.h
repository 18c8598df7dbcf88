#pragma once

#include "ebs_IntArr.h"
#include "evc_Cue.h"

class ebs_FloatArr;

// The signs of a feature vector: a bit is set where an element is above 0. Two cues are as similar as the part of their
// bits that agrees; a longer one counts with its beginning.
class vfh_BitCue : public evc_Cue
{
    K_OBJECT( vfh_BitCue, evc_Cue )
    vfh_BitCue() = default;
    explicit vfh_BitCue( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override;
    void free() override;
    void import( const ebs_FloatArr& arrA );

    int32 size() const { return sizeE; }
    const ebs_IntArr& bitArr() const { return bitArrE; }
    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    int32 sizeE = 0;
    ebs_IntArr bitArrE;
};
