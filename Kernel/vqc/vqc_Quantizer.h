#pragma once

#include "ebs_FloatArr.h"
#include "ebs_IntArr.h"
#include "ebs_ObjectRef.h"

class ets_FloatVec;
class vqc_Cue;

// Turns a feature vector into small integers: each value tells how many of the thresholds of its own an element
// reaches.
class vqc_Quantizer : public ebs_Object
{
    K_OBJECT( vqc_Quantizer )
    void fields( ebs_Fields& f ) override;
    void map( const ets_FloatVec& fVecA, vqc_Cue& cueA ) const; // sets the values alone; an empty vector gives zeros

private:
    ebs_ObjectRef vecMapE; // an ets_VectorMap that may come first
    int32 qtmExpE = 0;     // bits of a value
    ebs_IntArr idxArrE;    // the elements, one for each value
    ebs_FloatArr thrArrE;  // ascending, one less than there are values of so many bits
};
