#pragma once

#include "ebs_IntArr.h"
#include "evc_FloatCue.h"
#include "evc_Relator.h"

class vfr_SivCue;

// The bits of a face's regions, all of one size, packed one behind another. How similar two regions are counts by the
// weights of the first cue.
class vfh_BitVecArrCue : public evc_Cue
{
    K_OBJECT( vfh_BitVecArrCue, evc_Cue )
    vfh_BitVecArrCue() = default;
    explicit vfh_BitVecArrCue( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override;
    void import( const vfr_SivCue& cueA ); // whose regions are bit cues

    int32 exportSize() const override;
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override;
    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    const uint32* vector( int32 indexA ) const;

    int32 sizeE = 0;
    int32 subSizeE = 0;   // bits of a region
    int32 blockSizeE = 0; // its words
    evc_Fermi fermiE{ 0, 0 };
    ebs_FloatArr wgtArrE;
    ebs_IntArr dataE;
};

// Compares such cues, or their templates.
class vfh_BitVecArrCueRelator : public evc_Relator
{
    K_OBJECT( vfh_BitVecArrCueRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const override;
};
